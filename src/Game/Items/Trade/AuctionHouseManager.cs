/*
 * Rolls each area's sale board from table rows, leaves request boards to RandomAuctionService, and
 * records finished trades. Fetching a board through GetOrCreateHouse or GetAuctionItems also
 * brings it up to date, so a mere look may write to the save. Init checks the stored boards once
 * saves are loaded, and RefreshAllHouses rolls boards when a day passes. Deal calls
 * MarkAuctionCompleted after paying, which raises a counter; later rolls read the counters through
 * HasReachedLimit to leave out offers that are used up.
 */
using Velmoor.Game.Clock;
using Velmoor.Game.Data;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Items.Trade.Records;
using Velmoor.Game.Items.Trade.Requests;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;

namespace Velmoor.Game.Items.Trade;

/// <summary>Keeps the trade boards of all areas fresh, and counts what was traded. All it knows is in the records.</summary>
public sealed class AuctionHouseManager : Component
{
    public const int ItemCountPerHouse = 4;
    public const int RequestTitleKeyMinInclusive = 1;
    /// <summary>
    /// Exclusive, so random title keys run from "1" to "24".
    /// </summary>
    public const int RequestTitleKeyMaxExclusive = 25;

    private const string EveryArea = "Common";

    /// <summary>
    /// The handler list exists once per thread: a subscriber hears only refreshes raised on the
    /// thread where it subscribed.
    /// </summary>
    [field: ThreadStatic]
    public static event Action? OnAuctionHouseRefreshed;

    private static IReadOnlyList<AuctionHouseData> Rows => GameDataManager.Instance.GetAllGameData<AuctionHouseData>() ?? [];
    private static IEnumerable<AuctionHouseData> OffersOnSale => Rows.Where(row => !row.IsRequest() && row.IsAvailableForRoll());

    protected override void OnActivated()
    {
        RoutineManager.OnDayPassed += RefreshAllHouses;
        GameManager.OnAllSaveLoadedCompleted += Init;
    }

    /// <summary>
    /// Static handlers on static events would go on running after deactivation, and a second
    /// activation would make them run twice.
    /// </summary>
    protected override void OnDeactivated()
    {
        RoutineManager.OnDayPassed -= RefreshAllHouses;
        GameManager.OnAllSaveLoadedCompleted -= Init;
    }

    public static string GetHouseKey(string areaKey, bool isRequest) => $"{areaKey}_{(isRequest ? "Request" : "Auction")}";

    /// <summary>
    /// The signature stands for what the offer says, so rows that say the same share one count,
    /// separately for each board.
    /// </summary>
    public static string GetCompletionKey(string houseKey, string offerSignature) => $"{houseKey}_{offerSignature}";

    public static string GetLegacyCompletionKey(string houseKey, int rowId) => $"{houseKey}_{rowId}";

    public static AuctionHouseSaveData GetOrCreateHouse(string areaKey, bool isRequest)
    {
        // Must precede the lookup, because this check can wipe boards and a house fetched earlier
        // would then be out of date.
        TradeSaveFormat.EnsureSaveVersion();
        var key = GetHouseKey(areaKey, isRequest);
        var house = SaveHandler.GetWithKey<AuctionHouseSaveData>(key) ?? new() { KEY = key, AreaKey = areaKey, IsRequest = isRequest };
        EnsureHouseIsUpToDate(house); // fills and stores a new one
        return house;
    }

    public static List<AuctionItemSaveData> GetHouseItems(string houseKey) =>
        [.. SaveHandler.GetAll<AuctionItemSaveData>().Where(item => item.HouseKey == houseKey).OrderBy(item => item.SlotIndex)];

    public static List<AuctionItemSaveData> GetAuctionItems(string areaKey, bool isRequest) =>
        GetHouseItems(GetOrCreateHouse(areaKey, isRequest).KEY);

    public static void RefreshAuctionHouse(string areaKey, bool isRequest)
    {
        RefreshHouse(GetOrCreateHouse(areaKey, isRequest));
        OnAuctionHouseRefreshed?.Invoke();
    }

    /// <summary>Comes after the price was paid.</summary>
    public static void MarkAuctionCompleted(AuctionItemSaveData offer, AuctionHouseData row)
    {
        // Makes a repeated call harmless: the second one finds the offer closed, counts nothing
        // and raises no event.
        if (!IsOpen(offer))
            return;

        if (offer.IsRandomAuction)
        {
            RandomAuctionService.Complete(offer);
        }
        else
        {
            // The bought item stays in its slot; IsOpen refuses it from now on.
            offer.Purchased = true;
            SaveHandler.Set(offer);
            var key = GetCompletionKey(offer.HouseKey, row.GetOfferSignatureKey());
            var counter = AuctionItemCompletionSaveData.FindOrNew(key, row.ID, offer.HouseKey);
            counter.FinishedCount++;
            SaveHandler.Set(counter);
        }

        OnAuctionHouseRefreshed?.Invoke();
    }

    /// <summary>Whether it can still be traded. One that a refresh has taken off its board cannot.</summary>
    public static bool IsOpen(AuctionItemSaveData offer) => offer.IsRandomAuction
        ? RandomAuctionService.CanPurchase(offer)
        : !offer.Purchased && SaveHandler.GetWithKey<AuctionItemSaveData>(offer.KEY) is { Purchased: false };

    /// <summary>
    /// A limit of 0 or less never runs out.
    /// </summary>
    public static bool HasReachedLimit(string houseKey, AuctionHouseData row) => row.Limited > 0 && GetFinishedCount(houseKey, row) >= row.Limited;

