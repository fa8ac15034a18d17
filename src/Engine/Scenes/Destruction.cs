/*
 * Queues objects and components as they are destroyed until Run calls their remaining deactivation
 * and teardown hooks in the order they were added, then empties the queue.
 */
namespace Velmoor.Engine.Scenes;

/// <summary>Runs the last hooks of what was destroyed during the frame.</summary>
internal sealed class Destruction
{
    private readonly List<EngineObject> _destroyed = [];

    public void Add(EngineObject thing) => _destroyed.Add(thing);

    public void Run()
    {
        for (var i = 0; i < _destroyed.Count; i++) // last hooks may destroy more
        {
            if (_destroyed[i] is SceneObject tree)
                Finish(tree);
            else
                Finish((Component)_destroyed[i]);
        }

        _destroyed.Clear();
    }

    public static void Finish(SceneObject tree)
    {
        using var below = Subtree.Of(tree);
        foreach (var component in below.Components)
            component.CallLastDeactivated();
        // A second pass, so that no component is torn down while another in the tree still waits
        // for its OnDeactivated.
        foreach (var component in below.Components)
            component.CallTeardown();
    }

    private static void Finish(Component component)
    {
        component.CallLastDeactivated();
        component.CallTeardown();
    }
}
