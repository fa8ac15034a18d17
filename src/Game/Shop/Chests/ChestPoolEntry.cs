using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.Grants;
using Velmoor.Game.Items.Rows;

namespace Velmoor.Game.Shop.Chests;

/// <summary>One thing that a chest may hold, and how likely it is: worked out from the same pools that the grant draws from.</summary>
/// <param name="Key">The row's key; for a piece out of a pool with its tier behind, as in "Bucket_Tier1".</param>
public sealed record ChestPoolEntry(string Key, ItemLook Look, float Probability, int SortID)
{
    /// <summary>The rarest first.</summary>
    public static List<ChestPoolEntry> BuildEntries(GetItemsData chest) =>
        [.. GetItemsData.FetchGetItemList(chest.GetItems).SelectMany(EntriesOf)
            .OrderByDescending(static entry => entry.Look.Rarity).ThenBy(static entry => entry.SortID)];

    public static string FormatProbability(float probability) =>
        (Math.Clamp(probability, 0f, 1f) * 100f).ToString("0.##") + "%";

    private static IEnumerable<ChestPoolEntry> EntriesOf(GetItem item) => item.itemType switch
    {
        ItemType.Skills when RewardRows.Skill(item) is { } skill => Skills([skill]),
        ItemType.UniqueEquipment when RewardRows.Equipment(item) is { } piece => [new(piece.Key, ItemLook.Of(piece, item.tier), 1f, piece.ID)],
        ItemType.LowUniqueEquipment or ItemType.LowUniqueEquipmentWithoutWeapon => Pieces(item.itemType, TierDropTable.LowUniqueEquipmentTierDropTable),
        ItemType.HighUniqueEquipment => Pieces(item.itemType, TierDropTable.HighUniqueEquipmentTierDropTable),
        ItemType.LowRaritySkill or ItemType.HighRaritySkill or ItemType.AllRaritySkill => Skills(RewardRows.SkillPool(item.itemType)),
        _ => [],
    };

    private static IEnumerable<ChestPoolEntry> Skills(List<SkillData> pool) =>
        pool.Select(skill => new ChestPoolEntry(skill.Key, ItemLook.Of(skill), 1f / pool.Count, skill.ID));

    private static IEnumerable<ChestPoolEntry> Pieces(ItemType kind, TierDropTable tiers)
    {
        var pool = RewardRows.EquipmentPool(kind);
        return from drop in tiers.Drops
               from piece in pool
               select new ChestPoolEntry($"{piece.Key}_Tier{drop.Tier}", ItemLook.Of(piece, drop.Tier), drop.Probability / pool.Count, piece.ID);
    }
}
