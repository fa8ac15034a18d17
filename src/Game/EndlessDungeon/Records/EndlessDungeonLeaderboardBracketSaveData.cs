/*
 * Decides on which board the player competes this season. GetCurrentSeasonSave loads or creates
 * the single record, raises its lifetime best from the progress record, and picks a new board only
 * when the season has changed or the stored board is unknown. The best must be raised before that
 * choice, which depends on it. Within a season a better result therefore raises the best but
 * leaves the board alone.
 */
using Velmoor.Game.Clock;
using Velmoor.Game.EndlessDungeon.Leaderboards;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Startup.Records;

namespace Velmoor.Game.EndlessDungeon.Records;

/// <summary>The deepest level that the player has ever cleared, and the board that it earns for this season.</summary>
[SavedIn("LeaderboardBracket")]
public sealed class EndlessDungeonLeaderboardBracketSaveData : ISaveDataInstance
{
    public const string SaveKey = "EndlessDungeonLeaderboardBracket";

    private const int RookieMaxBestLevel = 20;
    private const int AdventurerMaxBestLevel = 60;
    private const int VeteranMaxBestLevel = 120;
    private const int WeekSeconds = 604_800;

    public string SeasonId = "";
    public string BoardId = "";
    public string PreviousSeasonBoardId = "";
    [Moment(MomentUnit.Seconds)] public long FirstSeenAtUnix;
    public int LifetimeBestDefeatedEnemyLevel;

    public string KEY { get; set; } = SaveKey;

    /// <summary>The best as of the last submission, so without the run that is being played.</summary>
    public static int GetStoredBestLevel() => Math.Max(0, Find()?.LifetimeBestDefeatedEnemyLevel ?? 0);

    /// <summary>Brings the record into this season, and its best up to the progress record's.</summary>
    public static EndlessDungeonLeaderboardBracketSaveData GetCurrentSeasonSave()
    {
        var save = Find() ?? new();
        var progress = SaveHandler.GetWithKey<EndlessDungeonProgressSaveData>(EndlessDungeonProgressSaveData.SaveKey); // of whatever season
        if (save.FirstSeenAtUnix <= 0)
            save.FirstSeenAtUnix = GuessFirstSeen(progress);
        // A checkpoint is the level after the last one cleared, so checkpoint 21 counts as 20
        // cleared.
        if (progress is not null)
            save.RegisterHistoricalBest(Math.Max(progress.HighestClearedRunLevel, progress.CheckpointRunLevel - 1));

        var season = LeaderboardConstants.GetCurrentSeasonId();
        var isBoardKnown = LeaderboardConstants.IsKnownEndlessDungeonBoardId(save.BoardId);
        if (save.SeasonId == season && isBoardKnown)
            return save;

        // An unknown board id is not carried over, so the last known one goes on limiting the
        // step.
        if (isBoardKnown)
            save.PreviousSeasonBoardId = save.BoardId;
        (save.SeasonId, save.BoardId) = (season, ResolveBoardIdForSeason(save.LifetimeBestDefeatedEnemyLevel, save.PreviousSeasonBoardId));
        SaveHandler.Set(save);
        return save;
    }

    /// <summary>The bracket that a best level earns, but never more than one step from the last.</summary>
    public static string ResolveBoardIdForSeason(int lifetimeBest, string previousBoardId)
    {
        // The limits are inclusive: 20 still gives 0 and 21 gives 1, 120 gives 2 and 121 gives 3.
        var target = lifetimeBest switch { <= RookieMaxBestLevel => 0, <= AdventurerMaxBestLevel => 1, <= VeteranMaxBestLevel => 2, _ => 3 };
        var previous = LeaderboardConstants.GetEndlessDungeonBoardIndex(previousBoardId);
        // With a best of 130 the target is 3, but after board 0 the clamp allows only 1; with a
        // best of 10 after board 3 it gives 2. A negative index means no previous board, and the
        // target counts as it is.
        return LeaderboardConstants.GetEndlessDungeonBoardIdByIndex(previous < 0 ? target : Math.Clamp(target, previous - 1, previous + 1));
    }

    /// <summary>
    /// Never lowers the best, and saves only when it rises, so calling it again with the same level
    /// writes nothing.
    /// </summary>
    public void RegisterHistoricalBest(int clearedRunLevel)
    {
        if (clearedRunLevel <= LifetimeBestDefeatedEnemyLevel)
            return;

        LifetimeBestDefeatedEnemyLevel = clearedRunLevel;
        SaveHandler.Set(this);
    }

    private static EndlessDungeonLeaderboardBracketSaveData? Find() => SaveHandler.GetWithKey<EndlessDungeonLeaderboardBracketSaveData>(SaveKey);

    private static long GuessFirstSeen(EndlessDungeonProgressSaveData? progress)
    {
        var now = LeaderboardConstants.GetCurrentUnixTimeSeconds();
        // LastOnline is divided by 1000 to get seconds, and capped at now so that the guess never
        // lies in the future.
        if (PlayerSaveData.GetPlayerSaveData() is { LastOnline: > 0 } player)
            return Math.Min(now, player.LastOnline / 1000);

        // Without that time, a party above level 10 or a checkpoint beyond the first counts as a
        // week old. A missing record compares as false, so a fresh account gets the present
        // moment.
        return PartySaveData.GetExistingPartySaveData()?.currentLevel > 10 || progress?.CheckpointRunLevel > 1 ? now - WeekSeconds : now;
    }
}
