using Velmoor.Engine.Drawing.Models;
using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Items;

namespace Velmoor.Game.Gear.Rows;

/// <summary>A weapon, something to wear, a pet or a mount.</summary>
[Table("EquipmentData")]
public sealed class EquipmentData : EquipmentDataBase, ICheckedRow
{
    /// <summary>A price for each of six tiers. What a level costs is <see cref="GetUpgradeGoldNeed"/>.</summary>
    public static readonly IReadOnlyList<int> LevelUpCost = [300, 800, 1000, 2500, 5000, 10000];

    /// <summary>For the pass that features it.</summary>
    [Icon("EquipmentIcons/")]
    public string AlternativeIconPath { get; init; } = "";

    [Term("Equipments/EquipmentSetName_")]
    public string SetKey { get; init; } = "";

    [Term]
    public string DescriptionKey { get; init; } = "";

    public string DescriptionValue { get; init; } = "";
    public string SetAbility { get; init; } = "";
    public string SetAbilityDesc { get; init; } = "";

    /// <summary>The bonus for three pieces of a set that has no rows of its own.</summary>
    [KeyOf(typeof(AffixData))]
    public string SetBonusAffixAt3 { get; init; } = "";

    // What the piece gains with its rarity
    [KeyOf(typeof(AffixData), IsList = true)]
    public string Affix1 { get; init; } = "";

    [KeyOf(typeof(AffixData), IsList = true)]
    public string Affix2 { get; init; } = "";

    [KeyOf(typeof(AffixData), IsList = true)]
    public string Affix3 { get; init; } = "";

    [KeyOf(typeof(AffixData), IsList = true)]
    public string Affix4 { get; init; } = "";

    [KeyOf(typeof(AffixData), IsList = true)]
    public string Affix5 { get; init; } = "";

    /// <summary>The last tier of <see cref="LevelUpCost"/>. Merging goes on to <see cref="GameValue.MaxUniqueEquipmentTier"/>.</summary>
    public static int GetMaxTier() => LevelUpCost.Count - 1;

    /// <summary>Whether a piece of this tier has the group open. The first group needs no test.</summary>
    public static bool IsUnlocked(UniqueEquipmentRank rank, int tier) =>
        rank > UniqueEquipmentRank.Common && GameValue.ConvertTierToRarityIndex(tier) >= (int)rank;

    public static int GetUpgradeGoldNeed(int toLevel) => toLevel switch
    {
        <= 0 => 0,
        <= 25 => 200 * toLevel,
        <= 35 => 500 * toLevel - 7500,
        <= 45 => 1000 * toLevel - 25000,
        <= 55 => 2000 * toLevel - 70000,
        <= 65 => 5000 * toLevel - 235000,
        <= 75 => 10000 * toLevel - 560000,
        <= 85 => 20000 * toLevel - 1310000,
        _ => 2000000 * toLevel,
    };

    /// <summary>Scrolls.</summary>
    public static int GetUpgradeMaterialNeed(int toLevel) => toLevel switch
    {
        <= 0 => 0,
        1 => 1,
        <= 5 => 2 * toLevel - 2,
        <= 9 => 10,
        <= 14 => 15,
        <= 19 => 20,
        <= 24 => 25,
        <= 29 => 30,
        <= 34 => 40,
        <= 39 => 50,
        <= 44 => 70,
        <= 49 => 100,
        <= 59 => 150,
        <= 64 => 200,
        _ => 150,
    };

    /// <summary>Gold where no scroll is asked for.</summary>
    public static CurrencyType GetUpgradeMaterialCurrencyType(EquipmentGroup group) => group switch
    {
        Gear.EquipmentGroup.Weapon => CurrencyType.WeaponScroll,
        Gear.EquipmentGroup.Rings => CurrencyType.RingScroll,
        Gear.EquipmentGroup.HeadGear => CurrencyType.HelmetScroll,
        Gear.EquipmentGroup.Armor => CurrencyType.ArmorScroll,
        Gear.EquipmentGroup.Boots => CurrencyType.BootsScroll,
        Gear.EquipmentGroup.Amulets => CurrencyType.AmuletScroll,
        Gear.EquipmentGroup.Gloves => CurrencyType.GlovesScroll,
        _ => CurrencyType.Gold,
    };

    public List<string> GetAffix1List() => DelimitedStringParser.SplitEntries(Affix1);
    public List<string> GetAffix2List() => DelimitedStringParser.SplitEntries(Affix2);
    public List<string> GetAffix3List() => DelimitedStringParser.SplitEntries(Affix3);
    public List<string> GetAffix4List() => DelimitedStringParser.SplitEntries(Affix4);
    public List<string> GetAffix5List() => DelimitedStringParser.SplitEntries(Affix5);

    /// <summary>The affixes of a group; the first group has none here.</summary>
    public List<string> GetAffixListByRank(int rank) => rank switch
    {
        1 => GetAffix1List(),
        2 => GetAffix2List(),
        3 => GetAffix3List(),
        4 => GetAffix4List(),
        5 => GetAffix5List(),
        _ => [],
    };

    /// <summary>The rows of the implicit affixes that are still in the game.</summary>
    public List<AffixData> GetImplicitAffixes() =>
    [
        .. DelimitedStringParser.SplitEntries(ImplicitAffixes)
            .Select(key => AffixData.GetAffixDataWithFallback(key, log: true))
            .OfType<AffixData>()
            .Where(affix => affix.Available),
    ];

    public string? FindMistake() => RecipeBook.Has(Key) ? null : $"Key: found no recipe {Key}.json in gear or people/companions, expected how it looks";
}
