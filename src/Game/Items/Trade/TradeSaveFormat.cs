using Velmoor.Game.Clock;
using Velmoor.Game.Data;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Items.Trade.Records;
using Velmoor.Game.Items.Trade.Requests;
using Velmoor.Game.Save;

namespace Velmoor.Game.Items.Trade;

/// <summary>Brings the trade records of older saves up to date. Only call it once the account is loaded.</summary>
public static class TradeSaveFormat
{
    public const int AuctionSaveVersion = 3;

    private const int CountedByAreaVersion = 2;
    private const string MarkerKey = "__AuctionSaveVersion";

    /// <returns>Whether anything changed.</returns>
    public static bool EnsureSaveVersion()
    {
        var version = AuctionItemCompletionSaveData.Find(MarkerKey)?.FinishedCount ?? 0;
        if (version >= AuctionSaveVersion)
            return false;

        if (version == CountedByAreaVersion)
        {
            MigrateRegionalProgress();
            StampOpenRequests();
        }
        else
        {
            SaveHandler.GetAll<AuctionItemSaveData>().ForEach(SaveHandler.Remove);
            SaveHandler.GetAll<AuctionHouseSaveData>().ForEach(SaveHandler.Remove);
            SaveHandler.GetAll<AuctionItemCompletionSaveData>().ForEach(SaveHandler.Remove);
        }

        SaveHandler.Set(new AuctionItemCompletionSaveData { KEY = MarkerKey, FinishedCount = AuctionSaveVersion });
        return true;
    }

    private static void MigrateRegionalProgress()
    {
        var regions =
            from old in SaveHandler.GetAll<AuctionItemCompletionSaveData>()
            let prefix = $"RandomAuction_v2_{old.AuctionHouseDataID}_"
            where old.KEY.StartsWith(prefix, StringComparison.Ordinal)
            let region = RequestLimits.GetAuctionRegionKey(old.KEY[prefix.Length..])
            let template = GameDataManager.Instance.GetGameDataWithID<RandomAuctionData>(old.AuctionHouseDataID)
            where template is not null && region.Length > 0
            group old by RequestLimits.RegionCompletionKey(template, region);
        foreach (var areas in regions)
        {
            var present = AuctionItemCompletionSaveData.Find(areas.Key) ?? new();
            SaveHandler.Set(new AuctionItemCompletionSaveData
            {
                KEY = areas.Key,
                AuctionHouseDataID = areas.First().AuctionHouseDataID,
                FinishedCount = Math.Max(present.FinishedCount, (int)Math.Min(int.MaxValue, areas.Sum(old => (long)old.FinishedCount))),
                LastCompletionTime = areas.Append(present).Max(counter => counter.LastCompletionTime),
                RequestedRawItemKeys = [.. areas.Append(present).SelectMany(counter => counter.RequestedRawItemKeys).Distinct()],
            });
        }
    }

    private static void StampOpenRequests()
    {
        var requests = SaveHandler.GetAll<AuctionItemSaveData>().Where(item => item.IsRandomAuction);
        foreach (var request in requests.OrderBy(item => item.KEY, StringComparer.Ordinal))
        {
            request.RegionKey = RequestLimits.GetAuctionRegionKey(request.AreaKey);
            if (request.PickedAtTime < 1)
            {
                var filledAt = SaveHandler.GetWithKey<AuctionHouseSaveData>(request.HouseKey)?.LastRefreshTime ?? 0;
                request.PickedAtTime = filledAt > 0 ? filledAt : GameTimerManager.LocalTimeTick;
            }

            SaveHandler.Set(request);
            var isOpenToday = !request.Purchased && RequestLimits.IsCurrentDay(request.PickedAtTime);
            if (isOpenToday && RequestLimits.GetTemplate(request) is { } template && !RequestLimits.IsDayTaken(template))
                RequestLimits.ReserveDailyRequest(template, request);
        }
    }
}
