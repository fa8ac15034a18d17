using Velmoor.Game.Clock;
using Velmoor.Game.Data;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Items.Trade.Records;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Save;

namespace Velmoor.Game.Items.Trade.Requests;

/// <summary>How often a kind of request may come in a region, and on a day. Open requests count as well as those that were met.</summary>
public static class RequestLimits
{
    /// <returns>Empty for an area without a region.</returns>
    public static string GetAuctionRegionKey(string areaKey) => GameDataManager.Instance.GetGameDataWithKey<AreaData>(areaKey)?.RegionKey ?? "";

    public static string RegionCompletionKey(RandomAuctionData template, string regionKey) => $"RandomAuction_v3_Region_{template.ID}_{regionKey}";

    public static string DailyCompletionKey(RandomAuctionData template) => $"RandomAuction_v2_Daily_{template.ID}";

    public static RandomAuctionData? GetTemplate(AuctionItemSaveData request) =>
        GameDataManager.Instance.GetGameDataWithID<RandomAuctionData>(request.ID);

    public static bool IsCurrentDay(long time) => !GameTimerManager.DayHasPassed(time);

    /// <summary>An empty one, not stored, where there is none.</summary>
    public static AuctionItemCompletionSaveData GetRegionProgress(RandomAuctionData template, string areaKey, string houseKey = "") =>
        AuctionItemCompletionSaveData.FindOrNew(RegionCompletionKey(template, GetAuctionRegionKey(areaKey)), template.ID, houseKey);

    public static bool CanPickRequest(RandomAuctionData template, string areaKey) =>
        (template.LimitEachRegion < 1 || GetPendingRequests(template, GetAuctionRegionKey(areaKey)).Count < CountLeft(template, areaKey))
        && !IsDayTaken(template);

    /// <summary>Where more are open than the region has left, the oldest come first.</summary>
    public static bool Allows(RandomAuctionData template, AuctionItemSaveData request)
    {
        if (template.DailyOnceOnly && !OwnsDailyReservation(template, request))
            return false;
        if (template.LimitEachRegion < 1)
            return true;

        return GetPendingRequests(template, GetAuctionRegionKey(request.AreaKey))
            .Take(CountLeft(template, request.AreaKey))
            .Any(pending => pending.KEY == request.KEY);
    }

    public static List<AuctionItemSaveData> GetPendingRequests(RandomAuctionData template, string regionKey) =>
    [
        .. SaveHandler.GetAll<AuctionItemSaveData>()
            .Where(request => request is { IsRandomAuction: true, Purchased: false } && request.ID == template.ID)
            .Where(request => request.PickedAtTime <= 0 || IsCurrentDay(request.PickedAtTime))
            .Where(request => !template.DailyOnceOnly || OwnsDailyReservation(template, request))
            .Where(request => (request.RegionKey.Length > 0 ? request.RegionKey : GetAuctionRegionKey(request.AreaKey)) == regionKey)
            .OrderBy(request => request.PickedAtTime)
            .ThenBy(request => request.KEY, StringComparer.Ordinal),
    ];

    public static bool IsDayTaken(RandomAuctionData template) =>
        template.DailyOnceOnly && DayOf(template) is var day && (IsReservedToday(day) || IsCompletedToday(day));

    public static bool OwnsDailyReservation(RandomAuctionData template, AuctionItemSaveData request) =>
        DayOf(template) is var day && day.PickedRequestKey == request.KEY && IsReservedToday(day) && !IsCompletedToday(day);

    public static void ReserveDailyRequest(RandomAuctionData template, AuctionItemSaveData request)
    {
        if (!template.DailyOnceOnly)
            return;

        var day = DayOf(template);
        (day.PickedRequestKey, day.LastPickedTime) = (request.KEY, request.PickedAtTime);
        SaveHandler.Set(day);
    }

    public static void ReleaseDailyRequest(AuctionItemSaveData request)
    {
        if (request is not { IsRandomAuction: true, Purchased: false } || GetTemplate(request) is not { } template)
            return;

        var day = DayOf(template);
        if (day.PickedRequestKey != request.KEY)
            return;

        (day.PickedRequestKey, day.LastPickedTime) = ("", 0);
        SaveHandler.Set(day);
    }

    internal static void CountCompletion(RandomAuctionData template, AuctionItemSaveData request)
    {
        var progress = GetRegionProgress(template, request.AreaKey, request.HouseKey);
        progress.FinishedCount++;
        progress.LastCompletionTime = GameTimerManager.LocalTimeTick;
        SaveHandler.Set(progress);
        if (!template.DailyOnceOnly)
            return;

        var day = DayOf(template);
        (day.FinishedCount, day.LastCompletionTime) = (1, GameTimerManager.LocalTimeTick);
        SaveHandler.Set(day);
    }

    private static int CountLeft(RandomAuctionData template, string areaKey) =>
        GetAuctionRegionKey(areaKey).Length == 0 ? 0 : template.LimitEachRegion - GetRegionProgress(template, areaKey).FinishedCount;

    private static AuctionItemCompletionSaveData DayOf(RandomAuctionData template) =>
        AuctionItemCompletionSaveData.FindOrNew(DailyCompletionKey(template), template.ID);

    private static bool IsReservedToday(AuctionItemCompletionSaveData day) => day.PickedRequestKey.Length > 0 && IsCurrentDay(day.LastPickedTime);

    private static bool IsCompletedToday(AuctionItemCompletionSaveData day) => day.FinishedCount > 0 && IsCurrentDay(day.LastCompletionTime);
}
