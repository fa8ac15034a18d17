using Velmoor.Game.Clock;
using Velmoor.Game.EndlessDungeon.Leaderboards;

namespace Velmoor.Game.EndlessDungeon.Runs;

/// <summary>The run that is being played, or the last one. <see cref="Records.OpenRunSaveData"/> keeps what is needed to go on with it.</summary>
public sealed class EndlessDungeonRunState
{
    public string AreaKey { get; init; } = "";
    public string EnemySourceAreaKey { get; init; } = "";
    public long StartedAtUnix { get; init; }
    public string SeasonId { get; init; } = "";

    /// <summary>0 while the hero still fights.</summary>
    public long EndedAtUnix { get; internal set; }

    /// <summary>Until then the run has cost nothing.</summary>
    public bool HasClearedFloor { get; internal set; }

    /// <summary>The level that is being fought.</summary>
    public int CurrentRunLevel { get; internal set; } = 1;

    /// <summary>Stays true after the end, until the board has the run or the player has left.</summary>
    public bool IsRunActive { get; internal set; }

    /// <summary>Its season has ended. What is cleared now counts for none: the depth was fought for in the old one.</summary>
    public bool HasOutlastedSeason => StartedAtUnix < GameTimeUtlity.ToUnixSeconds(LeaderboardConstants.GetCurrentSeasonStartDateUtc());

    /// <summary>The last cleared level of the dungeon.</summary>
    public int HighestDefeatedEnemyLevel => LeaderboardRankingUtility.GetClearedRunLevel(CurrentRunLevel);

    public int GetRunDurationSeconds(long completedAtUnix) =>
        StartedAtUnix > 0 ? (int)Math.Clamp(completedAtUnix - StartedAtUnix, 0, int.MaxValue) : 0;
}
