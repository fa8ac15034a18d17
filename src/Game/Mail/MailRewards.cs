using Velmoor.Game.Items;
using Velmoor.Game.Items.Rows;

namespace Velmoor.Game.Mail;

/// <summary>
/// Reads what a mail or gift holds. Another player may have written it, and levels and random things are worked out one by
/// one, so one that asks for a billion of them would freeze the game. Entries beyond that are left out.
/// </summary>
internal static class MailRewards
{
    private const int MaxDraws = 100; // of a whole mail: each piece is a record that the account keeps
    private const int MaxRandomScrolls = 10_000;

    public static List<GetItem> Parse(string rewardItems)
    {
        var draws = 0L;
        return GetItemsData.FetchGetItemList(rewardItems).FindAll(item =>
        {
            if (item.itemType == ItemType.UpgradeMaterials)
                return item.value <= MaxRandomScrolls;
            if (!IsWorkedOutOneByOne(item))
                return true;
            draws += item.value;
            return draws <= MaxDraws;
        });
    }

    private static bool IsWorkedOutOneByOne(GetItem item) =>
        item.itemType is ItemType.LowUniqueEquipment or ItemType.LowUniqueEquipmentWithoutWeapon or ItemType.HighUniqueEquipment or ItemType.AllRaritySkill
        || GetItemsData.IsLevelBasedExperience(item);
}
