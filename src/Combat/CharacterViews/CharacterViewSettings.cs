namespace QV.CharacterViews;

/// <summary>What a game may choose about the look of all its characters.</summary>
public static class CharacterViewSettings
{
    [ThreadStatic] private static Func<Color>? _damageFlashColor;

    /// <summary>The colour in which a hit character flashes; white unless somebody says otherwise.</summary>
    public static Func<Color> DamageFlashColor
    {
        get => _damageFlashColor ?? (static () => Color.White);
        set => _damageFlashColor = value;
    }

    public static void Reset() => _damageFlashColor = null;
}
