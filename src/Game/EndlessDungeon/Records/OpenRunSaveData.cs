using Velmoor.Game.Clock;
using Velmoor.Game.EndlessDungeon.Leaderboards;
using Velmoor.Game.Save;

namespace Velmoor.Game.EndlessDungeon.Records;

/// <summary>
/// The run that is being played, from its first cleared floor on. If the game ends in its middle, the hero may go on from the
/// beginning of his floor: once a day, and on the same day.
/// </summary>
[SavedIn("EndlessDungeonRun")]
public sealed class OpenRunSaveData : ISaveDataInstance
{
    private const string SaveKey = "OpenRun";

    /// <summary>The floor that is being fought; 0 while no run is open.</summary>
    public int RunLevel;

    [Moment(MomentUnit.Seconds)] public long StartedAtUnix;
    [Moment] public long FloorBegunAt;

    /// <summary>When a run was last taken up again.</summary>
    [Moment] public long TakenUpAt;

    public string KEY { get; set; } = SaveKey;

    /// <summary>The run that was cut off, if the hero may go on with it. To be asked only while no other is played.</summary>
    public static OpenRunSaveData? FindCutOff() =>
        SaveHandler.GetWithKey<OpenRunSaveData>(SaveKey) is { RunLevel: > 0 } open
        && !GameTimerManager.DayHasPassed(open.FloorBegunAt) && GameTimerManager.DayHasPassed(open.TakenUpAt)
        && open.StartedAtUnix >= GameTimeUtlity.ToUnixSeconds(LeaderboardConstants.GetCurrentSeasonStartDateUtc())
            ? open
            : null;

    public static void Keep(int runLevel, long startedAtUnix)
    {
        var open = SaveHandler.GetWithKey<OpenRunSaveData>(SaveKey) ?? new();
        (open.RunLevel, open.StartedAtUnix, open.FloorBegunAt) = (runLevel, startedAtUnix, GameTimerManager.LocalTimeTick);
        SaveHandler.Set(open);
    }

    /// <summary>The run has ended, or another begins.</summary>
    public static void Close()
    {
        if (SaveHandler.GetWithKey<OpenRunSaveData>(SaveKey) is not { RunLevel: > 0 } open)
            return;

        open.RunLevel = 0;
        SaveHandler.Set(open);
        EndlessDungeonProgressSaveData.GetCurrentSeasonSave().SetPaidOnStart(0); // those foes stood on another floor than the next run's first
    }

    public void TakeUp()
    {
        TakenUpAt = GameTimerManager.LocalTimeTick;
        SaveHandler.Set(this);
    }
}
