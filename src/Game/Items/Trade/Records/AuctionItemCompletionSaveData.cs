using Velmoor.Game.Clock;
using Velmoor.Game.Save;

namespace Velmoor.Game.Items.Trade.Records;

/// <summary>How often a trade was made: on one board, in one region or on one day, as its key tells. It outlives the boards.</summary>
[SavedIn("AuctionItemCompletions")]
public sealed class AuctionItemCompletionSaveData : ISaveDataInstance
{
    public string HouseKey = "";
    public int AuctionHouseDataID;
    public int FinishedCount;
    [Moment] public long LastCompletionTime;

    /// <summary>The request that holds the day, for a kind that comes once a day.</summary>
    public string PickedRequestKey = "";

    [Moment] public long LastPickedTime;

    /// <summary>The materials that a region has asked for in this round.</summary>
    public string[] RequestedRawItemKeys = [];

    public string KEY { get; set; } = "";

    public static AuctionItemCompletionSaveData? Find(string key) => SaveHandler.GetWithKey<AuctionItemCompletionSaveData>(key);

    /// <summary>A new one is not stored yet.</summary>
    public static AuctionItemCompletionSaveData FindOrNew(string key, int rowID, string houseKey = "") =>
        Find(key) ?? new() { KEY = key, AuctionHouseDataID = rowID, HouseKey = houseKey };
}
