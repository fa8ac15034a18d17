using Velmoor.Game.EndlessDungeon.Leaderboards;
using Velmoor.Game.EndlessDungeon.Rows;
using Velmoor.Game.Save;

namespace Velmoor.Game.EndlessDungeon.Records;

/// <summary>
/// How deep the player has come in this season, and which first-clear chests are open. A new season starts it afresh. Each season
/// that was played is kept under a key of its own: its prize may still be due, and a clock that was wrong brings it back.
/// </summary>
[SavedIn("EndlessDungeonProgress")]
public sealed class EndlessDungeonProgressSaveData : ISaveDataInstance
{
    public const string SaveKey = "EndlessDungeon";
    public const int LevelsPerCheckpoint = 10;

    public string SeasonId = "";

    /// <summary>Where the next run starts: 1, 11, 21 and so on.</summary>
    public int CheckpointRunLevel = 1;

    public int HighestClearedRunLevel;

    /// <summary>Ascending.</summary>
    public List<int> ClaimedFirstClearRewardLevels = [];

    /// <summary>
    /// Its prizes are paid. Older saves have "IsSettled" instead, which was set too early now and then: their seasons are looked
    /// at once more, and who has the mail gets no second.
    /// </summary>
    public bool IsPaid;

    /// <summary>So many foes have paid on the floor where the next run starts, or goes on, and it was not cleared.</summary>
    public int PaidOnStart;

    public string KEY { get; set; } = SaveKey;

    public static EndlessDungeonProgressSaveData GetCurrentSeasonSave()
    {
        var season = LeaderboardConstants.GetCurrentSeasonId();
        var save = SaveHandler.GetWithKey<EndlessDungeonProgressSaveData>(SaveKey) ?? new();
        if (save.SeasonId != season)
            save.ChangeSeason(season);

        save.SetCheckpointRunLevel(save.CheckpointRunLevel);
        save.HighestClearedRunLevel = Math.Max(save.HighestClearedRunLevel, LeaderboardRankingUtility.GetClearedRunLevel(save.CheckpointRunLevel));
        return save;
    }

    public static EndlessDungeonProgressSaveData GetSeasonSave(string season)
    {
        var running = GetCurrentSeasonSave();
        return running.SeasonId == season ? running
            : SaveHandler.GetWithKey<EndlessDungeonProgressSaveData>(KeyOf(season)) ?? new() { KEY = KeyOf(season), SeasonId = season };
    }

    public static List<string> GetPlayedSeasons() =>
        [.. SaveHandler.GetAll<EndlessDungeonProgressSaveData>().Where(save => save.HighestClearedRunLevel > 0).Select(save => save.SeasonId).Distinct()];

    /// <summary>The player's seasons before the running one whose prizes may still be due.</summary>
    public static List<string> GetUnpaidSeasons()
    {
        var running = LeaderboardConstants.GetCurrentSeasonId();
        return GetPlayedSeasons().FindAll(season => string.CompareOrdinal(season, running) < 0 && !IsPaidSeason(season));
    }

    /// <summary>Whether this season has brought a first-clear chest that is still closed. It ends with the season.</summary>
    public static bool HasChestToClaim() =>
        SaveHandler.GetWithKey<EndlessDungeonProgressSaveData>(SaveKey) is { } save && save.SeasonId == LeaderboardConstants.GetCurrentSeasonId()
        && EndlessDungeonFirstClearRewardSheetData.GetRewards(LeaderboardConstants.GetCurrentEndlessDungeonBoardId())
            .Exists(row => save.CanClaimFirstClearReward(row.ClearStageLevel));

    public static bool IsPaidSeason(string season) =>
        SaveHandler.GetAll<EndlessDungeonProgressSaveData>().Exists(save => save.IsPaid && save.SeasonId == season);

    /// <summary>By the season's id: the record that held it may have gone on to the next one while the prizes were paid.</summary>
    /// <returns>Whether that is news.</returns>
    public static bool SetPaid(string season, bool isPaid)
    {
        var changed = SaveHandler.GetAll<EndlessDungeonProgressSaveData>().Where(save => save.SeasonId == season && save.IsPaid != isPaid).ToList();
        foreach (var save in changed)
        {
            save.IsPaid = isPaid;
            SaveHandler.Set(save);
        }

        return changed.Count > 0;
    }

    /// <summary>Also turns a cleared level into the checkpoint that it earns: 9 gives 1, and 10 gives 11.</summary>
    public static int NormalizeCheckpointRunLevel(int level) => Math.Max(0, level) / LevelsPerCheckpoint * LevelsPerCheckpoint + 1;

    public void SetCheckpointRunLevel(int level)
    {
        var checkpoint = NormalizeCheckpointRunLevel(level);
        if (checkpoint == CheckpointRunLevel)
            return;

        CheckpointRunLevel = checkpoint;
        SaveHandler.Set(this);
    }

    /// <returns>False for a level that is no higher; it changes nothing.</returns>
    public bool SetHighestClearedRunLevel(int level)
    {
        if (level <= HighestClearedRunLevel)
            return false;

        HighestClearedRunLevel = level;
        SaveHandler.Set(this);
        return true;
    }

    public void SetPaidOnStart(int foes)
    {
        if (foes == PaidOnStart)
            return;

        PaidOnStart = foes;
        SaveHandler.Set(this);
    }

    public bool IsFirstClearRewardClaimed(int level) => ClaimedFirstClearRewardLevels.Contains(Math.Max(1, level));

    public bool CanClaimFirstClearReward(int level) => HighestClearedRunLevel >= Math.Max(1, level) && !IsFirstClearRewardClaimed(level);

    /// <returns>False when it was claimed before.</returns>
    public bool MarkFirstClearRewardClaimed(int level)
    {
        if (IsFirstClearRewardClaimed(level))
            return false;

        ClaimedFirstClearRewardLevels.Add(Math.Max(1, level));
        ClaimedFirstClearRewardLevels.Sort();
        SaveHandler.Set(this);
        return true;
    }

    private void ChangeSeason(string season)
    {
        if (HighestClearedRunLevel > 0)
        {
            var kept = new EndlessDungeonProgressSaveData { KEY = KeyOf(SeasonId) };
            kept.TakeOver(this);
            SaveHandler.Set(kept);
        }

        TakeOver(SaveHandler.GetWithKey<EndlessDungeonProgressSaveData>(KeyOf(season)) ?? new() { SeasonId = season });
        SaveHandler.Set(this);
    }

    private void TakeOver(EndlessDungeonProgressSaveData other)
    {
        (SeasonId, IsPaid) = (other.SeasonId, other.IsPaid);
        (CheckpointRunLevel, HighestClearedRunLevel) = (other.CheckpointRunLevel, other.HighestClearedRunLevel);
        PaidOnStart = other.PaidOnStart;
        ClaimedFirstClearRewardLevels = [.. other.ClaimedFirstClearRewardLevels];
    }

    private static string KeyOf(string season) => $"{SaveKey}_{season}";
}
