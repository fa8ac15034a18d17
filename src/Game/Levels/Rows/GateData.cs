using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;

namespace Velmoor.Game.Levels.Rows;

/// <summary>What it costs to open a gate of an area.</summary>
[Table("GateData")]
public sealed class GateData : IGameData
{
    private const int UsualCost = 50;

    public int ID { get; init; }
    public string Key { get; init; } = "";

    [KeyOf(typeof(AreaData))]
    public string AreaKey { get; init; } = "";

    /// <summary>The gate's number within its area.</summary>
    public int GateID { get; init; }

    /// <summary>Gold.</summary>
    [Within(0)]
    public int UnlockCost { get; init; }

    /// <summary>The price of a gate, on the tier that is played unless another is asked for. One without a row costs 50.</summary>
    public static int GetUnlockCost(string areaKey, int gateID, int? tier = null)
    {
        // The last row of a gate counts, so that a later one can correct it.
        var gate = GameDataManager.Instance.GetAllGameData<GateData>()?.LastOrDefault(gate => gate.AreaKey == areaKey && gate.GateID == gateID);
        return DifficultySystem.ApplyGateGoldCost(gate?.UnlockCost ?? UsualCost, tier);
    }
}
