using Velmoor.Engine.Behaviours;
using Velmoor.Game.Attacks.Actions;

namespace Velmoor.Game.Actors.Behaviours.Tasks;

/// <summary>Ticks the script of one foe, and stops each task that the script has left behind.</summary>
internal sealed class TaskRunner
{
    private readonly EnemyTasks _tasks;
    private readonly List<TaskState> _activeTasks = [];
    private int _tickVersion;
    private float _taskEndedAt;
    private int _taskEndedInFrame = -2;

    public Enemy Owner { get; }
    public BehaviourTree Tree { get; }
    public Dictionary<string, Component> Actions { get; }

    /// <summary>None of its blows reaches round a corner.</summary>
    public bool OnlyCharges { get; }

    /// <summary>The innermost CompleteAny that is being ticked.</summary>
    public ParallelState? CurrentParallel { get; set; }

    /// <summary>The time by which the script counts: what follows on a task begins as that ended, which may be between two frames.</summary>
    public float Now => Time.Frame <= _taskEndedInFrame + 1 ? _taskEndedAt : Time.Now;

    /// <summary>A chase has ended on its limit and left the agent walking, for the next chase to take over.</summary>
    public bool ContinuingChaseMovement { get; set; }

    public GameActor? LivingTarget => Owner.Target.OrNull() is { IsDead: false } target ? target : null;
    public bool InDefaultState => Owner.IsInDefaultState && !Owner.animator.IsInTransition();
    public bool TakingDamage => Owner.animator.CurrentState().IsName(CharacterActor.ANIMSTATE_TAKEDAMAGE);

    public TaskRunner(Enemy owner, BehaviourScript script, Dictionary<string, Component> actions)
    {
        (Owner, Actions) = (owner, actions);
        OnlyCharges = actions.Count > 0 && actions.Values.All(static action => action is StylizedAnimationState_DashAttack);
        _tasks = new EnemyTasks(this);
        Tree = new BehaviourTree(script, _tasks);
    }

    public void Tick()
    {
        _tickVersion++;
        var status = Tree.Tick();
        for (var i = _activeTasks.Count - 1; i >= 0; i--)
        {
            if (status != BehaviourStatus.Running || _activeTasks[i].LastTick != _tickVersion)
                StopTask(_activeTasks[i]);
        }

        if (status == BehaviourStatus.Failed)
            StopContinuingChase();
    }

    public void Cancel()
    {
        while (_activeTasks.Count > 0)
            StopTask(_activeTasks[^1]);
        CurrentParallel = null;
        StopContinuingChase();
        _tasks.ResetShuffles();
        Tree.Reset();
    }

    public void ResetCountersAndCooldowns() => _tasks.ResetCountersAndCooldowns();

    /// <summary>The task of the line that is being called, started anew unless it is running.</summary>
    public T BeginTask<T>() where T : TaskState
    {
        var task = (T)Tree.Data!;
        task.Runner = this;
        task.LastTick = _tickVersion;
        task.IsStarting = Tree.IsStarting || !task.IsActive;
        if (!task.IsStarting)
            return task;

        if (task is not ChaseTask)
            StopContinuingChase();
        StopTask(task);
        task.Start();
        _activeTasks.Add(task);
        for (var group = CurrentParallel; group is not null; group = group.Parent)
            group.Join(task);
        return task;
    }

    /// <summary>A task was over at this moment, though only this frame notices.</summary>
    public void NoteTaskEnd(float endedAt)
    {
        const int mostFrames = 8; // a script that never waits would fall further and further behind
        (_taskEndedAt, _taskEndedInFrame) = (MathF.Max(endedAt, Time.Now - mostFrames * Time.Delta), Time.Frame);
    }

    public void StopTask(TaskState task, bool stopMovement = true)
    {
        if (_activeTasks.Remove(task))
            task.Stop(stopMovement);
    }

    private void StopContinuingChase()
    {
        if (ContinuingChaseMovement)
            Owner.StopAgent();
        ContinuingChaseMovement = false;
    }
}
