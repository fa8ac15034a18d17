/*
 * Ties an item type to the counter its icons fly to, and to the icon used when the reward brings
 * none of its own. CoinBurstController starts with the list from Usual and searches it from the
 * end, so an entry added later overrides an earlier one of the same type.
 */
using Velmoor.Engine.Sprites;
using Velmoor.Game.Data.Columns;

namespace Velmoor.Game.Items.FlyOuts;

/// <summary>How one kind of reward flies: where to, and as which icon.</summary>
public sealed record CoinBurstPrefabEntry(ItemType ItemType, CoinBurstDestinationId DestinationKey, Sprite Icon)
{
    /// <summary>
    /// Builds a new list at each call, so one controller's changes do not reach another. Single
    /// scroll types are not listed; they fall back to UpgradeMaterials.
    /// </summary>
    internal static List<CoinBurstPrefabEntry> Usual() =>
    [
        new(ItemType.Gold, CoinBurstDestinationId.Gold, "Gold"),
        new(ItemType.Gems, CoinBurstDestinationId.Gems, "Gem"),
        new(ItemType.Stamina, CoinBurstDestinationId.Stamina, "Stamina"),
        new(ItemType.Experience, CoinBurstDestinationId.Experience, "Experience"),
        new(ItemType.DailyExperience, CoinBurstDestinationId.DailyExperience, "GoldStar"),
        new(ItemType.Key, CoinBurstDestinationId.Keys, "EndlessDungeonPremiumKey"),
        new(ItemType.DungeonKey, CoinBurstDestinationId.Keys, "EndlessDungeonPremiumKey"),
        new(ItemType.SilverKey, CoinBurstDestinationId.Keys, "SilverKey"),
        new(ItemType.MagicKey, CoinBurstDestinationId.Keys, "MagicKey"),
        new(ItemType.SilverSkillKey, CoinBurstDestinationId.Keys, "SilverSkillKey"),
        new(ItemType.MagicSkillKey, CoinBurstDestinationId.Keys, "MagicSkillKey"),
        new(ItemType.UpgradeMaterials, CoinBurstDestinationId.UpgradeMaterials, "WeaponScroll"),
        new(ItemType.CraftingRecipe, CoinBurstDestinationId.UpgradeMaterials, "CraftingRecipe"),
        new(ItemType.RawItem, CoinBurstDestinationId.UpgradeMaterials, "Whatsit"),
    ];
}
