using Velmoor.Game.Data;

namespace Velmoor.Game.Items.Rows;

/// <summary>A kind of request that trade boards make up: materials or gold for a reward.</summary>
[Table("RandomAuctionData", Kind = TableKind.Optional)]
public sealed class RandomAuctionData : IGameData
{
    public int ID { get; init; }
    public string Key { get; init; } = "";
    public string DisplayRank { get; init; } = "";
    public string OverrideTitleKey { get; init; } = "";
    public float Weight { get; init; }

    /// <summary>How much rarity the asked materials sum up to. Without it the request asks for gold.</summary>
    public double? CostTotalRarity { get; init; }

    public int Gold { get; init; }

    /// <summary>"Gold", "Gems", or "Rarity" and the rarity of the material that is given.</summary>
    public string Reward { get; init; } = "";

    public int RewardAmount { get; init; }

    /// <summary>0 is without end.</summary>
    public int LimitEachRegion { get; init; }

    public bool DailyOnceOnly { get; init; }

    public bool HasItemCost => CostTotalRarity is not null;
    public bool HasGoldCost => CostTotalRarity is null && Gold > 0;
}
