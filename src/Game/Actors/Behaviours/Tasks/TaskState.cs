namespace Velmoor.Game.Actors.Behaviours.Tasks;

/// <summary>A task that takes time. Each line of a script has its own, which it uses again for every run.</summary>
internal abstract class TaskState
{
    private float? _endTime;

    public TaskRunner Runner { get; set; } = null!; // not required, because the tree makes tasks by their type
    public bool IsActive { get; private set; }

    /// <summary>This tick is the first of a run.</summary>
    public bool IsStarting { get; set; }

    public int LastTick { get; set; }

    protected Enemy Owner => Runner.Owner;
    protected Vector3 Position => Owner.Transform.Position;
    protected float StartTime { get; private set; }
    protected float Elapsed => Time.Now - StartTime;

    public void Start() => (IsActive, StartTime, _endTime) = (true, Time.RecentOrNow(Runner.FreeSince), null);

    public virtual void Stop(bool stopMovement) => IsActive = false;

    protected void Finish(bool success, bool stopMovement = true)
    {
        Runner.FreeSince = _endTime ?? (IsStarting ? StartTime : Time.Now);
        Runner.StopTask(this, stopMovement);
        Runner.Tree.Complete(success);
    }

    /// <summary>Never, for 0 seconds.</summary>
    protected bool TimedOut(float seconds) => seconds > 0f && HasLasted(seconds);

    protected bool HasLasted(float seconds)
    {
        if (Elapsed < seconds)
            return false;

        EndAt(StartTime + seconds);
        return true;
    }

    /// <summary>The task was over at this moment, though only this frame notices.</summary>
    protected void EndAt(float time) => _endTime = time;

    protected static void TurnToward(Transform turning, Vector3 offset, float degreesPerSecond)
    {
        if (offset.Flat().LengthSquared() > float.Epsilon)
            turning.Rotation = Angle.Toward(turning.Rotation, Angle.Look(offset.Flat()), degreesPerSecond * Time.Delta);
    }
}

/// <summary>A task that walks the agent somewhere, and halts it when it is stopped.</summary>
internal abstract class WalkTask : TaskState
{
    public override void Stop(bool stopMovement)
    {
        base.Stop(stopMovement);
        if (stopMovement)
            Owner.StopAgent();
    }

    protected void ResetAgent()
    {
        Owner.Agent.IsStopped &= !Owner.Target.Exists();
        Owner.Agent.ResetPath();
    }

    protected void MoveTo(Vector3 point)
    {
        if (Owner.Agent.IsOnMesh)
            Owner.MoveAgentWithDestionation(point, 1f);
        else
            Owner.Agent.Warp(Position);
    }
}
