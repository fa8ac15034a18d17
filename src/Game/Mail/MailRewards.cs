using Velmoor.Game.Items;
using Velmoor.Game.Items.Rows;

namespace Velmoor.Game.Mail;

/// <summary>
/// Reads what a mail or gift holds. Another player may have written it, and levels and random things are worked out one by
/// one, so an entry that asks for a billion of them would freeze the game. Such entries are left out.
/// </summary>
internal static class MailRewards
{
    private const int MaxDraws = 100;
    private const int MaxRandomScrolls = 10_000;

    public static List<GetItem> Parse(string rewardItems) => GetItemsData.FetchGetItemList(rewardItems).FindAll(IsReasonable);

    private static bool IsReasonable(GetItem item) => item.itemType switch
    {
        ItemType.UpgradeMaterials => item.value <= MaxRandomScrolls,
        ItemType.LowUniqueEquipment or ItemType.LowUniqueEquipmentWithoutWeapon or ItemType.HighUniqueEquipment or ItemType.AllRaritySkill =>
            item.value <= MaxDraws,
        _ => !GetItemsData.IsLevelBasedExperience(item) || item.value <= MaxDraws,
    };
}
