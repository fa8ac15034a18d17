namespace Velmoor.Engine.Scenes;

/// <summary>The components of an object and all below it as they were at one moment, parents before children.</summary>
internal readonly struct Subtree : IDisposable
{
    [ThreadStatic] private static Stack<List<Component>>? _spare;

    public List<Component> Components { get; }

    private Subtree(List<Component> components) => Components = components;

    public static Subtree Of(SceneObject root)
    {
        _spare ??= new Stack<List<Component>>();
        var components = _spare.TryPop(out var used) ? used : [];
        root.FindAllInChildren(components, includeInactive: true);
        return new Subtree(components);
    }

    public void Dispose()
    {
        Components.Clear();
        _spare?.Push(Components);
    }
}
