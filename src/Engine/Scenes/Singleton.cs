namespace Velmoor.Engine.Scenes;

/// <summary>A component of which a game has one, such as a manager. Its type offers the newest to all others.</summary>
/// <example><c>public static PartyManager? Instance => Newest&lt;PartyManager&gt;();</c></example>
public abstract class Singleton : Component
{
    [ThreadStatic] private static Dictionary<Type, Singleton>? _newest;

    protected override void OnCreated() => (_newest ??= [])[GetType()] = this;

    /// <summary>Null before it is there, and once it is gone.</summary>
    protected static T? Newest<T>() where T : Singleton => (_newest?.GetValueOrDefault(typeof(T)) as T).OrNull();
}
