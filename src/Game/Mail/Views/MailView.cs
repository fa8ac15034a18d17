/*
 * Builds and runs the card for one inbox entry. Add lays out the title, text, reward cards,
 * deadline and claim button, then attaches the component that holds the last two. While active,
 * the component refreshes the deadline and the button at each game tick. Claim hands the entry to
 * GiftSystemManager, removes the card on success and raises OnMailClaimed for the list around it.
 */
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Clock;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.Grants;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Mail.Views;

/// <summary>The card of one mail or gift. Others wrote what it shows, so their text is cut short and never read as markup.</summary>
public sealed class MailView : Component
{
    private const string TermFolder = "MailBox/";
    /// <summary>
    /// Applies to a title, a description and a reward summary separately, counted before escaping.
    /// </summary>
    private const int MaxTextLength = 300;

    /// <summary>
    /// Each thread has its own list of handlers, so a handler hears only claims raised on the
    /// thread it subscribed on.
    /// </summary>
    [field: ThreadStatic]
    public static event Action? OnMailClaimed;

    public required GiftInboxEntryData Entry { get; init; }
    public required KitButton ClaimButton { get; init; }
    public required Label DeadlineText { get; init; }

    protected override void OnActivated()
    {
        GameTimerManager.OnTicked += RefreshTimeSensitiveState;
        RefreshTimeSensitiveState();
    }

    protected override void OnDeactivated() => GameTimerManager.OnTicked -= RefreshTimeSensitiveState;

    /// <summary>
    /// Ends in one of three ways: the entry is no longer claimable, TryClaim refuses it, or the
    /// card goes away. Entries without a mail skip the trace lines, arguments included, because of
    /// the null-conditional calls.
    /// </summary>
    public void Claim()
    {
        var (mail, now) = (Entry.MailData, MailTimeUtility.GetCurrentUnixTimeSeconds());
        mail?.Trace($"Claim button pressed. EntryKey='{Entry.Key}', {mail.GetDiagnosticSummary()}, "
            + $"RewardItemsEmpty={string.IsNullOrWhiteSpace(Entry.RewardItems)}");
        // Disabled before anything else, so that the button does not stay open during the claim.
        // After a failed CanClaim it stays off until a tick finds the entry claimable; after a
        // failed TryClaim it is worked out again at once.
        ClaimButton.Interactable = false;
        if (!Entry.CanClaim(now))
        {
            mail?.Trace($"Claim blocked by CanClaim=false. EntryKey='{Entry.Key}', {mail.GetDiagnosticSummary()}, NowUnix={now}", LogLevel.Warning);
            return;
        }

        if (!GiftSystemManager.TryClaim(Entry))
        {
            RefreshTimeSensitiveState();
            Log.Warning($"[MailView] Gift entry '{Entry.Key}' could not be claimed.");
            mail?.Trace($"TryClaim returned false. EntryKey='{Entry.Key}', {mail.GetDiagnosticSummary()}", LogLevel.Warning);
            return;
        }

        mail?.Trace($"Claim completed in UI flow. EntryKey='{Entry.Key}', {mail.GetDiagnosticSummary()}");
        // The card goes before the event is raised, because MailBoxView answers it by looking for
        // cards that are left.
        Object.Active = false;
        Object.Destroy();
        OnMailClaimed?.Invoke();
    }

    /// <summary>
    /// Reads the clock anew, so a card that stays open loses its button when the deadline passes
    /// and gains it when the entry becomes claimable.
    /// </summary>
    public void RefreshTimeSensitiveState()
    {
        var now = MailTimeUtility.GetCurrentUnixTimeSeconds();
        DeadlineText.Text = Entry.GetDeadlineText(now);
        ClaimButton.Interactable = Entry.CanClaim(now);
    }

