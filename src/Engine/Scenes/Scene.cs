namespace Velmoor.Engine.Scenes;

/// <summary>The running scene: all objects of the game.</summary>
public static class Scene
{
    public static IReadOnlyList<SceneObject> Roots => GameHost.Current.Roots;

    /// <summary>Takes down what does not survive scene loads, then makes the new scene from its template.</summary>
    public static SceneObject Load(string template)
    {
        foreach (var root in Roots.ToArray())
        {
            if (!root.SurvivesSceneLoads)
                root.Destroy();
        }

        return Template.Named(template).Instantiate();
    }

    public static T Get<T>(bool includeInactive = false) where T : class =>
        Find<T>(includeInactive) ?? throw new InvalidOperationException($"The scene has no {typeof(T).Name}");

    public static T? Find<T>(bool includeInactive = false) where T : class
    {
        foreach (var root in GameHost.Current.Roots)
        {
            if (root.FindInChildren<T>(includeInactive) is { } found)
                return found;
        }

        return null;
    }

    /// <summary>All in the scene, root by root in hierarchy order.</summary>
    public static List<T> FindAll<T>(bool includeInactive = false) where T : class
    {
        var found = new List<T>();
        foreach (var root in GameHost.Current.Roots)
            root.FindAllInChildren(found, includeInactive);
        return found;
    }

    /// <summary>
    /// All that are active and enabled, without a search through the scene: for those who ask often. The list is the engine's own,
    /// and changes as things come and go.
    /// </summary>
    public static IReadOnlyList<T> InPlay<T>() where T : Component => GameHost.Current.InPlay.Of<T>();

    public static SceneObject? FindByName(string name)
    {
        foreach (var root in GameHost.Current.Roots)
        {
            if (root.FindByName(name) is { } found)
                return found;
        }

        return null;
    }
}
