using Velmoor.Game.Gear.Records;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Items.RewardViews;

/// <summary>
/// What is won in the middle of something is the hero's at once, and waits here until somebody has the peace to look at it. After a
/// while a line has to do, and for a chest once the player has seen among his things what came out of it.
/// </summary>
public sealed class UnseenRewards : Singleton
{
    private const float SecondsOfNews = 30f;

    private readonly List<(List<GameItem> Items, int ViewID, float WonAt)> _waiting = [];

    public static void Grant(List<GetItem> rewards, int configuredViewID)
    {
        var viewID = GetItemHandler.ResolveGetItemViewID(rewards, configuredViewID);
        var items = GetItemHandler.GetItemsFromCode(rewards, viewID, showRewardView: false);
        if (viewID != GetItemHandler.NoView)
            Newest<UnseenRewards>()?._waiting.Add((items, viewID, Time.UnscaledNow));
    }

    public static bool HasAny() => Newest<UnseenRewards>() is { _waiting.Count: > 0 };

    /// <summary>Shows together what belongs into the same view.</summary>
    public static void ShowNext()
    {
        var waiting = Newest<UnseenRewards>()!._waiting;
        var viewID = waiting[0].ViewID;
        var rewards = waiting.FindAll(reward => reward.ViewID == viewID);
        waiting.RemoveAll(reward => reward.ViewID == viewID);
        var items = rewards.SelectMany(static reward => reward.Items).ToList();
        var isNews = rewards.Exists(static reward => Time.UnscaledNow < reward.WonAt + SecondsOfNews);
        if (isNews || (viewID == GetItemHandler.ChestView && !items.Exists(IsKnown)))
            GetItemHandler.ShowItemsInView(items, viewID);
        else
            TellOf(viewID == GetItemHandler.ChestView ? rewards.ConvertAll(static reward => reward.Items) : [items]); // each chest has a line
    }

    private static void TellOf(List<List<GameItem>> lines) =>
        HintViewManager.PlayRawMessage(Translate.T("HintMessage/WonBefore", string.Join('\n', lines.Select(Describe))), expandToFit: true);

    /// <summary>Such as "Old Root, Ring Scroll x3".</summary>
    private static string Describe(List<GameItem> items) => string.Join(", ",
        from item in items
        group item.amount by ItemLook.Of(item).Name into alike
        select alike.Sum() is > 1 and var amount ? $"{alike.Key} {ItemCardReference.Times(amount)}" : alike.Key);

    /// <summary>It may also be gone by now, into a merge.</summary>
    private static bool IsKnown(GameItem item) =>
        item is UniqueEquipmentSaveData won && SaveHandler.GetWithKey<UniqueEquipmentSaveData>(won.KEY) is not { IsWorn: false, isNew: true };
}
