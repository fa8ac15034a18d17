namespace Velmoor.Engine.Collisions;

/// <summary>The names of the object layers. A mask has a bit for each layer, so that a query can pick some.</summary>
public static class Layers
{
    /// <summary>Every layer.</summary>
    public const int All = -1;

    /// <summary>What a query looks at when it names nothing: all but "IgnoreQueries".</summary>
    public const int Default = ~(1 << 2);

    private static readonly string[] Names = ["Default", "Ui", "IgnoreQueries", "Navmesh", "Wall", "Deadspace", "HurtBox", "Foreground"];

    public static int Named(string name)
    {
        var layer = Array.IndexOf(Names, name);
        return layer >= 0 ? layer : throw new ArgumentException($"No layer is named \"{name}\"; there are {string.Join(", ", Names)}", nameof(name));
    }

    public static int Mask(params ReadOnlySpan<string> names)
    {
        var mask = 0;
        foreach (var name in names)
            mask |= 1 << Named(name);
        return mask;
    }
}
