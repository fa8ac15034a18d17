using Velmoor.Game.Clock;
using Velmoor.Game.Save;

namespace Velmoor.Game.Items.Trade.Records;

/// <summary>The board of offers, or of requests, of one area.</summary>
[SavedIn("AuctionHouses")]
public sealed class AuctionHouseSaveData : ISaveDataInstance
{
    public string AreaKey = "";
    public bool IsRequest;

    /// <summary>By the game's clock; 0 is never.</summary>
    [Moment] public long LastRefreshTime;

    public int RandomAuctionVersion;
    public int MaterialPolicyVersion;

    public string KEY { get; set; } = "";
}
