/*
 * Decides when a board of requests is rewritten and whether a single request may still be traded.
 * RequestWriter fills or repairs the board, and RequestLimits supplies days, regions, templates
 * and counts. CanPurchase tests a request against the current tables at each call, so one that was
 * valid when written can close later.
 */
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Items.Trade.Records;
using Velmoor.Game.Levels;
using Velmoor.Game.Save;

namespace Velmoor.Game.Items.Trade.Requests;

/// <summary>The boards of requests: made up anew each day, and good for that day only.</summary>
public static class RandomAuctionService
{
    public const int BoardVersion = 2;
    public const int SlotCount = 4;
    public const int MaterialPolicyVersion = 1;

    public static void EnsureBoard(AuctionHouseSaveData house)
    {
        // Any other board version, even a higher one, rewrites the whole board. An older material
        // policy on a board of today only has its costs repaired.
        if (house.RandomAuctionVersion != BoardVersion || house.LastRefreshTime < 1 || !RequestLimits.IsCurrentDay(house.LastRefreshTime))
            Refresh(house);
        else if (house.MaterialPolicyVersion < MaterialPolicyVersion)
            new RequestWriter(house, RollIndex).RepairMaterialCosts();
    }

    public static void Refresh(AuctionHouseSaveData house) => Refresh(house, static () => Dice.Value, RollIndex);

    /// <param name="unitRoll">From 0 to 1.</param>
    /// <param name="indexRoll">From 0 to below its argument.</param>
    public static void Refresh(AuctionHouseSaveData house, Func<float> unitRoll, Func<int, int> indexRoll) =>
        new RequestWriter(house, indexRoll).FillBoard(unitRoll);

    /// <summary>
    /// Checks both the record passed in and the one stored under its key, so a stale copy of a
    /// traded request is refused. A missing pick time or region key skips only its own check.
    /// </summary>
    public static bool CanPurchase(AuctionItemSaveData request) =>
        request is { Purchased: false, IsRandomAuction: true, CostAmount: > 0, RewardAmount: > 0 }
        && SaveHandler.GetWithKey<AuctionItemSaveData>(request.KEY) is { Purchased: false, IsRandomAuction: true }
        && RequestLimits.GetTemplate(request) is { } template
        && (request.PickedAtTime <= 0 || RequestLimits.IsCurrentDay(request.PickedAtTime))
        && (request.RegionKey.Length == 0 || request.RegionKey == RequestLimits.GetAuctionRegionKey(request.AreaKey))
        && RequestLimits.Allows(template, request)
        && IsCostAllowed(template, request)
        && IsRewardAllowed(request);

    public static void Complete(AuctionItemSaveData request)
    {
        // Has to run before Purchased is set, since CanPurchase refuses bought requests. It also
        // proves that the template used below exists.
        if (!CanPurchase(request))
            return;

        request.Purchased = true;
        SaveHandler.Set(request);
        RequestLimits.CountCompletion(RequestLimits.GetTemplate(request)!, request);
    }

    public static RequestBoardMaterialPolicy CreateMaterialPolicy() =>
        new(GameDataManager.Instance.GetAllGameData<CharacterData>() ?? [], EnemyRewardBalanceSettings.Instance);

    private static int RollIndex(int count) => Dice.Range(0, count);

    /// <summary>
    /// A template without an item cost accepts gold only. Elite materials are capped at the
    /// policy's present amount: a stored cost of 10 is refused once the policy gives 6.
    /// </summary>
    private static bool IsCostAllowed(RandomAuctionData template, AuctionItemSaveData request)
    {
        if (!template.HasItemCost)
            return template.HasGoldCost && request.CostItemType == nameof(ItemType.Gold);

        var policy = CreateMaterialPolicy();
        return request.CostItemType == nameof(ItemType.RawItem)
            && RawItemData.Find(request.CostRawItemKey) is { Rarity: >= 0 } material
            && material.IsAuctionCostAvailable(RequestLimits.GetAuctionRegionKey(request.AreaKey))
            && policy.IsAllowed(material.Key)
            && (!policy.IsEliteMaterial(material.Key) || request.CostAmount <= policy.GetCostAmount(template, material));
    }

    /// <summary>
    /// A material given as reward needs only AuctionEnabled; its region list applies to costs.
    /// </summary>
    private static bool IsRewardAllowed(AuctionItemSaveData request) => request.RewardItemType switch
    {
        nameof(ItemType.Gold) or nameof(ItemType.Gems) => true,
        nameof(ItemType.RawItem) => RawItemData.Find(request.RewardRawItemKey) is { AuctionEnabled: true },
        _ => false,
    };
}
