using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Rows;

namespace Velmoor.Game.Levels.Rows;

/// <summary>A place that is closed until the story has come to it.</summary>
[Table("ClosedPlaceData", Kind = TableKind.Local)]
public sealed class ClosedPlaceData : IGameData, ICheckedRow
{
    public int ID { get; init; }
    public string Key { get; init; } = "";

    /// <summary>An area; for the ring of a boss, the pack that it calls.</summary>
    public string Place { get; init; } = "";

    /// <summary>The one difficulty in which it is closed; none for all of them.</summary>
    [OneOf(typeof(ChapterDifficulty))]
    public string Difficulty { get; init; } = "";

    /// <summary>The ID of the main mission that opens it by being done.</summary>
    public int UntilMission { get; init; }

    public bool CountsIn(int tier) => Difficulty.Length == 0 || (int)Names.Parse<ChapterDifficulty>(Difficulty) == tier;

    public string? FindMistake()
    {
        var tables = GameDataManager.Instance;
        if (tables.GetGameDataWithKey<AreaData>(Place) is null && tables.GetGameDataWithKey<EnemyGroupData>(Place) is null)
            return $"Place: found \"{Place}\", expected a key of AreaData or EnemyGroupData";
        return MainMissionSequence.IsMainMission(tables.GetGameDataWithID<MissionData>(UntilMission))
            ? null
            : $"UntilMission: found {UntilMission}, expected the ID of a main mission";
    }
}