    /// <summary>Older saves counted by the number of the row.</summary>
    public static int GetFinishedCount(string houseKey, AuctionHouseData row)
    {
        var signature = row.GetOfferSignatureKey();
        // Adds the counts under the old key of each row with the same key and signature to the
        // count under the current key. If rows 7 and 9 match, with old counts of 2 and 1 and a
        // current count of 3, the result is 6.
        return Rows.Where(other => other.Key == row.Key && other.GetOfferSignatureKey() == signature)
            .Select(same => GetLegacyCompletionKey(houseKey, same.ID))
            .Append(GetCompletionKey(houseKey, signature))
            .Sum(key => AuctionItemCompletionSaveData.Find(key)?.FinishedCount ?? 0);
    }

    private static void Init()
    {
        TradeSaveFormat.EnsureSaveVersion();
        var houses = SaveHandler.GetAll<AuctionHouseSaveData>();
        // Without a stored house no item has a board to belong to, so leftovers are cleared.
        if (houses.Count == 0)
            SaveHandler.GetAll<AuctionItemSaveData>().ForEach(SaveHandler.Remove);
        houses.ForEach(EnsureHouseIsUpToDate);
    }

    private static void RefreshAllHouses()
    {
        if (!GameManager.HasCompletedSaveLoad) // a format marker that is merely not loaded yet would wipe all boards
            return;

        TradeSaveFormat.EnsureSaveVersion();
        // Request boards are renewed only where one is already stored, while the loop below also
        // creates sale boards for areas that have offers but no house yet.
        SaveHandler.GetAll<AuctionHouseSaveData>().FindAll(house => house.IsRequest).ForEach(RefreshHouse);
        foreach (var area in OffersOnSale.Select(row => row.GetAreaKey()).Distinct())
            RefreshHouse(GetOrCreateHouse(area, isRequest: false));
        OnAuctionHouseRefreshed?.Invoke();
    }

    private static void EnsureHouseIsUpToDate(AuctionHouseSaveData house)
    {
        if (house.IsRequest)
            RandomAuctionService.EnsureBoard(house);
        else if (IsStale(house))
            RefreshHouse(house);
    }

    /// <summary>
    /// Only looks and changes nothing. Bought items stay in the count, so a board with three
    /// candidate groups is full at three items, and a fourth group makes it stale. An offer
    /// withdrawn from sale, a must-show offer that is missing, or a new day also calls for a roll.
    /// </summary>
    private static bool IsStale(AuctionHouseSaveData house)
    {
        var (groups, items) = (GetCandidates(house), GetHouseItems(house.KEY));
        var shown = items.Select(item => item.GetOfferData()).OfType<AuctionHouseData>().ToList();

        // A board has room for only so many; asking for more would roll it anew at every look.
        var mustShow = groups.Select(group => group.Representative).Where(row => row.MustShow).Take(ItemCountPerHouse);
        return house.LastRefreshTime < 1
            || items.Count != Math.Min(ItemCountPerHouse, groups.Count)
            || shown.Exists(row => !row.IsAvailableForRoll())
            || mustShow.Select(row => row.GetOfferSignatureKey()).Except(shown.Select(row => row.GetOfferSignatureKey())).Any()
            || GameTimerManager.DayHasPassed(house.LastRefreshTime);
    }

    /// <summary>
    /// Takes the area's own rows and those meant for all areas. Limits count per board, so a common
    /// offer used up in one area can still appear in another.
    /// </summary>
    private static List<AuctionHouseOfferGroup> GetCandidates(AuctionHouseSaveData house) => OfferRoll.BuildOfferGroups(
        OffersOnSale.Where(row => (row.GetAreaKey() == house.AreaKey || row.GetAreaKey() == EveryArea) && !HasReachedLimit(house.KEY, row)));

    private static void RefreshHouse(AuctionHouseSaveData house)
    {
        if (house.IsRequest)
        {
            RandomAuctionService.Refresh(house);
            return;
        }

        // Titles are gathered before the old items are removed, keyed by signature, so that an
        // offer which must stay on show keeps its title through the roll. When two old items share
        // a signature, the first slot's title wins.
        var titles = new Dictionary<string, string>();
        foreach (var old in GetHouseItems(house.KEY))
        {
            if (old.TitleKey.Length > 0 && old.GetOfferData() is { } row)
                titles.TryAdd(row.GetOfferSignatureKey(), old.TitleKey);
            SaveHandler.Remove(old);
        }

        foreach (var (slot, row) in OfferRoll.RollHouseDataFromGroups(GetCandidates(house)).Index())
        {
            // The new KEY closes any old record that a caller still holds: IsOpen looks up the old
            // key and finds nothing stored.
            SaveHandler.Set(new AuctionItemSaveData
            {
                KEY = Guid.NewGuid().ToString(),
                HouseKey = house.KEY,
                AreaKey = house.AreaKey,
                SlotIndex = slot,
                ID = row.ID,
                TitleKey = GetTitleKey(row, titles),
            });
        }

        // Moves the time off 0, which IsStale reads as never filled, and stores a newly created
        // house for the first time.
        house.LastRefreshTime = GameTimerManager.LocalTimeTick;
        SaveHandler.Set(house);
    }

    /// <summary>
    /// The row's own title comes first, then the kept one for must-show offers, then a random
    /// number; other offers may change title at each roll.
    /// </summary>
    private static string GetTitleKey(AuctionHouseData row, Dictionary<string, string> previousTitlesBySignature) =>
        row.OverrideTitleKey.Length > 0 ? row.OverrideTitleKey
        : row.MustShow && previousTitlesBySignature.TryGetValue(row.GetOfferSignatureKey(), out var kept) ? kept
        : $"{Dice.Range(RequestTitleKeyMinInclusive, RequestTitleKeyMaxExclusive)}";
}
