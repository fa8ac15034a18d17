using Velmoor.Game.Data;
using Velmoor.Game.Items.FlyOuts;
using Velmoor.Game.Items.Grants;
using Velmoor.Game.Items.RewardViews;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Levels;

namespace Velmoor.Game.Items;

/// <summary>
/// The one way by which rewards reach the player: first the records change, then a view shows what came. As a component it
/// grants one row of the reward table.
/// </summary>
public sealed class GetItemHandler : Component
{
    public const int NoView = 0;
    public const int ChestView = 1;
    public const int QuickView = 2;

    /// <summary>Hears what was granted, and the number of the view that is to show it.</summary>
    [field: ThreadStatic]
    public static event Action<List<GameItem>, int>? OnGetItems;

    /// <summary>The key of its <see cref="GetItemsData"/> row.</summary>
    public string SourceKey { get; set; } = "";

    /// <summary>Whoever is fighting has it at once, and sees it afterwards.</summary>
    public bool WaitsForPeace { get; set; }

    public List<GetItem> Content => GetItemsData.FetchGetItemList(Row?.GetItems);

    private GetItemsData? Row => GameDataManager.Instance.GetGameDataWithKey<GetItemsData>(SourceKey);

    /// <returns>What the view shows, for whoever shows it later.</returns>
    public static List<GameItem> GetItemsFromCode(IReadOnlyList<GetItem>? items, int viewID, bool showRewardView = true)
    {
        if (items is not { Count: > 0 })
            return [];

        var grant = new RewardGrant(); // its own: a listener may grant again in the middle of it
        foreach (var item in items)
            grant.Give(item);
        if (viewID == ChestView)
            LuckyChestView.TellChestOpened(); // now, even if it is seen later: the reward of one mission must not count for the next
        if (showRewardView)
            OnGetItems?.Invoke(grant.Shown, viewID);
        return grant.Shown;
    }

    public static void GetItemsFromCodeSilently(IReadOnlyList<GetItem>? items) => GetItemsFromCode(items, NoView, showRewardView: false);

    public static void GetItemsFromCodeAutoView(IReadOnlyList<GetItem>? items, int configuredViewID = NoView) =>
        GetItemsFromCode(items, ResolveGetItemViewID(items ?? [], configuredViewID));

    public static void GetItemsFromDataSource(GetItemsData? data)
    {
        if (data is null)
            Log.Warning("GetItemHandler received a null GetItemsData source.");
        else
            GetItemsFromCodeAutoView(GetItemsData.FetchGetItemList(data.GetItems), data.GetItemViewID);
    }

    /// <summary>Whether an entry would give anything. Ask before taking a price.</summary>
    public static bool CanGrant(GetItem item) => RewardGrant.CanGive(item);

    public static int ResolveGetItemViewID(IEnumerable<GetItem> items, int configuredViewID)
    {
        if (configuredViewID != NoView)
            return configuredViewID;

        foreach (var item in items)
        {
            if (IsQuickViewItemType(item.itemType))
                return QuickView;
            if (item.itemType == ItemType.MonthlyUniqueEquipment)
                return ChestView;
        }

        return NoView;
    }

    /// <summary>Shows what was granted elsewhere.</summary>
    public static void ShowItemsInView(IEnumerable<GameItem?>? items, int viewID)
    {
        if (items?.OfType<GameItem>().ToList() is { Count: > 0 } shown)
            OnGetItems?.Invoke(shown, viewID);
    }

    /// <summary>Whether its row would give anything; logs a warning when not. Ask before taking a price.</summary>
    public bool CheckReward()
    {
        var canGrant = GetItemsData.FetchGetItemList(Row?.GetItems).Exists(CanGrant);
        if (!canGrant)
            Log.Warning($"[GetItemHandler] Nothing of the reward '{SourceKey}' can be granted.");
        return canGrant;
    }

    public void GetItems() => GetItems(onGot: null);

    /// <param name="onGot">Runs when the chest view closes; at once where there is none.</param>
    public void GetItems(Action? onGot)
    {
        var chestBefore = GetItemView_Chest.Newest;
        if (Row is not { } row)
            Log.Warning($"GetItemHandler could not find GetItemsData for source key '{SourceKey}'.");
        else if (WaitsForPeace && !QuietMoment.IsPeaceful)
            UnseenRewards.Grant(Content, row.GetItemViewID);
        else
            GetItemsFromDataSource(row);

        if (GetItemView_Chest.Newest is not { } chest || chest == chestBefore)
        {
            onGot?.Invoke();
            return;
        }

        chest.LuckyChest?.LookLike(SourceKey);
        chest.Closed += onGot;
    }

    public void GetItemsWithRewardBurst()
    {
        if (this.Exists())
            PlayRewardBurst(Transform);
        GetItems();
    }

    /// <summary>Only lets the reward fly, from a thing of the screen or of the world.</summary>
    public void PlayRewardBurst(Transform start) =>
        CoinBurstController.Instance?.PlayRewardBurst(Content, start);

    private static bool IsQuickViewItemType(ItemType type) =>
        type is (>= ItemType.UpgradeMaterial_Weapon and <= ItemType.UpgradeMaterial_Boots) or ItemType.UpgradeMaterials or ItemType.CraftingRecipe;
}
