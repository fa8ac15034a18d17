using System.Runtime.CompilerServices;
using Velmoor.Engine.Timing;

namespace Velmoor.Engine.Behaviours;

public enum BehaviourStatus
{
    Running,
    Succeeded,
    Failed,
}

/// <summary>
/// Runs a script for one object. It moves only when ticked, and starts again from its root at the tick after it has
/// succeeded or failed. What a task throws goes through to whoever ticks.
/// </summary>
public sealed class BehaviourTree
{
    private readonly BehaviourScript _script;
    private readonly BehaviourTree _main;
    private readonly Node _root;
    private readonly NodeState[] _states;
    private NodeState? _called;
    private bool _isTicking;
    private bool _wasResetInTick;

    public BehaviourStatus Status { get; private set; }

    /// <summary>For the task being called: true on the first call of each of its runs.</summary>
    public bool IsStarting => !Called.IsRunning;

    /// <summary>For the task being called: what it wants to remember. Each line of the script has its own, for the life of the tree.</summary>
    public object? Data
    {
        get => Called.Data;
        set => Called.Data = value;
    }

    internal object Tasks { get; }

    private NodeState Called => _called ?? throw new InvalidOperationException("Only a task that is being called may ask this of its tree");

    public BehaviourTree(BehaviourScript script, object tasks) : this(script, tasks, "Root", main: null) { }

    private BehaviourTree(BehaviourScript script, object tasks, string name, BehaviourTree? main)
    {
        if (script.Errors.Count > 0)
            throw new InvalidOperationException(script.Errors[0]);
        if (!script.TaskType.IsInstanceOfType(tasks))
            throw new ArgumentException($"{script.File} was compiled for {script.TaskType.Name}, not for {tasks.GetType().Name}");

        _script = script;
        _main = main ?? this;
        _root = script.Find(name);
        _states = new NodeState[_root.End];
        for (var i = 0; i < _states.Length; i++)
            _states[i] = new NodeState();
        Tasks = tasks;
        _root.CreateData(this);
    }

    public BehaviourStatus Tick()
    {
        if (_isTicking)
            throw new InvalidOperationException("A task can't tick the tree that is calling it");

        _isTicking = true;
        try
        {
            Status = _root.Tick(this);
        }
        finally
        {
            _isTicking = false;
            if (_wasResetInTick)
                Reset(); // again, for what was noted on the way out
        }

        return Status;
    }

    /// <summary>Forgets what is running; <see cref="Data"/> stays. A task may do this too: nothing after it is called in that tick.</summary>
    public void Reset()
    {
        _wasResetInTick = _isTicking;
        Leave(_root);
        Status = BehaviourStatus.Running;
    }

    /// <summary>
    /// Another tree of the script, for a task that ticks it inside its own calls. Its tasks, too, talk to the tree that
    /// was made for the object, not to this one.
    /// </summary>
    public BehaviourTree Subtree(string name) => new(_script, Tasks, name, _main);

    /// <summary>Ends the task being called.</summary>
    public void Complete(bool success) => Called.Result = success ? BehaviourStatus.Succeeded : BehaviourStatus.Failed;

    internal NodeState StateOf(Node node) => _states[node.Id];

    internal BehaviourStatus Call(Action<BehaviourTree> task, NodeState state)
    {
        var caller = _main._called;
        _main._called = state;
        state.Result = BehaviourStatus.Running;
        try
        {
            task(_main);
        }
        finally
        {
            _main._called = caller;
        }

        state.IsRunning = state.Result == BehaviourStatus.Running;
        return _wasResetInTick || _main._wasResetInTick ? BehaviourStatus.Running : state.Result;
    }

    /// <summary>The next visit to this node and everything below it starts anew.</summary>
    internal void Leave(Node node)
    {
        for (var i = node.Id; i < node.End; i++)
        {
            _states[i].IsRunning = false;
            _states[i].Step = 0;
        }
    }

    [ScriptTask(typeof(StrongBox<float>))]
    private void Wait(float seconds)
    {
        var end = (StrongBox<float>)Data!;
        if (IsStarting)
            end.Value = Time.Now + seconds;
        if (Time.Now >= end.Value)
            Complete(true);
    }
}
