using Velmoor.Engine.Pathfinding;

namespace QV.CharacterActors;

/// <summary>
/// Adds dashes, jumps and warps to a character's walking. For these its agent lets go of the nav mesh.
/// </summary>
/// <remarks>
/// One dash runs at a time. Its callbacks come when the agent is back on the ground; a dash that is broken off makes none.
/// </remarks>
public abstract class CharacterActorMovementsBase(ICharacterActorHost host) : CharacterActorLocomotion(host)
{
    protected const float MinDashDistance = 0.05f;
    protected const float MinDashSeconds = 0.01f;

    private ICharacterMotion? _dash;
    private Action? _completeMoveDash;
    private (Vector3 End, Action? Completed) _moveDash;
    private Vector3? _dashStart;
    private float? _heightBeforeJump;

    /// <summary>A dash, a jump or a pull is moving the character.</summary>
    public virtual bool HasTransientMotion => Host.IsJumping || IsPulled || _dash?.IsPlaying() == true;

    /// <summary>Dashes straight to a place, or as far toward it as the ground allows, at the speed that was asked for.</summary>
    /// <param name="duration">In seconds. 0 stays here and is done at once.</param>
    /// <param name="easing">A number that the host's motion driver understands.</param>
    /// <param name="completed">When it ends by itself. A character that can't dash at all never calls it.</param>
    public virtual void MoveDash(
        Vector3 direction, Vector3 destination, float duration, int easing, bool accountForEmptySpace, Action? completed)
    {
        KillDash();
        if (!TryPrepareDash(new DashRequest(direction, destination, duration, accountForEmptySpace), completed, out var end, out var seconds))
            return;

        _moveDash = (end, completed);
        _completeMoveDash ??= () => CompleteDash(_moveDash.End, _moveDash.Completed);
        _dash = Host.MotionDriver.Move(Host.Agent!.Transform, end, seconds, easing, _completeMoveDash);
    }

    /// <summary>The same in an arc.</summary>
    /// <inheritdoc cref="MoveDash"/>
    public virtual void JumpDash(
        Vector3 direction,
        Vector3 destination,
        float duration,
        float jumpPower,
        int easing,
        bool accountForEmptySpace,
        Action? completed,
        Action? jumpedOff = null,
        Action? landed = null,
        int riseEasing = 0,
        int fallEasing = 0)
    {
        KillDash();
        if (!TryPrepareDash(new DashRequest(direction, destination, duration, accountForEmptySpace), completed, out var end, out var seconds))
            return;

        _moveDash = (end, completed);
        Host.IsJumping = true;
        var visual = Host.View.OrNull()?.Transform;
        _heightBeforeJump = visual?.LocalPosition.Y;
        var arc = new JumpArc(visual, jumpPower, riseEasing, fallEasing, jumpedOff);
        _dash = Host.MotionDriver.Jump(Host.Agent!.Transform, end, seconds, easing, arc, () =>
        {
            Land();
            landed?.Invoke();
            CompleteDash(end, completed);
        });
    }

    /// <summary>Cancels a dash where the character is, without its callbacks.</summary>
    public virtual void KillDash()
    {
        _dash?.Kill();
        _dash = null;
        Land();
        RestoreAgentOnNavMesh(Host.Transform.Position);
        SettleAgent(isStopped: false);
    }

    /// <summary>Holds a dash where it is, until it is resumed.</summary>
    public virtual void PauseDash() => _dash?.Pause();

    public virtual void ResumeDash()
    {
        if (_dash?.IsActive() == true)
            _dash.Play();
    }

    /// <summary>A place on the ground to dash to.</summary>
    public virtual Vector3 GetDashPoint(Vector3 direction, float distance, NavAgent agent)
    {
        var ahead = agent.Transform.Position + direction.Normalized() * distance;
        return CharacterNavigation.GetAgentQueryPoint(CharacterNavigation.TopRayCastPoint(ahead), agent);
    }

    public void WarpTo(Vector3 destination) => WarpTo(destination, Host.Transform.Rotation);

    /// <summary>Puts the character down somewhere else, on the nearest ground there is.</summary>
    public virtual void WarpTo(Vector3 destination, Quaternion rotation)
    {
        var target = CharacterNavigation.GetClosestNavMeshPoint(destination, Host.Agent);
        KillDash();
        Host.Transform.Object.Active = true;
        Host.SetWalkSmokeActive(false);

        var agent = Host.Agent.OrNull();
        agent?.Enabled = false;
        Host.Transform.Place(target, rotation);
        agent?.Enabled = true; // takes hold of the ground there
        agent?.IsStopped = false;

        StopMovement();
        Host.SetWalkSmokeActive(true);
        Host.NotifyWarped();
    }

    /// <summary>Works out where a dash ends and how long it takes, and frees the character from its agent.</summary>
    /// <returns>Whether a motion must be started. A dash that is too short for one has called back already.</returns>
    protected virtual bool TryPrepareDash(DashRequest dash, Action? completed, out Vector3 finalDestination, out float finalDuration)
    {
        var (_, destination, duration, _) = dash;
        (finalDestination, finalDuration) = (destination, duration);
        if (!IsAgentReadyForMovement())
            return false;

        var start = Host.Transform.Position;
        var distance = Vector3.Distance(start, destination);
        if (duration <= 0f || distance <= MinDashDistance)
        {
            Arrive(completed);
            return false;
        }

        var (isBlocked, stopPoint) = CharacterNavigation.IsBlockedByWall(Host.Transform, (destination - start).Flat(), distance);
        if (!CharacterNavigation.TryGetStraightDashDestination(start, isBlocked ? stopPoint : destination, Host.Agent, out finalDestination))
            return false;
        var reach = Vector3.Distance(start, finalDestination);
        if (reach <= MinDashDistance)
        {
            Arrive(completed);
            return false;
        }

        finalDuration = MathF.Max(reach / (distance / duration), MinDashSeconds);
        SuspendAgentForDash();
        return true;
    }

    /// <summary>Hands the character over from its agent to a motion.</summary>
    protected void SuspendAgentForDash()
    {
        var agent = Host.Agent!;
        SettleAgent(isStopped: true);
        _dashStart = agent.Transform.Position;
        agent.Enabled = false;
        if (_dash?.IsActive() == true)
            _dash.Rewind();
    }

    /// <summary>The end of a dash, also of one that has nowhere to go.</summary>
    protected void Arrive(Action? completed)
    {
        SettleAgent(isStopped: false);
        completed?.Invoke();
    }

    private void CompleteDash(Vector3 destination, Action? completed)
    {
        RestoreAgentOnNavMesh(destination);
        _dash?.Kill();
        _dash = null;
        Arrive(completed);
    }

    private void Land()
    {
        if (_heightBeforeJump is { } height && Host.View.OrNull()?.Transform is { } visual)
            visual.LocalPosition = visual.LocalPosition with { Y = height };
        _heightBeforeJump = null;
        Host.IsJumping = false;
    }

    /// <summary>Gives the character back to the agent that a dash has suspended.</summary>
    private void RestoreAgentOnNavMesh(Vector3 preferredPosition)
    {
        if (_dashStart is not { } start || !Host.Agent.Exists())
            return;
        _dashStart = null;
        if (CharacterNavigation.TryGetDashRecoveryPosition(preferredPosition, Host.Agent, out var safe)
            || CharacterNavigation.TryGetDashRecoveryPosition(start, Host.Agent, out safe))
            Host.Transform.Position = safe;
        Host.Agent.Enabled = true;
    }
}
