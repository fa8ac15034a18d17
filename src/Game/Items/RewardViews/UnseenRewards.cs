namespace Velmoor.Game.Items.RewardViews;

/// <summary>What is won in the middle of something is the hero's at once, and waits here until somebody has the peace to look at it.</summary>
public sealed class UnseenRewards : Singleton
{
    private readonly List<(List<GameItem> Items, int ViewID)> _waiting = [];

    public static void Grant(List<GetItem> rewards, int configuredViewID)
    {
        var viewID = GetItemHandler.ResolveGetItemViewID(rewards, configuredViewID);
        var items = GetItemHandler.GetItemsFromCode(rewards, viewID, showRewardView: false);
        if (viewID != GetItemHandler.NoView)
            Newest<UnseenRewards>()?._waiting.Add((items, viewID));
    }

    public static bool HasAny() => Newest<UnseenRewards>() is { _waiting.Count: > 0 };

    /// <summary>Shows together what belongs into the same view.</summary>
    public static void ShowNext()
    {
        var waiting = Newest<UnseenRewards>()!._waiting;
        var viewID = waiting[0].ViewID;
        var items = waiting.Where(reward => reward.ViewID == viewID).SelectMany(static reward => reward.Items).ToList();
        waiting.RemoveAll(reward => reward.ViewID == viewID);
        GetItemHandler.ShowItemsInView(items, viewID);
    }
}
