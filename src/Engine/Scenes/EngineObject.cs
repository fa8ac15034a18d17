using System.Diagnostics.CodeAnalysis;

namespace Velmoor.Engine.Scenes;

/// <summary>What scene objects and components share, so that one set can hold both as owners or blockers.</summary>
public abstract class EngineObject
{
    [ThreadStatic] private static int _lastId;

    /// <summary>Unique among all objects and components of a running game, for its whole life.</summary>
    public int Id { get; } = ++_lastId;

    /// <summary>True from the moment of the call that destroys it, also while its last hooks still run.</summary>
    internal bool IsGone { get; set; }

    /// <summary>Counts how often it has left play. A lease compares it.</summary>
    internal int TimesLeftPlay { get; set; }
}

/// <summary>The one liveness test. Engine objects outlive their destruction as references; this tells.</summary>
public static class Existence
{
    /// <summary>False for null and for anything destroyed, also when seen through an interface.</summary>
    public static bool Exists([NotNullWhen(true)] this object? thing) => thing switch
    {
        null => false,
        EngineObject engineObject => !engineObject.IsGone,
        Transform place => !place.Object.IsGone,
        _ => true,
    };

    /// <summary>The thing, or null once it is destroyed: <c>hero.OrNull()?.Heal()</c>.</summary>
    public static T? OrNull<T>(this T? thing) where T : class => thing.Exists() ? thing : null;

    /// <summary>A hold on something that pools may bring back: it ends when the thing is deactivated.</summary>
    public static Lease<T> Lease<T>(this T thing) where T : EngineObject => new(thing);
}

/// <summary>Remembers one use of a thing, so that a late callback does not act on its next life.</summary>
public readonly struct Lease<T>(T thing) where T : EngineObject
{
    private readonly int _timesLeftPlay = thing.TimesLeftPlay;

    public bool IsValid => thing.Exists() && thing.TimesLeftPlay == _timesLeftPlay;

    public bool TryGet([NotNullWhen(true)] out T? leased)
    {
        leased = IsValid ? thing : null;
        return leased is not null;
    }
}
