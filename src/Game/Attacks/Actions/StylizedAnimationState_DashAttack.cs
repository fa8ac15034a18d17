using QV.StylizedAnimation;
using Velmoor.Engine.Collisions;
using Velmoor.Engine.Pathfinding;
using Velmoor.Engine.Tweens;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks.Telegraphs;

namespace Velmoor.Game.Attacks.Actions;

/// <summary>A charge: a line shows the way during the wind-up, then the owner runs along it. It is over when run and animation both are.</summary>
public sealed class StylizedAnimationState_DashAttack : StylizedAnimationEffectListener
{
    private const string DebugTag = "[DashAttackDebug]";
    private const float ShortestSeconds = 0.01f;
    private const float InterruptFadeShare = 0.05f;

    private readonly Action _onArrival;
    private Vector3 _destination;
    private Vector3 _runUp; // how it still has to draw back
    private float _warnedSeconds;
    private bool _dashPrepared;
    private bool _dashInProgress;
    private bool _hasArrived;
    private bool _animationEnded;
    private bool _releaseTriggered = true;

    public DynamicAttackIndicataor_Line? AttackIndicator { get; set; }

    /// <summary>Carries the contact attack, and is active only during the run.</summary>
    public SceneObject? DashHitBox { get; init; }

    /// <summary>A <see cref="GameActorAction"/> or another listener, for when there is no target or no room.</summary>
    public Component? FallbackAction { get; set; }

    /// <summary>0 runs up to the target.</summary>
    public float DashDistance { get; set; }

    public float DashDuration { get; set; } = 0.22f;

    /// <summary>A dash that a wall cuts short takes less time. Off, it is slower instead.</summary>
    public bool KeepsSpeed { get; set; }

    public AnimationEventType DashTriggerEventType { get; init; } = AnimationEventType.ActionPoint;
    public bool DashOverGap { get; set; }
    public bool StopDashOnHit { get; set; }

    /// <summary>Any damage then breaks off whatever the owner is casting, also its other actions.</summary>
    public bool CanBeInterruptedByDamage { get; set; } = true;

    public string InterruptAnimationStateName { get; set; } = CharacterActor.ANIMSTATE_TAKEDAMAGE;
    public float AttackIndicatorFillDuration { get; set; } = 0.5f;
    public float TargetSeparationPadding { get; set; } = 0.25f;
    public Ease DashEase { get; set; } = Ease.Linear;
    public bool ShowDebugLogs { get; set; }

    /// <summary>Null while the logs are off, so that no text is put together.</summary>
    internal Action<string>? Trace => ShowDebugLogs ? WriteTrace : null;

    private Vector3 StartPoint => Transform.Position + _runUp;
    private Vector3 Way => (_destination - StartPoint).Flat();

    public StylizedAnimationState_DashAttack() => _onArrival = () => _hasArrived = true;

    protected override void OnCreated() => DashHitBox?.Find<AttackOnOverlapBegin>()?.OnAttackHitEvent.Add(HandleDashHit);

    protected override void OnActivated()
    {
        base.OnActivated();
        if (DashTriggerEventType != AnimationEventType.StateEnter)
            Animation?.AddEventAction(DashTriggerEventType, BeginDash);
    }

    protected override void OnFrameUpdate()
    {
        if (!_dashInProgress)
            return;

        if (_hasArrived) // a frame ago, so whoever stands at the end has been touched by now
            OnDashComplete();
        else
            DashHitBox?.Get<Collider>().Enabled = CharacterActor is not { IsHeld: true }; // the attack still knows whom it has hit
    }

    /// <summary>Late, so that the line leads to the destination even when the owner was pushed.</summary>
    protected override void OnLateFrameUpdate()
    {
        if (!_dashPrepared)
            return;

        if (CharacterActor is { IsHeld: false } runner)
        {
            var seconds = Time.Delta * runner.View.AnimSpeedMultiplier;
            if (_runUp != Vector3.Zero)
                DrawBack(runner, seconds);
            _warnedSeconds += seconds;
        }

        if (AttackIndicator is not { } line)
            return;

        line.Transform.Place(StartPoint, Angle.Look(Way));
        line.SetLength(Way.Length());
        line.SetFill(_warnedSeconds / MathF.Max(AttackIndicatorFillDuration, ShortestSeconds));
    }

    protected override void OnDeactivated()
    {
        Animation?.RemoveEventAction(DashTriggerEventType, BeginDash);
        base.OnDeactivated();
        CancelDash();
    }

    protected override void OnTeardown() => Owner?.OnTakeDamage.Remove(HandleOwnerTakeDamage);

    public override void SetOwner(GameActor? actor)
    {
        Owner?.OnTakeDamage.Remove(HandleOwnerTakeDamage);
        base.SetOwner(actor);
        actor?.OnTakeDamage.Add(HandleOwnerTakeDamage);
        DashHitBox?.FindAllInChildren<IOwnerSettable>(includeInactive: true).ForEach(part => part.SetOwner(actor));
    }

    public override void Play()
    {
        _animationEnded = _releaseTriggered = false; // here already: a play that is pushed aside ends without an entry
        base.Play();
    }

    /// <summary>Breaks everything off, and calls nobody.</summary>
    public void CancelDash()
    {
        CancelCompletion();
        BreakOff();
    }

    /// <summary>How long it runs that far.</summary>
    internal float SecondsFor(float metres) => KeepsSpeed ? DashDuration * MathF.Min(metres / DashDistance, 1f) : DashDuration;