    internal static void Add(Pane list, GiftInboxEntryData entry)
    {
        var rank = entry.MailData?.RewardRank ?? 0;
        var paper = list.Panel(entry.Key);
        var head = paper.Row("Head");
        head.Icon(ResolveMailTypeIcon(entry), 84f, "Kind");
        head.Heading("", "Title").Flexible(width: 1f).Text = ResolveMailText(entry.Title, rank);
        // Trim drops the line break that would remain when the description or the summary is
        // empty.
        paper.Text("", "Description").Text = $"{ResolveMailText(entry.Desc, rank)}\n{AsPlainText(entry.GetRewardSummary())}".Trim();

        var rows = new GridLayout { CellSize = new Vector2(126f), Spacing = new Vector2(12f) };
        var content = new Pane(paper.Object.AddChild("Content", rows).Object);
        // A reward with a value of 0 still shows as one.
        foreach (var reward in BuildRewardEntries(entry))
            content.ItemCard("Reward", 126f).Show(ItemLook.Of(reward), ItemCardReference.Times(Math.Max(1, reward.value)));

        var foot = paper.Row("Foot");
        var deadline = foot.Text("", "Deadline", Letters.Small, Palette.FadedInk).Flexible(width: 1f);
        var claim = Kit.Button(foot.Object, "Claim", "MailBox/Claim", Meaning.Spend).Sized(270f, 108f);
        // The component comes last because it requires the finished button and label.
        claim.OnClick.Wire(paper.Object.Add(new MailView { Entry = entry, ClaimButton = claim, DeadlineText = deadline }).Claim);
    }

    /// <summary>
    /// Tries "X" first as the term "MailBox/X", then as the term "X", and only then as the sender's
    /// plain text, cut and escaped. Text found as a term is neither cut nor escaped. With a rank of
    /// 3, "{0}" becomes "3"; with a rank below 1 it stays as written.
    /// </summary>
    private static string ResolveMailText(string value, int rank)
    {
        value = value.Trim();
        var text = Terms.Find(TermFolder + value) ?? Terms.Find(value) ?? AsPlainText(value);
        return rank < 1 ? text : text.Replace("{0}", $"{rank}");
    }

    /// <summary>
    /// Cuts before it escapes, so the cut cannot split an escape sequence in two.
    /// </summary>
    private static string AsPlainText(string text) => (text.Length > MaxTextLength ? text[..MaxTextLength] + "…" : text).EscapeRichText();

    /// <summary>
    /// The first match wins: a key that starts with "campcombat_" gets its lantern even when the
    /// entry is also a leaderboard mail. An entry without a mail fails the "== true" test and is
    /// judged by its type.
    /// </summary>
    private static Sprite ResolveMailTypeIcon(GiftInboxEntryData entry) => entry.Type switch
    {
        _ when entry.Key.StartsWith("campcombat_", StringComparison.OrdinalIgnoreCase) => "RedLantern",
        _ when entry.Type == MailType.Leaderboard || entry.MailData?.IsLeaderboardMail() == true => "Leaderboard",
        MailType.Celebration => "GoldStar",
        MailType.Compensation => "Mail",
        _ => "Gift",
    };

    /// <summary>
    /// Drops rewards that have no sort key or cannot be granted, then orders by group, by order
    /// within the group and by falling rarity. Gems (1, 0) so come before a material (2, 7), and
    /// that before gold (3, 0). A skill, hero, equipment or material whose row is not found counts
    /// as 0 and leads its group.
    /// </summary>
    private static IEnumerable<GetItem> BuildRewardEntries(GiftInboxEntryData entry) => MailRewards.Parse(entry.RewardItems)
        .Where(item => SortKeyOf(item) is not null && GetItemHandler.CanGrant(item))
        .OrderBy(SortKeyOf)
        .ThenByDescending(item => ItemLook.Of(item).Rarity);

    /// <returns>Null for a reward that gets no card.</returns>
    private static (int SortGroup, int SortOrder)? SortKeyOf(GetItem item) => item.itemType switch
    {
        ItemType.Skills => (0, RewardRows.Skill(item)?.ID ?? 0),
        ItemType.Hero => (0, RewardRows.HeroID(item) ?? 0),
        ItemType.UniqueEquipment => (0, RewardRows.Equipment(item)?.ID ?? 0),
        ItemType.Gems => (1, 0),
        ItemType.RawItem => (2, RewardRows.Material(item)?.ID ?? 0),
        ItemType.UpgradeMaterials => (2, 9),
        ItemType.UpgradeMaterial_Weapon => (2, 10),
        ItemType.UpgradeMaterial_Armor => (2, 11),
        ItemType.UpgradeMaterial_Boots => (2, 12),
        ItemType.UpgradeMaterial_Helmet => (2, 13),
        ItemType.UpgradeMaterial_Amulet => (2, 14),
        ItemType.UpgradeMaterial_Ring => (2, 15),
        ItemType.UpgradeMaterial_Gloves => (2, 16),
        ItemType.CraftingRecipe => (2, 20),
        ItemType.Gold => (3, 0),
        var type when GetItemsData.TryGetCurrencyType(type, out _) => (4, 100),
        _ => null,
    };
}
