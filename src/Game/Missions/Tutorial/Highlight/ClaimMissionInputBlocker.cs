using Velmoor.Engine.Input;
using Velmoor.Game.Actors;
using Velmoor.Game.Heroes;
using Velmoor.Game.Missions.Views;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Steering;

namespace Velmoor.Game.Missions.Tutorial.Highlight;

/// <summary>
/// Lets the player do nothing but claim the main mission. It is for the lesson that
/// <see cref="TutorialManager.IsClaimMissionTutorialEnabled"/> keeps switched off, and belongs on the overlay's object.
/// </summary>
public sealed class ClaimMissionInputBlocker : Component
{
    private const string BlockedClickHintKey = "ClaimMissionRewardToContinue";

    private SharedButtonTutorialOverlay? _unboundOverlay;
    private TutorialPointerMode _pointerMode;
    private HeroPlayer? _protectedHero;
    private bool _wasInputEnabled;

    protected override void OnActivated()
    {
        UIPauseManager.AcquirePause(this);
        PartyManager.OnHeroBuilt += ProtectLeader;
        ProtectLeader();
        UIController.SetBackNavigationBlocked(this, blocked: true);
        _wasInputEnabled = InputManager.Instance is { Controller.Enabled: true };
        InputManager.Instance?.Controller.Enabled = false;
    }

    protected override void OnFrameUpdate()
    {
        if (_unboundOverlay is null || Scene.Find<MainMissionPanel>() is not { ClaimButton.ActiveAndEnabled: true } panel)
            return;
        _unboundOverlay.BindToTarget(panel.ClaimTutorialVisualTarget, panel.ClaimButton, _pointerMode);
        _unboundOverlay = null;
    }

    protected override void OnPointerClick(PointerEvent pointer) => HintViewManager.PlayMessage(BlockedClickHintKey);

    protected override void OnDeactivated()
    {
        UIPauseManager.ReleasePause(this);
        PartyManager.OnHeroBuilt -= ProtectLeader;
        Protect(hero: null);
        UIController.SetBackNavigationBlocked(this, blocked: false);
        InputManager.Instance?.Controller.Enabled = _wasInputEnabled;
    }

    /// <summary>The overlay is bound as soon as there is a claim button.</summary>
    public void BindSharedOverlay(SharedButtonTutorialOverlay overlay, TutorialPointerMode pointerMode)
    {
        _unboundOverlay = overlay;
        _pointerMode = pointerMode;
    }

    private void ProtectLeader() => Protect(PartyManager.Instance?.LeaderHeroPlayer);

    private void Protect(HeroPlayer? hero)
    {
        _protectedHero.OrNull()?.SetDamageImmunitySource(this, isImmune: false);
        _protectedHero = hero;
        hero?.SetDamageImmunitySource(this, isImmune: true);
    }
}
