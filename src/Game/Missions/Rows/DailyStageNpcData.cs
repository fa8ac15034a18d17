using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Levels.Rows;

namespace Velmoor.Game.Missions.Rows;

/// <summary>A visitor who may stand at a place today. Of all rows that share a slot, one is drawn each day.</summary>
[Table("DailyStageNpcAssignmentSaveData")]
public sealed class DailyStageNpcData : IGameData
{
    public int ID { get; init; }
    public string Key { get; init; } = "";

    [KeyOf(typeof(AreaData))]
    public string AreaKey { get; init; } = "";

    public string LocationKey { get; init; } = "";

    /// <summary>Its length decides how often the draw changes: 20 or 24 letters suit, while 22 keep a visitor for a month.</summary>
    public string SlotID { get; init; } = "";

    [MadeFrom]
    public string PrefabKey { get; init; } = "";

    public string Remark { get; init; } = "";
}
