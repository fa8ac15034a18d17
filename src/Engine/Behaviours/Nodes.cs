using static Velmoor.Engine.Behaviours.BehaviourStatus;

namespace Velmoor.Engine.Behaviours;

/// <summary>What one tree knows about one line of its script.</summary>
internal sealed class NodeState
{
    public bool IsRunning;
    public int Step;
    public BehaviourStatus Result;
    public object? Data;
}

/// <summary>A line of a script with the lines below it, which are numbered from its own up to its end. All trees share it.</summary>
internal abstract class Node
{
    public int Id { get; init; }
    public int End { get; init; }

    /// <summary>Makes what it and the lines below it keep in a new tree, so that no tick has to.</summary>
    public abstract void CreateData(BehaviourTree tree);

    public abstract BehaviourStatus Tick(BehaviourTree tree);
}

/// <summary>
/// Runs its children in order as long as they end in one way: with success it is a sequence, with failure a selector.
/// A reactive one begins with its first child at every tick, so that an earlier branch can take over.
/// </summary>
internal sealed class CompositeNode(Node[] children, BehaviourStatus goOn, bool isReactive) : Node
{
    public override void CreateData(BehaviourTree tree)
    {
        foreach (var child in children)
            child.CreateData(tree);
    }

    public override BehaviourStatus Tick(BehaviourTree tree)
    {
        var state = tree.StateOf(this);
        var running = state.Step;
        for (var i = isReactive ? 0 : running; i < children.Length; i++)
        {
            state.Step = i; // also for when the child throws: what came before must not run twice
            var status = children[i].Tick(tree);
            if (status == goOn)
                continue;

            if (i < running)
                tree.Leave(children[running]);
            if (status != Running)
                state.Step = 0;
            return status;
        }

        state.Step = 0;
        return goOn;
    }
}

internal sealed class NotNode(Node child) : Node
{
    public override void CreateData(BehaviourTree tree) => child.CreateData(tree);

    public override BehaviourStatus Tick(BehaviourTree tree) => child.Tick(tree) switch
    {
        Succeeded => Failed,
        Failed => Succeeded,
        _ => Running,
    };
}

/// <summary>Runs its child again after each success, at most once a tick.</summary>
internal sealed class RepeatNode(Node child, int times) : Node
{
    public override void CreateData(BehaviourTree tree) => child.CreateData(tree);

    public override BehaviourStatus Tick(BehaviourTree tree)
    {
        var state = tree.StateOf(this);
        var status = child.Tick(tree);
        if (status == Succeeded && ++state.Step < times)
            return Running;

        if (status != Running)
            state.Step = 0;
        return status;
    }
}

internal sealed class TaskNode(Action<BehaviourTree> task, Type? dataType = null) : Node
{
    public override void CreateData(BehaviourTree tree) => tree.StateOf(this).Data = dataType is null ? null : Activator.CreateInstance(dataType);

    public override BehaviourStatus Tick(BehaviourTree tree) => tree.Call(task, tree.StateOf(this));
}

/// <summary>Calls another tree of the script. Each calling line runs its own copy.</summary>
internal sealed class TreeNode(string name) : Node
{
    public override void CreateData(BehaviourTree tree) => tree.StateOf(this).Data = tree.Subtree(name);

    public override BehaviourStatus Tick(BehaviourTree tree)
    {
        var state = tree.StateOf(this);
        var called = (BehaviourTree)state.Data!;
        if (!state.IsRunning)
            called.Reset();

        var status = called.Tick();
        state.IsRunning = status == Running;
        return status;
    }
}
