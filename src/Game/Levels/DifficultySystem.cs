using Velmoor.Game.Data;
using Velmoor.Game.Levels.Rows;

namespace Velmoor.Game.Levels;

/// <summary>What the tier that is played changes.</summary>
public static class DifficultySystem
{
    /// <summary>The row of the tier; null when there is none, and then nothing changes.</summary>
    public static DifficultyData? Current => GetDefinition(0);

    public static DifficultyData? GetDefinition(int tier) =>
        GameDataManager.IsInitialized ? GameDataManager.Instance.GetGameDataWithID<DifficultyData>(tier) : null;

    public static int ApplyGateGoldCost(int baseCost) =>
        (int)Math.Min(int.MaxValue, (long)Math.Max(0, baseCost) + Math.Max(0, Current?.GateGoldCostBonus ?? 0));
}
