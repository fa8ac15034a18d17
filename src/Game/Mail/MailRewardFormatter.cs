/*
 * Turns a reward string into one comma-separated line of text. The string goes through
 * MailRewards.Parse, so entries over its limits are missing from the line, and a string that
 * parses to nothing is shown as it is. Each label comes from ItemLook, or else from the item's own
 * key, ID or type.
 */
using Velmoor.Game.Items;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Mail;

/// <summary>Rewards in words.</summary>
public static class MailRewardFormatter
{
    /// <returns>Plain text, which may be the sender's own: escape it for a label.</returns>
    public static string FormatRewardSummary(string rewardItems) =>
        string.IsNullOrWhiteSpace(rewardItems) ? Translate.T("MailBox/NoReward")
        : MailRewards.Parse(rewardItems) is { Count: > 0 } items ? string.Join(", ", items.Select(FormatRewardItem))
        : rewardItems;

    public static string FormatRewardItem(GetItem item)
    {
        // Only unique equipment with a tier above 0 gets the suffix: a "Sword" of tier 3 reads
        // "Sword T3".
        var label = item is { itemType: ItemType.UniqueEquipment, tier: > 0 } ? $"{ResolveLabel(item)} T{item.tier}" : ResolveLabel(item);
        var amount = GetItemsData.ResolveRewardAmount(item);
        // An amount of 0 or 1 leaves the bare label, while 5 adds " x5".
        return amount < 2 ? label : $"{label} x{amount}";
    }

    public static string ResolveLabel(GetItem item) => ItemLook.Of(item).Name is { Length: > 0 } name ? name : item.itemType switch
    {
        ItemType.Skills => Fallback(item, "Skill"),
        ItemType.UniqueEquipment => Fallback(item, "Equipment"),
        ItemType.Hero => Fallback(item, "Hero"),
        ItemType.RawItem => Fallback(item, "Item"),
        var type => type.ToString(),
    };

    /// <summary>For a thing that is in no table of this game.</summary>
    private static string Fallback(GetItem item, string label) =>
        !string.IsNullOrWhiteSpace(item.itemKey) ? item.itemKey
        : item.itemID > 0 ? $"{label} {item.itemID}"
        : label;
}
