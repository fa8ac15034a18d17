/*
 * Finds a method without parameters by its name on the components of an object or its ancestors,
 * and calls it. Call walks upwards and asks Find for a delegate; Find makes it by reflection once
 * for a pair of type and name, then takes it from the shared table. Exists answers the same
 * question for the game's types, without needing an object.
 */
using System.Collections.Concurrent;
using System.Reflection;
using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Animation;

/// <summary>Calls methods that clips name: on the animator's object, or else on the nearest ancestor that has one.</summary>
internal static class MethodsByName
{
    /// <summary>
    /// Null is stored as well, so a type without the method is searched only once.
    /// </summary>
    [SharedByAllGames] private static readonly ConcurrentDictionary<(Type, string), Action<Component>?> Known = new();

    /// <summary>Nobody has to listen: a ghost makes no footsteps.</summary>
    public static void Call(SceneObject at, string method)
    {
        for (var place = at; place is not null; place = place.Parent)
        {
            for (var i = 0; i < place.Components.Count; i++)
            {
                var component = place.Components[i];
                // Components that are not active and enabled are passed over, so the call can end
                // up further along or higher up.
                if (!component.ActiveAndEnabled || Find(component.GetType(), method) is not { } call)
                    continue;
                try
                {
                    call(component);
                }
                catch (Exception exception)
                {
                    Log.Exception(exception, component);
                }

                // The first one found ends the search, even if its method threw.
                return;
            }
        }
    }

    /// <summary>Whether any component of the game could answer.</summary>
    public static bool Exists(string method) => Marked.Assemblies.SelectMany(assembly => assembly.GetTypes())
        .Any(type => type.IsSubclassOf(typeof(Component)) && Declared(type, method) is not null);

    /// <summary>
    /// Sees only what the type itself declares, private methods included; climbing to base types is
    /// left to Make.
    /// </summary>
    private static MethodInfo? Declared(Type type, string name) =>
        type.GetMethod(name, BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly, []);

    private static Action<Component>? Find(Type type, string method) =>
        Known.TryGetValue((type, method), out var known) ? known : Known[(type, method)] = Make(type, method);

    private static Action<Component>? Make(Type type, string name)
    {
        // Starts at the component's own type, so a method declared there wins over one of its
        // bases. Component itself is left out.
        for (var at = type; at != typeof(Component) && at is not null; at = at.BaseType)
        {
            if (Declared(at, name) is { } method)
            {
                return typeof(MethodsByName).GetMethod(nameof(Open), BindingFlags.Static | BindingFlags.NonPublic)!
                    .MakeGenericMethod(at).Invoke(null, [method]) as Action<Component>;
            }
        }

        return null;
    }

    /// <summary>
    /// Make closes T over the declaring type at run time. The delegate is bound to no instance, so
    /// one serves all components of that type, and later calls need only a cast.
    /// </summary>
    private static Action<Component> Open<T>(MethodInfo method) where T : Component
    {
        var call = method.CreateDelegate<Action<T>>();
        return component => call((T)component);
    }
}
