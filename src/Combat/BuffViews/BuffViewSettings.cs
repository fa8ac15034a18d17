using Velmoor.Engine.Assets;

namespace QV.BuffViews;

/// <summary>What a game may choose about the look of all buffs.</summary>
public static class BuffViewSettings
{
    [ThreadStatic] private static Func<Color>? _inactiveEmission;
    [ThreadStatic] private static Func<Color>? _clearedStatusEffect;
    [ThreadStatic] private static Func<string, Template?>? _loadPrefab;

    /// <summary>The emission used when the buffs give only a tint.</summary>
    public static Func<Color> InactiveEmission
    {
        get => _inactiveEmission ?? (static () => Color.Black);
        set => _inactiveEmission = value;
    }

    /// <summary>The tint used when the buffs give only an emission.</summary>
    public static Func<Color> ClearedStatusEffect
    {
        get => _clearedStatusEffect ?? (static () => default);
        set => _clearedStatusEffect = value;
    }

    /// <summary>Finds the visual that a row names.</summary>
    public static Func<string, Template?> LoadPrefab
    {
        get => _loadPrefab ?? Assets.Load<Template>;
        set => _loadPrefab = value;
    }

    public static void Reset()
    {
        _inactiveEmission = null;
        _clearedStatusEffect = null;
        _loadPrefab = null;
    }
}
