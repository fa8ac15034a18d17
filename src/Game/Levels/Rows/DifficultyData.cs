using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;

namespace Velmoor.Game.Levels.Rows;

/// <summary>One of the tiers in which the whole world can be played. Its ID is the tier's number.</summary>
[Table("DifficultyData", Kind = TableKind.Optional)]
public sealed class DifficultyData : IGameData
{
    public int ID { get; init; }
    public string Key { get; init; } = "";
    public int EnemyLevelBonus { get; init; }
    public int GateGoldCostBonus { get; init; }
    public float ItemDropRateBonusPercent { get; init; }

    /// <summary>This area's waystone, reached one tier below, opens the tier.</summary>
    [KeyOf(typeof(AreaData))]
    public string UnlockWaystoneAreaKey { get; init; } = "";

    // Percent
    public float CoreEmbryoEnemyChance { get; init; }
    public float CoreEmbryoEliteChance { get; init; }
    public float CoreEmbryoBossChance { get; init; }

    /// <summary>From 0 to 1. The first tier has no embryos, whatever its chances say.</summary>
    public float GetCoreEmbryoDropProbability(bool isBoss, bool isElite)
    {
        if (ID is not (1 or 2))
            return 0f;
        var percent = isBoss ? CoreEmbryoBossChance : isElite ? CoreEmbryoEliteChance : CoreEmbryoEnemyChance;
        return Math.Clamp(percent / 100f, 0f, 1f);
    }
}
