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

    public virtual void Start() => (IsActive, StartTime, _endTime) = (true, Runner.Now, null);

    public virtual void Stop(bool stopMovement) => IsActive = false;

    protected void Finish(bool success, bool stopMovement = true)
    {
        Runner.NoteTaskEnd(_endTime ?? (IsStarting ? StartTime : Time.Now));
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

    /// <summary>It was over at this moment, and not only in this frame.</summary>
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
    private float _setOutLate;
    private float _distance; // as of a frame ago

    public override void Start()
    {
        base.Start();
        (_setOutLate, _distance) = (Time.Now - StartTime, float.PositiveInfinity);
    }

    public override void Stop(bool stopMovement)
    {
        base.Stop(stopMovement);
        if (stopMovement)
            Owner.StopAgent();
    }

    /// <summary>For each frame of the walk. Whoever has come near did so between two frames, and set out late by a part of one.</summary>
    protected bool HasCome(Vector3 target, float within)
    {
        var before = _distance;
        _distance = Vector3.Distance(Position, target);
        if (_distance >= within)
            return false;

        var tooNear = before > within ? (within - _distance) / (before - _distance) : 0f;
        EndAt(Time.Now - _setOutLate - tooNear * Time.Delta);
        return true;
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