    protected override void HandleStateEnterEvent()
    {
        if (PlanDash() is not var (start, destination))
        {
            ExecuteFallbackOrComplete();
            return;
        }

        (_destination, _runUp, _warnedSeconds, _dashPrepared) = (destination, start - Transform.Position, 0f, true);
        _animationEnded = _releaseTriggered = false;
        Trace?.Invoke($"DoAction start: target={Owner!.Target!.Object.Name}, direction={Way.Normalized()}, destination={destination}, "
            + $"dashTriggerEventType={DashTriggerEventType}");
        SetDashing(false);
        AttackIndicator?.Object.Active = true;
        base.HandleStateEnterEvent();
        if (DashTriggerEventType == AnimationEventType.StateEnter)
            BeginDash();
    }

    protected override void HandleEndPointEvent()
    {
        Trace?.Invoke("OnAnimationEnd");
        _animationEnded = true;
        TryReleaseAction();
    }

    private (Vector3 Start, Vector3 End)? PlanDash()
    {
        var target = Owner.OrNull()?.Target.OrNull();
        if (CharacterActor is not { } runner || target is not { IsDead: false })
        {
            Trace?.Invoke($"HasDashTarget failed: characterActor={CharacterActor?.Object.Name ?? "null"}, owner={Owner?.Object.Name ?? "null"}, "
                + $"target={target?.Object.Name ?? "null"}, targetDead={target?.IsDead}");
            Trace?.Invoke("DoAction aborted: HasDashTarget returned false.");
            return null;
        }

        var dash = DashPath.TryBuildDash(this, runner, target);
        if (dash is null)
            Trace?.Invoke("DoAction aborted: TryBuildDash returned false.");
        return dash;
    }

    /// <summary>A part of the way in each frame, so that it gets there as the warning ends.</summary>
    private void DrawBack(CharacterActor runner, float seconds)
    {
        var secondsLeft = AttackIndicatorFillDuration - _warnedSeconds;
        var step = secondsLeft > seconds ? _runUp * (seconds / secondsLeft) : _runUp;
        _runUp -= step;
        runner.Agent.Move(step);
    }

    private void BeginDash()
    {
        if (_releaseTriggered || !_dashPrepared || CharacterActor is not { } runner)
        {
            Trace?.Invoke($"BeginDash ignored: releaseTriggered={_releaseTriggered}, dashPrepared={_dashPrepared}");
            return;
        }

        Trace?.Invoke($"BeginDash: destination={_destination}, duration={DashDuration}, overGap={DashOverGap}");
        Unprepare();
        SetDashing(true);
        runner.LookDirection(Way, 1f);
        var seconds = MathF.Max(SecondsFor(Way.Length()), ShortestSeconds);
        if (runner.Agent.IsOnMesh) // the motor would never call back
            runner.HandleTweenMovement(Way.Normalized(), _destination, seconds, DashEase, DashOverGap, _onArrival);
        else
            OnDashComplete();
    }

    private void OnDashComplete()
    {
        Trace?.Invoke("OnDashComplete");
        SetDashing(false);
        TryReleaseAction();
    }

    private void TryReleaseAction()
    {
        if (_releaseTriggered || _dashInProgress || !_animationEnded)
        {
            Trace?.Invoke($"TryReleaseAction blocked: releaseTriggered={_releaseTriggered}, dashInProgress={_dashInProgress}, animationEnded={_animationEnded}");
            return;
        }

        Trace?.Invoke("TryReleaseAction success: invoking cachedAction.");
        BreakOff();
        ReleaseAction();
    }

    private void HandleDashHit()
    {
        if (!StopDashOnHit || !_dashInProgress)
            return;

        CharacterActor?.KillDash();
        OnDashComplete();
    }

    private void HandleOwnerTakeDamage()
    {
        if (!ActiveAndEnabled || !CanBeInterruptedByDamage || !(_dashPrepared || _dashInProgress || CharacterActor is { isCastingSkill: true }))
            return;

        Trace?.Invoke("HandleOwnerTakeDamage: cancelling current dash state.");
        BreakOff();
        if (!string.IsNullOrWhiteSpace(InterruptAnimationStateName))
        {
            Trace?.Invoke($"HandleOwnerTakeDamage: crossfading to interrupt state '{InterruptAnimationStateName}'.");
            CharacterActor?.animator.CrossFade(InterruptAnimationStateName, InterruptFadeShare);
        }

        Trace?.Invoke("HandleOwnerTakeDamage: completing interrupted action.");
        ReleaseAction();
    }

    private void ExecuteFallbackOrComplete()
    {
        BreakOff();
        var completed = TakeCompletion();
        Trace?.Invoke($"ExecuteFallbackOrComplete: fallbackAction={FallbackAction?.Object.Name ?? "null"}, hasCachedAction={completed is not null}");
        switch (FallbackAction)
        {
            case GameActorAction plain:
                plain.SetCachedAction(completed);
                plain.DoAction();
                break;
            case StylizedAnimationEffectListener animated:
                animated.RequestAnimation(completed);
                break;
            default:
                completed?.Invoke();
                break;
        }
    }

    private void BreakOff()
    {
        if (_dashInProgress)
            CharacterActor?.KillDash();
        _animationEnded = _releaseTriggered = true;
        Unprepare();
        SetDashing(false);
        CharacterActor?.SetCastingState(false);
    }

    private void Unprepare()
    {
        _dashPrepared = false;
        AttackIndicator?.Object.Active = false;
    }

    private void SetDashing(bool isDashing)
    {
        (_dashInProgress, _hasArrived) = (isDashing, false);
        Owner.OrNull()?.SetDashingState(isDashing);
        DashHitBox?.Active = isDashing;
        CharacterActor?.Agent.AvoidsOthers = !isDashing;
    }

    private void WriteTrace(string message) => Log.Info($"{DebugTag} {Object.Name}: {message}");
}
