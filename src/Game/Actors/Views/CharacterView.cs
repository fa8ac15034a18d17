using QV.BuffViews;
using QV.Buffs;
using QV.CharacterViews;
using Velmoor.Engine.Animation;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Drawing.Materials;
using Velmoor.Game.Abilities;
using Velmoor.Game.Heroes.Records;

namespace Velmoor.Game.Actors.Views;

/// <summary>The look of a hero or foe: the speed of its body and all that its buffs show.</summary>
public class CharacterView : CharacterViewBase
{
    private static readonly int MovementSpeedParameter = AnimatorParameter.HashOf("MovementAnimSpeed");

    private BuffEffectView? _buffView;
    private CharacterActor? _owner;

    /// <summary>Plays when the player buys an upgrade.</summary>
    public ParticleSystem? UpgradeFX { get; set; }

    public required Transform StatusEffectHead { get; init; }
    public required Transform StatusEffectBody { get; init; }
    public required Transform StatusEffectFeet { get; init; }

    public override float CurrentMovementAnimationSpeed => AbsoluteAnimationSpeed * MovementAnimSpeedMultiplier;

    protected override bool AutoPopulateRenderers => false;

    // Unlike the base it keeps the speed modifiers, which belong to the actor.
    protected override void OnActivated()
    {
        SetAbsoluteAnimationSpeed(1f);
        ApplyAnimationSpeedParameters();
        if (_buffView is not null)
            BindNativeBuffView();
        if (UpgradeFX is not null)
            UpgradeSaveData.OnUpgradeLevelUp += HandleStatUpgraded;
    }

    protected override void OnStarted() => BindNativeBuffView();

    protected override void OnDeactivated()
    {
        _buffView?.Initialize(null);
        UnbindNativeBuffEvents();
        UpgradeSaveData.OnUpgradeLevelUp -= HandleStatUpgraded;
        UpgradeFX?.StopAndClear();
        base.OnDeactivated();
    }

    public Transform? GetStatusMarker(StatusEffectPosition position) => position switch
    {
        StatusEffectPosition.Head => StatusEffectHead,
        StatusEffectPosition.Body => StatusEffectBody,
        StatusEffectPosition.Feet => StatusEffectFeet,
        _ => null,
    };

    public void RefreshNativeBuffVisuals()
    {
        if (_owner?.ActiveBuffs.Count > 0)
            RefreshCombinedBuffVisuals();
    }

    /// <summary>Shows a buff's visual again from its start.</summary>
    public void ReplayNativeBuffVisual(Buff buff)
    {
        _buffView?.RefreshBuffVisual(buff, restart: true);
        RefreshCombinedBuffVisuals();
    }

    /// <summary>The colours of the statuses come last, so they win over those of buff rows.</summary>
    public void RefreshCombinedBuffVisuals()
    {
        if (_owner is not null)
            _buffView!.RefreshStatusVisual();
    }

    public void RefreshAnimationSpeeds() => RefreshAnimationSpeedParameters();

    public void ReturnMaterialsToDefault() => RestoreRendererMaterials();

    public void SetRendersToNewMaterial(Material? material)
    {
        if (material is null)
            Log.Warning("Provided material is null!");
        SetAllRendererMaterials(material);
    }

    protected override void ApplyAnimationSpeedParameters()
    {
        Animator?.SetFloat(CharacterAnimationParameters.AnimSpeed, CurrentGeneralAnimationSpeed);
        Animator?.SetFloat(CharacterAnimationParameters.AttackSpeed, CurrentGeneralAnimationSpeed * AttackAnimSpeedMultiplier);
        Animator?.SetFloat(MovementSpeedParameter, CurrentMovementAnimationSpeed);
    }

    private void HandleStatUpgraded(UpgradeSaveData record)
    {
        UpgradeFX!.StopAndClear();
        UpgradeFX.Play();
    }

    private void BindNativeBuffView()
    {
        if (FindInParents<CharacterActor>(includeInactive: true) is not { } owner)
            return;

        UnbindNativeBuffEvents();
        _owner = owner;
        _buffView = Find<BuffEffectView>() ?? Object.Add<KivBuffEffectView>();
        _buffView.Initialize(owner);
        owner.RefreshNativeBuffAnimationPresentation();
        owner.OnBuffAdded += NativeBuffChanged;
        owner.OnBuffRemoved += NativeBuffChanged;
        RefreshCombinedBuffVisuals();
    }

    private void UnbindNativeBuffEvents()
    {
        if (_owner is null)
            return;

        _owner.OnBuffAdded -= NativeBuffChanged;
        _owner.OnBuffRemoved -= NativeBuffChanged;
        _owner = null;
    }

    /// <summary>Of several stuns only the oldest shows its stars, so the next one takes over when that ends.</summary>
    private void NativeBuffChanged(Buff changed)
    {
        RefreshCombinedBuffVisuals();
        if (KivBuffEffectView.IsStun(changed) && _owner?.ActiveBuffs.FirstOrDefault(KivBuffEffectView.IsStun) is { } stun)
            _buffView!.RefreshBuffVisual(stun, restart: false);
    }
}
