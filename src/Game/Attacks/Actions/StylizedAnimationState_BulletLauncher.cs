using Velmoor.Engine.Drawing;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks.Launchers;
using Velmoor.Game.Attacks.Telegraphs;

namespace Velmoor.Game.Attacks.Actions;

/// <summary>
/// A ranged action around one launcher, which a handler at a point of the animation fires. It shows the shot beforehand,
/// as a line along its way or as circles where it will begin, and makes the launch keep to what was shown.
/// </summary>
public class StylizedAnimationState_BulletLauncher : StylizedAnimationState_CharacterActorBase, IAnimationCombatAction
{
    private readonly PendingCompletion _completion = new();
    private readonly SpotAim _spot;
    private readonly LineAim _line;
    private Cast _cast;
    private Vector3? _lastLaunchCenter;
    private bool? _weaponWasEnabled;

    private enum Cast
    {
        None,
        Requested,
        Prepared,
        Launched,
    }

    public required BulletLauncher Launcher { get; init; }

    /// <summary>An earlier volley: this one lands where that one did.</summary>
    public StylizedAnimationState_BulletLauncher? TargetPositionSource { get; set; }

    public DynamicAttackIndicataor_Sphere? AttackIndicator { get; set; }

    /// <summary>The share of its way to the target that the circle makes in a second; 0 sticks to the target.</summary>
    public float AttackIndicatorFollowSpeed { get; set; } = 10f;

    public bool ShowAttackIndicatorDebugLogs { get; set; }
    public float AttackIndicatorDebugPositionThreshold { get; set; } = 0.5f;

    public DynamicAttackIndicataor_Line? LineAttackIndicator { get; set; }

    /// <summary>It shoots where it aimed at the beginning of the wind-up.</summary>
    public bool LockLaunchDirection { get; set; }

    /// <summary>Left out, it is the launcher itself.</summary>
    public Transform? FirePoint { get; set; }

    public float LinePreviewLength { get; set; } = 16f;

    /// <summary>What it throws: hidden from the launch to the end of the action.</summary>
    public Renderer? HeldWeapon { get; set; }

    public bool UsesDirectionalPresentation => LockLaunchDirection || LineAttackIndicator is not null;

    /// <summary>Each request allows one launch, and its end stops the launcher.</summary>
    public bool UsesCastPresentation => UsesDirectionalPresentation || HeldWeapon is not null;

    private bool IsOwnerAvailable => Owner.Exists() && !Owner.IsBarredFromAttacking();

    public StylizedAnimationState_BulletLauncher() => (_spot, _line) = (new SpotAim(this), new LineAim(this));

    protected override void OnActivated()
    {
        base.OnActivated();
        Launcher.BeforeLaunch += PrepareLaunch;
        Launcher.LaunchVisuals.Add(HideHeldWeapon);
        if (UsesCastPresentation)
            Launcher.LaunchCondition = CanLaunchCast;
    }

    protected override void OnLateFrameUpdate()
    {
        base.OnLateFrameUpdate();
        if (_cast >= Cast.Prepared && !IsOwnerAvailable)
            ReleaseAction();
        else if (_cast == Cast.Prepared && UsesDirectionalPresentation && MayGoOn)
            _line.Update();
        _spot.Update(mayFollow: MayGoOn);
    }

    protected override void OnDeactivated()
    {
        if (UsesCastPresentation)
            CancelCompletion();
        _lastLaunchCenter = _spot.LockedTarget = null;
        Launcher.BeforeLaunch -= PrepareLaunch;
        Launcher.LaunchVisuals.Remove(HideHeldWeapon);
        base.OnDeactivated(); // ends a running play, which completes a request that is still there
        _completion.Cancel();
        ReleaseAction();
    }

    public override void SetOwner(GameActor? actor)
    {
        Launcher.SetOwner(actor);
        base.SetOwner(actor);
    }

    public void RequestAnimation(Action? completed)
    {
        CancelCompletion();
        _completion.Set(completed);
        Play();
    }

    public void CancelCompletion()
    {
        _completion.Cancel();
        if (!UsesCastPresentation)
            return;

        CancelAnimationRequest();
        ReleaseAction();
    }

    public override void Play(float phaseSpeedMultiplier = 1f)
    {
        if (UsesCastPresentation)
        {
            CleanupCastPresentation();
            _cast = Cast.Requested;
        }

        _lastLaunchCenter = null;
        _spot.LockedTarget = TargetPositionSource?._lastLaunchCenter;
        if (!CanPlay || Owner.OrNull() is { IsDead: true } || (UsesCastPresentation && Launcher.BulletTemplate is null))
            ReleaseAction();
        else
            base.Play(phaseSpeedMultiplier);
    }

    public void ReleaseAction()
    {
        if (UsesCastPresentation)
            CleanupCastPresentation();
        SetCasting(false);
        _spot.Release();
        _completion.Complete();
    }

    protected override void HandleStateEnterEvent()
    {
        if (Owner.OrNull() is { IsDead: true } || (UsesCastPresentation && (_cast == Cast.None || !IsOwnerAvailable)))
            return;

        if (UsesCastPresentation)
            _cast = Cast.Prepared;
        SetCasting(true);
        if (UsesDirectionalPresentation)
            _line.Show();
        else
            _spot.Show();
    }

    protected override void HandleEndPointEvent() => ReleaseAction();

    private bool CanLaunchCast()
    {
        if (!ActiveAndEnabled || _cast != Cast.Prepared)
            return false;

        if (!IsOwnerAvailable || (UsesDirectionalPresentation && Owner!.Target.OrNull() is not { IsDead: false }))
        {
            ReleaseAction();
            return false;
        }

        _cast = Cast.Launched;
        return true;
    }

    private void PrepareLaunch() => _lastLaunchCenter = UsesDirectionalPresentation ? _line.AimLauncher() : _spot.AimLauncher();

    private void HideHeldWeapon()
    {
        if (_cast != Cast.Launched || HeldWeapon is null)
            return;

        _weaponWasEnabled ??= HeldWeapon.Enabled;
        HeldWeapon.Enabled = false;
    }

    private void CleanupCastPresentation()
    {
        _cast = Cast.None;
        Launcher.CancelLaunch();
        _line.Hide();
        if (_weaponWasEnabled is { } wasEnabled)
            HeldWeapon!.Enabled = wasEnabled;
        _weaponWasEnabled = null;
    }
}
