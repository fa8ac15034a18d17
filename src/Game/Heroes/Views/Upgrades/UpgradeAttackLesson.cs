using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Tutorial;
using Velmoor.Game.Missions.Tutorial.Highlight;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Heroes.Views.Upgrades;

/// <summary>Points at Attack until the first mission of upgrades is reached, then at the way out. It lets go when the gold is gone.</summary>
public sealed class UpgradeAttackLesson : Component
{
    private SharedButtonTutorialOverlay? _overlay;
    private bool _isGuidingCloseButton;

    public required UpgradeCard_Currency AttackCard { get; init; }
    public required Button CloseButton { get; init; }

    protected override void OnActivated() => Start(Teach());

    protected override void OnFrameUpdate()
    {
        if (_isGuidingCloseButton && Controls.WasReleased(Key.Escape)) // the way back is blocked, but this is what the hand asks for
            CloseButton.Click();
    }

    protected override void OnDeactivated() => RemoveOverlay();

    /// <summary>Call it before the screen closes: the lesson blocks the way back.</summary>
    public void HandleClose()
    {
        if (_isGuidingCloseButton)
            TutorialSaveData.CompleteUpgradeAttackTutorial();
        RemoveOverlay();
    }

    private IEnumerator<Wait> Teach()
    {
        yield return Wait.Frame;
        var mission = MainMissionSaveData.GetSave()!;
        var isCompleted = TutorialSaveData.GetOrCreateSave().UpgradeAttackTutorialCompleted;
        if (!UpgradeAttackTutorialGate.ShouldShow(mission.ID, isCompleted, mission.ObjectiveReached))
            yield break;
        if (!AttackCard.UpgradeButton.Object.ActiveInHierarchy)
        {
            Log.Warning("Upgrade attack tutorial could not find an active Attack upgrade button.");
            yield break;
        }

        while (!mission.ObjectiveReached)
        {
            if (UpgradeRules.FindRefusal(AttackCard.UpgradeData) != UpgradeRefusal.None)
            {
                if (UpgradeSaveData.GetLevel(AttackCard.SourceID) > 0) // a player who has bought nothing is taught at the next visit
                    TutorialSaveData.CompleteUpgradeAttackTutorial();
                RemoveOverlay();
                yield break;
            }

            if (_overlay is null)
            {
                _overlay = SharedButtonTutorialOverlay.Create(UILayers.Prompts);
                _overlay.BindToTarget(Box.Of(AttackCard.UpgradeButton.Object), TutorialPointerMode.FromCenter); // above stands the upgrade's name
            }

            yield return Wait.Frame;
        }

        GuideCloseButton();
    }

    private void GuideCloseButton()
    {
        _isGuidingCloseButton = true;
        AttackCard.UpgradeButton.CancelPress();
        UIController.SetBackNavigationBlocked(this, true);
        _overlay?.BindToTarget(CloseButton, TutorialPointerMode.FromCenter);
        _overlay?.SetBackgroundBlockerEnabled(false); // who has gold left may spend it first
    }

    private void RemoveOverlay()
    {
        _isGuidingCloseButton = false;
        UIController.SetBackNavigationBlocked(this, false);
        _overlay.OrNull()?.Object.Destroy();
    }
}
