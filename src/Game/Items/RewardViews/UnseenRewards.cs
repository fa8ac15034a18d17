namespace Velmoor.Game.Items.RewardViews;

/// <summary>What is won in the middle of something is the hero's at once, and waits here until somebody has the peace to look at it.</summary>
public sealed class UnseenRewards : Singleton
{
    private readonly Queue<(List<GameItem> Items, int ViewID)> _waiting = [];

    public static void Grant(List<GetItem> rewards, int configuredViewID)
    {
        var viewID = GetItemHandler.ResolveGetItemViewID(rewards, configuredViewID);
        var items = GetItemHandler.GetItemsFromCode(rewards, viewID, showRewardView: false);
        if (viewID != GetItemHandler.NoView)
            Newest<UnseenRewards>()?._waiting.Enqueue((items, viewID));
    }

    public static bool HasAny() => Newest<UnseenRewards>() is { _waiting.Count: > 0 };

    public static void ShowNext()
    {
        var (items, viewID) = Newest<UnseenRewards>()!._waiting.Dequeue();
        GetItemHandler.ShowItemsInView(items, viewID);
    }
}
