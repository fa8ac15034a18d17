namespace Velmoor.Game.CoreRunes.Catalog;

/// <summary>An affix that can be rolled: how likely it is, and its values, which fall into one band for each rarity.</summary>
public sealed record CoreRuneAffixCandidate
{
    public const int RarityCount = 5;

    public required string Key { get; init; }

    /// <summary>None belongs to every family.</summary>
    public CoreRuneFamily Family { get; init; }

    // Two supports of one rune never share one of these, unless it is empty
    public string AffixKey { get; init; } = "";
    public string StatTag { get; init; } = "";

    public int SameFamilyWeight { get; init; } = 100;
    public int CrossFamilyWeight { get; init; }
    public int MinRollPercent { get; init; } = 1;
    public int MaxRollPercent { get; init; } = 100;

    /// <summary>Otherwise its value is always 100.</summary>
    public bool RollsValue { get; init; } = true;

    public static int ClampToPercent(int value) => Math.Clamp(value, 1, 100);

    public int GetWeightForFamily(CoreRuneFamily rolledFamily) =>
        Math.Max(0, Family == CoreRuneFamily.None || Family == rolledFamily ? SameFamilyWeight : CrossFamilyWeight);

    public int GetClampedMinRollPercent() => ClampToPercent(MinRollPercent);

    public int GetClampedMaxRollPercent() => ClampToPercent(MaxRollPercent);

    /// <summary>A range of fewer than five values grows upwards, so that each rarity has one of its own.</summary>
    public CoreRuneAffixRollRange GetRollRange(int rarity)
    {
        var band = CoreRuneRarity.Clamp(rarity) - 1;
        var (min, max) = (GetClampedMinRollPercent(), GetClampedMaxRollPercent());
        var lowest = Math.Min(min, max);
        var span = Math.Max(Math.Abs(max - min) + 1, RarityCount);
        return new(lowest + band * span / RarityCount, lowest + (band + 1) * span / RarityCount - 1);
    }

    public int GetRarityForValue(int rolledValue)
    {
        var rarity = CoreRuneRarity.Normal;
        while (rarity < CoreRuneRarity.Legendary && GetRollRange(rarity).MaxValue < rolledValue)
            rarity++;
        return rarity;
    }

    public int GetEffectiveMaxRollValue() => GetRollRange(CoreRuneRarity.Legendary).MaxValue;
}

/// <summary>The values of one rarity, both ends included.</summary>
public readonly record struct CoreRuneAffixRollRange(int MinValue, int MaxValue);
