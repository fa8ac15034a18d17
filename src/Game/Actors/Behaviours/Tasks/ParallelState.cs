using Velmoor.Engine.Behaviours;

namespace Velmoor.Game.Actors.Behaviours.Tasks;

/// <summary>One CompleteAny of a script: its two trees, and the tasks that they have started.</summary>
internal sealed class ParallelState(TaskRunner runner, string first, string second)
{
    private readonly BehaviourTree _first = runner.Tree.Subtree(first);
    private readonly BehaviourTree _second = runner.Tree.Subtree(second);
    private readonly HashSet<TaskState> _members = [];

    public ParallelState? Parent { get; private set; }

    public void Join(TaskState task) => _members.Add(task);

    public void Run()
    {
        if (runner.Tree.IsStarting)
        {
            StopMembers();
            _first.Reset();
            _second.Reset();
        }

        var status = TickBoth();
        if (status == BehaviourStatus.Running)
            return;

        StopMembers();
        runner.Tree.Complete(status == BehaviourStatus.Succeeded);
    }

    private BehaviourStatus TickBoth()
    {
        (Parent, runner.CurrentParallel) = (runner.CurrentParallel, this);
        try
        {
            return _first.Tick() == BehaviourStatus.Running ? _second.Tick() : _first.Status;
        }
        finally
        {
            runner.CurrentParallel = Parent;
        }
    }

    private void StopMembers()
    {
        foreach (var task in _members)
            runner.StopTask(task);
        _members.Clear();
    }
}
