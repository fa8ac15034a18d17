using Velmoor.Game.Gear.Records;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Items.RewardViews;

/// <summary>
/// What is won in the middle of something is the hero's at once, and waits here until somebody has the peace to look at it. After a
/// while a line has to do, and for a chest as soon as the player has seen among his things what came out of it.
/// </summary>
public sealed class UnseenRewards : Singleton
{
    private const float SecondsOfNews = 30f;

    private readonly List<Reward> _waiting = [];

    public static void Grant(List<GetItem> rewards, int configuredViewID)
    {
        var viewID = GetItemHandler.ResolveGetItemViewID(rewards, configuredViewID);
        var items = GetItemHandler.GetItemsFromCode(rewards, viewID, showRewardView: false);
        if (viewID != GetItemHandler.NoView)
            Newest<UnseenRewards>()?._waiting.Add(new Reward(items, viewID, Time.UnscaledNow));
    }

    public static bool HasAny() => Newest<UnseenRewards>() is { _waiting.Count: > 0 };

    /// <summary>Shows together what belongs into the same view.</summary>
    public static void ShowNext()
    {
        var waiting = Newest<UnseenRewards>()!._waiting;
        var first = waiting[0];
        var (isChest, isSeen) = (first.ViewID == GetItemHandler.ChestView, first.IsSeen);
        var rewards = waiting.FindAll(reward => reward.ViewID == first.ViewID && reward.IsSeen == isSeen);
        waiting.RemoveAll(rewards.Contains);
        var items = rewards.SelectMany(static reward => reward.Items).ToList();
        if (isChest ? !isSeen : rewards.Exists(static reward => Time.UnscaledNow < reward.WonAt + SecondsOfNews))
            GetItemHandler.ShowItemsInView(items, first.ViewID);
        else
            TellOf(isChest ? rewards.ConvertAll(static reward => reward.Items) : [items]); // each chest has a line
    }

    private static void TellOf(List<List<GameItem>> lines) =>
        HintViewManager.PlayRawMessage(Translate.T("HintMessage/WonBefore", string.Join('\n', lines.Select(Describe))), expandToFit: true);

    /// <summary>Such as "Old Root, Ring Scroll x3".</summary>
    private static string Describe(List<GameItem> items) => string.Join(", ",
        from item in items
        group item.amount by ItemLook.Of(item).Name into alike
        select alike.Sum() is > 1 and var amount ? $"{alike.Key} {ItemCardReference.Times(amount)}" : alike.Key);

    private sealed record Reward(List<GameItem> Items, int ViewID, float WonAt)
    {
        /// <summary>The player has found among his things what came out of this chest. It may also be gone by now, into a merge.</summary>
        public bool IsSeen => ViewID == GetItemHandler.ChestView && Items.Exists(static item =>
            item is UniqueEquipmentSaveData won && SaveHandler.GetWithKey<UniqueEquipmentSaveData>(won.KEY) is not { IsWorn: false, isNew: true });
    }
}
