using Velmoor.Game.Data;

namespace Velmoor.Game.Missions.Rows;

/// <summary>Daily missions have moved into the table of all missions.</summary>
[Table("DailyMissionData", Kind = TableKind.Retired)]
public sealed class DailyMissionData : MissionData;
