using Velmoor.Engine.Timing;

namespace Velmoor.Engine.Scenes;

/// <summary>Runs the last hooks of what was destroyed during the frame.</summary>
internal sealed class Destruction
{
    private readonly List<EngineObject> _doomed = [];

    public void Add(EngineObject thing) => _doomed.Add(thing);

    public void Run()
    {
        for (var i = 0; i < _doomed.Count; i++) // last hooks may destroy more
        {
            if (_doomed[i] is SceneObject tree)
                Finish(tree);
            else
                Finish((Component)_doomed[i]);
        }

        _doomed.Clear();
    }

    public static void Finish(SceneObject tree)
    {
        using var below = Subtree.Of(tree);
        foreach (var component in below.Components)
            component.Retire();
        foreach (var component in below.Components)
            component.Bury();
    }

    private static void Finish(Component component)
    {
        component.Retire();
        component.Bury();
    }
}
