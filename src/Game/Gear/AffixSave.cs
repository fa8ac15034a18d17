namespace Velmoor.Game.Gear;

/// <summary>One rolled affix, as pieces save it.</summary>
public sealed class AffixSave
{
    public string? Key;

    /// <summary>Percent of the affix's range, from 1 to 100.</summary>
    public int rolledValue;

    // Only core runes use these
    public int Rarity;
    public bool isLocked;
    public bool UsesPercentSupportCalculation;

    public AffixSaveType AffixSaveType;

    public AffixSave Copy() => (AffixSave)MemberwiseClone();
}

public enum AffixSaveType
{
    None = 0,
    Implicit = 1,
    Explicit = 2,
    Runeword = 3,
}
