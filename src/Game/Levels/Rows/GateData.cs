using Velmoor.Game.Data;

namespace Velmoor.Game.Levels.Rows;

/// <summary>What it costs to open a gate of an area.</summary>
[Table("GateData")]
public sealed class GateData : IGameData
{
    public int ID { get; init; }
    public string Key { get; init; } = "";
    public string AreaKey { get; init; } = "";

    /// <summary>The gate's number within its area.</summary>
    public int GateID { get; init; }

    /// <summary>Gold.</summary>
    public int UnlockCost { get; init; }
}
