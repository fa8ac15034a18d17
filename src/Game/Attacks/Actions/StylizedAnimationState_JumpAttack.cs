using Velmoor.Engine.Animation;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks.Telegraphs;

namespace Velmoor.Game.Attacks.Actions;

/// <summary>
/// A leap onto the target, over three states that the animator chains: this one for the take-off, one in the air and one
/// for the landing. The ground shows where it will come down.
/// </summary>
public sealed class StylizedAnimationState_JumpAttack : StylizedAnimationState_CharacterActorBase, IAnimationCombatAction
{
    private const float FillAfterTakeOff = 0.25f;
    private const float FillAfterHold = 0.9f;

    private readonly PendingCompletion _completion = new();
    private readonly JumpTravel _travel = new();
    private Vector3? _groundedLocalPosition;
    private Vector3? _landingStartPosition;
    private bool _isActive;
    private bool _isCancelledBeforeEntry;
    private bool _hasLanded;

    /// <summary>What is lifted. The actor itself stays on the ground, where it can be hit.</summary>
    public required Transform JumpVisualRoot { get; init; }

    public required StylizedAnimationState_CharacterActorBase HoldState { get; init; }
    public required StylizedAnimationState_CharacterActorBase LandingState { get; init; }
    public required AttackAOE Attack { get; init; }
    public DynamicAttackIndicataor_Sphere? AttackIndicator { get; set; }
    public float JumpHeight { get; set; } = 3f;

    /// <summary>Metres before the target at which it lands, so that a large body does not bury it.</summary>
    public float StandOff { get; set; }

    /// <summary>The landing point follows the target.</summary>
    public bool ChaseTarget { get; set; } = true;

    /// <summary>Metres a second, for the landing point and for the jumper.</summary>
    public float ChaseSpeed { get; set; } = 8f;

    /// <summary>For how long the landing point follows; 0 sets no limit.</summary>
    public float ChaseTime { get; set; } = 1f;

    public override float EndedAt => LandingState.EndedAt;

    private bool HasValidBindings => CanPlay && HoldState != LandingState && IsChained(HoldState) && IsChained(LandingState);
    private bool CanContinue => !Owner.IsBarredFromAttacking();

    protected override void OnLateFrameUpdate()
    {
        base.OnLateFrameUpdate(); // turns the actor, and the warning with it
        if (_isActive && !_hasLanded)
            AttackIndicator?.Transform.Place(_travel.LandingPosition + Attack.Center - _travel.MovingActor.Position, Attack.Transform.Rotation);
    }

    protected override void OnDeactivated()
    {
        CancelCompletion();
        base.OnDeactivated();
    }

    public override void SetOwner(GameActor? actor)
    {
        CancelCompletion();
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
        _isCancelledBeforeEntry |= !_isActive && _groundedLocalPosition is not null;
        _completion.Cancel();
        Finish();
    }

    public override void Play(float phaseSpeedMultiplier = 1f)
    {
        if (!HasValidBindings || !CanContinue)
        {
            Finish();
            return;
        }

        _groundedLocalPosition ??= JumpVisualRoot.LocalPosition;
        _isCancelledBeforeEntry = false;
        HoldState.ResetState();
        LandingState.ResetState();
        base.Play(phaseSpeedMultiplier);
    }

    protected override void UpdateAction()
    {
        if (_groundedLocalPosition is not null && !CanContinue)
            CancelCompletion();
        if (!_isActive)
            return;

        _travel.KeepAgentOff();
        var phase = ReadPhase();
        if (phase.IsName(LandingState.StateName))
            Descend(phase.NormalizedTime + Rounding);
        else if (phase.IsName(HoldState.StateName))
            Fly(height: 1f, float.Lerp(FillAfterTakeOff, FillAfterHold, ShareOf(phase.NormalizedTime, HoldState.AnimationData!.EndPoint)));
        else if (phase.IsName(StateName))
            Rise(ShareOf(phase.NormalizedTime, AnimationData!.ActionPoint));
        else
            Finish();
    }

    protected override void HandleStateEnterEvent()
    {
        if (_isCancelledBeforeEntry || !HasValidBindings || !CanContinue)
            return;

        _groundedLocalPosition ??= JumpVisualRoot.LocalPosition;
        (_isActive, _hasLanded, _landingStartPosition) = (true, false, null);
        SetCasting(true);
        var (jumper, seconds) = (Owner.OrNull()?.Transform ?? JumpVisualRoot.Object.Parent!.Transform, AnimationData!.Warning);
        _travel.Begin(Owner.OrNull(), jumper, StandOff, seconds, reach: ChaseSpeed * seconds);
        AttackIndicator?.Object.Active = true;
    }

    protected override void HandleEndPointEvent()
    {
        if (!_isActive) // pushed aside before it began
            Finish();
    }

    protected override void HandleStateExitEvent()
    {
        base.HandleStateExitEvent();
        _isCancelledBeforeEntry = false;
    }

    private static float ShareOf(float time, float end) => Math.Clamp(time / MathF.Max(end, 0.0001f), 0f, 1f);

    private bool IsChained(StylizedAnimationState_CharacterActorBase next) =>
        next != this && next.CanPlay && next.Animator == Animator && next.Layer == Layer;

    /// <summary>During a blend the state ahead counts, but a landing may run on while it blends into standing.</summary>
    private AnimatorStateInfo ReadPhase()
    {
        var (current, next) = (Animator!.CurrentState(Layer), Animator.NextState(Layer));
        var isSettling = _landingStartPosition is not null && current.IsName(LandingState.StateName) && next.IsName(CharacterActor.ANIMSTATENAME_DEFAULT);
        return Animator.IsInTransition(Layer) && !isSettling ? next : current;
    }

    private void Rise(float share) => Fly(1f - (1f - share) * (1f - share), FillAfterTakeOff * share);

    private void Fly(float height, float fill)
    {
        _travel.Fly(ChaseSpeed, ChaseTarget ? ChaseTime : null);
        SetHeight(JumpHeight * height);
        AttackIndicator?.SetFill(fill);
    }

    private void Descend(float time)
    {
        var start = _landingStartPosition ??= _travel.MovingActor.Position;
        var share = ShareOf(time, LandingState.AnimationData!.ActionPoint);
        if (!_hasLanded)
        {
            _travel.MoveActor(Vector3.Lerp(start, _travel.LandingPosition, share));
            SetHeight(JumpHeight * (1f - share) * (1f - share));
            AttackIndicator?.SetFill(float.Lerp(FillAfterHold, 1f, share));
            if (share >= 1f)
                Land();
        }

        if (LandingState.HasReachedEndPoint)
            Finish();
    }

    private void Land()
    {
        _hasLanded = true;
        _travel.RestoreAgentPosition();
        AttackIndicator?.Object.Active = false;
        if (CanContinue)
            Attack.InitAttack();
    }

    private void SetHeight(float height)
    {
        if (_groundedLocalPosition is { } grounded)
            JumpVisualRoot.LocalPosition = grounded + Vector3.UnitY * height;
    }

    private void Finish()
    {
        CancelAnimationRequest();
        if (_isActive)
            SetCasting(false);
        _isActive = false;
        SetHeight(0f);
        _groundedLocalPosition = null;
        _travel.RestoreAgentPosition();
        AttackIndicator?.Object.Active = false;
        _completion.Complete();
    }
}
