/*
 * Declares a row of the optional RegionData table, to which AreaData.RegionKey refers by key.
 */
using Velmoor.Game.Data;

namespace Velmoor.Game.Levels.Rows;

/// <summary>A land of the world.</summary>
[Table("RegionData", Kind = TableKind.Optional)]
public sealed class RegionData : IGameData
{
    public int ID { get; init; }
    public string Key { get; init; } = "";
    public string IconPath { get; init; } = "";
}
