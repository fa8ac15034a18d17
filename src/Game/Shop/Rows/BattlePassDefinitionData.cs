using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Items.Rows;

namespace Velmoor.Game.Shop.Rows;

/// <summary>A battle pass: how long it is and from when it runs.</summary>
[Table("BattlePassDefinitionData")]
public sealed class BattlePassDefinitionData : IGameData
{
    private const int UsualCount = 50;

    public int ID { get; init; }
    public string Key { get; init; } = "";
    public string DisplayName { get; init; } = "";
    public int TierCount { get; init; }
    public int ExperiencePerTier { get; init; }

    [KeyOf(typeof(RawItemData))]
    public string FeaturedRawItemKey { get; init; } = "";

    // Without a year or a month it has always been running
    public int StartYear { get; init; }
    public int StartMonth { get; init; }

    public bool IsAvailable { get; init; }

    public int GetTierCount() => TierCount < 1 ? UsualCount : TierCount;
    public int GetExperiencePerTier() => ExperiencePerTier < 1 ? UsualCount : ExperiencePerTier;

    public bool IsActiveAt(DateTime utcDate)
    {
        if (!IsAvailable)
            return false;
        return StartYear <= 0 || StartMonth is < 1 or > 12 || (utcDate.Year, utcDate.Month).CompareTo((StartYear, StartMonth)) >= 0;
    }
}
