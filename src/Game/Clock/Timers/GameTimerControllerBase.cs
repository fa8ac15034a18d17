using Velmoor.Engine.Ui;
using Velmoor.Game.Clock.Records;
using Velmoor.Game.Clock.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Save;

namespace Velmoor.Game.Clock.Timers;

/// <summary>
/// Runs one timer of the player while it is in play, and makes up for the cycles that ended while it was not. A subclass
/// says what a cycle brings.
/// </summary>
public class GameTimerControllerBase : Component
{
    /// <summary>Names the timer's row and its record.</summary>
    public string KEY { get; set; } = "Default";

    /// <summary>Shows how many uses are left.</summary>
    public Label? CounterText { get; set; }

    /// <summary>Shows how long the running cycle still takes.</summary>
    public Label? TimerText { get; set; }

    /// <summary>Null until the tables are there, and without such a row.</summary>
    protected GameTimerData? TimerData =>
        field ??= GameDataManager.IsInitialized ? GameDataManager.Instance.GetGameDataWithKey<GameTimerData>(KEY) : null;

    /// <summary>Null while the timer is full.</summary>
    protected GameTimerSaveData? TimerSave => SaveHandler.GetWithKey<GameTimerSaveData>(KEY);

    protected override void OnActivated()
    {
        GameTimerManager.OnTicked += CheckTimer;
        GameTimerManager.OnApplicationResumed += CheckTimer;
    }

    protected override void OnStarted() => CheckTimer();

    protected override void OnDeactivated()
    {
        GameTimerManager.OnTicked -= CheckTimer;
        GameTimerManager.OnApplicationResumed -= CheckTimer;
    }

    /// <summary>How many whole cycles fit into a time, up to a limit.</summary>
    public static int GetCappedCompletedCount(long passedTime, long timeNeed, int maxCompletionCount) =>
        timeNeed < 1 ? 0 : (int)Math.Max(0, Math.Min(passedTime / timeNeed, maxCompletionCount));

    /// <summary>Brings everything up to date. It may come again from inside: what a cycle brings often changes the timer.</summary>
    protected void CheckTimer()
    {
        if (TimerData is { } row && SaveHandler.HasHandler<GameTimerSaveData>() && GameTimerManager.LocalTimeTick > 0)
        {
            CompleteCycles(row);
            TimerSaveCheck(row);
        }

        RefreshUIs();
    }

    /// <summary>One cycle is over.</summary>
    protected virtual void DoTimeCompleteAction() { }

    /// <summary>Whether the timer should run though nobody has used it.</summary>
    protected virtual bool StartTimerConditionMeet() => false;

    /// <summary>How many cycles count at most, however long the player was away.</summary>
    protected virtual int GetMaxOfflineCompletionCount(GameTimerData row, GameTimerSaveData timer) => row.MaxCount - timer.CountRemain;

    protected virtual void RefreshUIs()
    {
        var (row, timer) = (TimerData, TimerSave);
        if (TimerText is not null)
            TimerText.Text = row is null || timer is null ? "" : GameTimeUtlity.SecondToTimeSpanString(row.GetRemainingTime(timer.SavedTime));
        if (CounterText is not null)
        {
            CounterText.Text = row is { MaxCount: > 0 } && SaveHandler.HasHandler<GameTimerSaveData>()
                ? $"{timer?.CountRemain ?? row.MaxCount}/{row.MaxCount}"
                : "";
        }
    }

    /// <summary>Stores the record, also that of a timer that keeps no count.</summary>
    private static void AddTimerCount(GameTimerData row, GameTimerSaveData timer, int cycles)
    {
        var uses = row.RefillCountToMax ? row.MaxCount - timer.CountRemain : cycles;
        timer.ChangeCountAmount(row.MaxCount > 0 ? uses : 0);
    }

    private void CompleteCycles(GameTimerData row)
    {
        if (TimerSave is not { } timer || !row.HasPassed(timer.SavedTime))
            return;

        var need = row.GetTimeNeed();
        var passed = row.IsRoutineBased() ? need : GameTimerManager.GetPassedTime(timer.SavedTime);
        var cycles = need == 0 ? 1 : passed / need;
        var counted = Math.Max(1, GetCappedCompletedCount(passed, need, GetMaxOfflineCompletionCount(row, timer)));

        // The next cycle runs before anybody hears of this one, so that it can't end twice.
        timer.SavedTime = row.IsRoutineBased() ? GameTimerManager.LocalTimeTick : timer.SavedTime + cycles * need * 1000;
        AddTimerCount(row, timer, counted);
        for (var i = 0; i < counted; i++)
            DoTimeCompleteAction();
    }

    /// <summary>A full timer needs no record, and one that should run gets it.</summary>
    private void TimerSaveCheck(GameTimerData row)
    {
        if (TimerSave is not { } timer)
        {
            if (StartTimerConditionMeet())
                GameTimerManager.CreateNewGameTimerKey(KEY, row);
        }
        else if (row.MaxCount > 0 ? timer.CountRemain >= row.MaxCount : row.HasCustomCondition() && !StartTimerConditionMeet())
        {
            timer.RemoveTimer();
        }
    }
}
