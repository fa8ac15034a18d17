namespace Velmoor.Engine.Numbers;

/// <summary>For names that are compared often.</summary>
public static class StableHash
{
    /// <summary>A number for a name. Unlike GetHashCode it is the same in every run.</summary>
    public static int Of(string name)
    {
        var hash = 2166136261u; // FNV-1a
        foreach (var letter in name)
            hash = (hash ^ letter) * 16777619u;
        return (int)hash;
    }
}
