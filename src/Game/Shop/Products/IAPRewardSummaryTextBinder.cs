/*
 * Lists what an offer holds by counting its rewards against a set of configured lines. Refresh
 * resolves the offer, adds up the matching entries for each line, and joins the lines whose sum is
 * at least 1, in the order of Lines. Labels come from ResolveLabel, which prefers given text and
 * otherwise makes a readable name from a key or kind.
 */
using System.Text.RegularExpressions;
using Velmoor.Engine.Ui;
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Rows;

namespace Velmoor.Game.Shop.Products;

/// <summary>Writes an offer's content as one text, a line for each thing that it holds.</summary>
public sealed class IAPRewardSummaryTextBinder : OfferText
{
    public required Label SummaryText { get; init; }
    public string EmptyText { get; set; } = "";
    public string LineSeparator { get; set; } = "\n";
    public List<IAPRewardSummaryLine> Lines { get; set; } = [];

    /// <summary>
    /// Kind and item must both agree; IsSameItem decides the second from the line's ID and key.
    /// </summary>
    public static bool Matches(IAPRewardSummaryLine line, GetItem entry) =>
        line.ItemType == entry.itemType && IsSameItem(line.ItemID, line.ItemKey, entry);

    /// <summary>"Silver_Key" and "SilverKey" both read "Silver Key"; a run of capitals is spelled out.</summary>
    public static string HumanizeIdentifier(string? identifier) =>
        string.IsNullOrWhiteSpace(identifier) ? "" : Regex.Replace(identifier.Replace('_', ' '), @"(?<=\S)\p{Lu}", " $0");

    public override void Refresh()
    {
        var offer = ResolveIAPData();
        // Entries are read when the reward text names a reward row; for any other offer, or none,
        // EmptyText is shown. A found row also proves that offer is not null below.
        var hasRow = GameDataManager.Instance.GetGameDataWithKey<GetItemsData>(offer?.RewardGetItemsData) is not null;
        var entries = hasRow ? offer!.GetRewards() : [];
        // If a SilverKey line matches entries of 2 and 3, the sum is 5 and the line reads "Silver
        // Key x5".
        var text = string.Join(LineSeparator,
            from line in Lines
            let sum = entries.Where(entry => Matches(line, entry)).Sum(GetItemsData.ResolveRewardAmount)
            where sum >= 1
            select ResolveLabel(line) + (string.IsNullOrWhiteSpace(line.AmountPrefix) ? "" : " " + line.AmountPrefix) + sum);
        SummaryText.Text = text.Length > 0 ? text : EmptyText;
    }

    /// <summary>
    /// LabelOverride is used as written. Otherwise the item key goes first, then the table key for
    /// equipment and skills, then the kind's name, each made readable.
    /// </summary>
    private static string ResolveLabel(IAPRewardSummaryLine line) => !string.IsNullOrWhiteSpace(line.LabelOverride)
        ? line.LabelOverride
        : HumanizeIdentifier(line.ItemType switch
        {
            _ when !string.IsNullOrWhiteSpace(line.ItemKey) => line.ItemKey,
            ItemType.UniqueEquipment => KeyOf<EquipmentData>(line.ItemID),
            ItemType.Skills => KeyOf<SkillData>(line.ItemID),
            var kind => kind.ToString(),
        });

    /// <summary>
    /// IDs start at 1 here; a lower one, or one not in the table, gives null, which turns into an
    /// empty label.
    /// </summary>
    private static string? KeyOf<T>(int id) where T : class, IGameData => id < 1 ? null : GameDataManager.Instance.GetGameDataWithID<T>(id)?.Key;
}

/// <summary>One line of a summary: the kind or the very item that it counts.</summary>
public sealed class IAPRewardSummaryLine
{
    public ItemType ItemType { get; init; }
    public string ItemKey { get; init; } = "";
    public int ItemID { get; init; }
    public string LabelOverride { get; init; } = "";
    public string AmountPrefix { get; init; } = "x";
}
