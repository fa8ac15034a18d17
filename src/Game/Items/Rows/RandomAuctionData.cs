using Velmoor.Game.Data;

namespace Velmoor.Game.Items.Rows;

/// <summary>A kind of request that trade boards make up: materials or gold for a reward.</summary>
[Table("RandomAuctionData", Kind = TableKind.Optional)]
public sealed class RandomAuctionData : IGameData, ICheckedRow
{
    private const string RarityPrefix = "Rarity";

    public int ID { get; init; }
    public string Key { get; init; } = "";
    public string DisplayRank { get; init; } = "";
    public string OverrideTitleKey { get; init; } = "";
    public float Weight { get; init; }

    /// <summary>How much rarity the asked materials sum up to. Without it the request asks for gold.</summary>
    public double? CostTotalRarity { get; init; }

    /// <summary>Minutes of play where <see cref="InMinutes"/> says so.</summary>
    public int Gold { get; init; }

    public bool InMinutes { get; init; }

    /// <summary>"Gold", "Gems", or "Rarity" and the rarity of the material that is given.</summary>
    public string Reward { get; init; } = "";

    public int RewardAmount { get; init; }

    /// <summary>0 is without end.</summary>
    public int LimitEachRegion { get; init; }

    public bool DailyOnceOnly { get; init; }

    public bool HasItemCost => CostTotalRarity is not null;
    public bool HasGoldCost => CostTotalRarity is null && Gold > 0;
    public int GoldCost => InMinutes ? MinuteOfPlay.Gold(Gold) : Gold;

    /// <param name="rarity">That of the material, when one is given.</param>
    public bool TryGetReward(out ItemType type, out int rarity)
    {
        rarity = 0;
        type = Reward switch
        {
            _ when RewardAmount < 1 => ItemType.None,
            "Gold" => ItemType.Gold,
            "Gems" => ItemType.Gems,
            _ when Reward.StartsWith(RarityPrefix, StringComparison.Ordinal)
                && int.TryParse(Reward.AsSpan(RarityPrefix.Length), out rarity) && rarity > 0 => ItemType.RawItem,
            _ => ItemType.None,
        };
        return type != ItemType.None;
    }

    /// <summary>How many of a material the request asks for; 0 when it can't ask for it.</summary>
    public int GetCostAmount(RawItemData item)
    {
        var amount = item.Rarity < 0 ? 0d : (CostTotalRarity ?? 0d) / (item.Rarity + 1d);
        return amount is >= 1d and <= int.MaxValue ? (int)amount : 0;
    }

    public List<RawItemData> GetCostCandidates(IEnumerable<RawItemData> items, string regionKey) =>
        [.. items.Where(item => item.IsAuctionCostAvailable(regionKey) && GetCostAmount(item) > 0)];

    public List<RawItemData> GetRewardCandidates(IEnumerable<RawItemData> items) =>
        TryGetReward(out var type, out var rarity) && type == ItemType.RawItem
            ? [.. items.Where(item => item.AuctionEnabled && item.Rarity == rarity)]
            : [];

    /// <param name="unitRoll">From 0 to 1.</param>
    public static RandomAuctionData? SelectWeighted(IEnumerable<RandomAuctionData> candidates, float unitRoll)
    {
        var weighted = candidates.Where(candidate => candidate.Weight > 0f && float.IsFinite(candidate.Weight)).ToList();
        var roll = Math.Clamp(unitRoll, 0f, 1f) * weighted.Sum(candidate => (double)candidate.Weight);
        return weighted.Find(candidate => (roll -= candidate.Weight) < 0d) ?? weighted.LastOrDefault();
    }

    public string? FindMistake() =>
        TryGetReward(out _, out _) ? null : $"Reward: found \"{Reward}\", expected some Gold, some Gems, or materials such as Rarity2";
}
