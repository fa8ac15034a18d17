using Velmoor.Game.Clock.Timers;
using Velmoor.Game.Save;

namespace Velmoor.Game.Clock.Records;

/// <summary>
/// A timer that runs, with what is left of its uses. Its KEY is that of its row. A timer that is full has no record.
/// Bosses and elites keep the time of their fall here too, without a row and under a KEY of their own.
/// </summary>
[SavedIn("GameTimers")]
public sealed class GameTimerSaveData : ISaveDataInstance
{
    /// <summary>When the running cycle began, by the game clock in Unix milliseconds.</summary>
    [Moment] public long SavedTime;

    public int CountRemain;
    public RoutineType RoutineType;

    [field: ThreadStatic]
    public static event Action? OnGameTimerSaveDataChanged;

    public string KEY { get; set; } = "";

    /// <summary>For what has changed records without their help.</summary>
    public static void NotifyGameTimerSaveDataChanged() => OnGameTimerSaveDataChanged?.Invoke();

    public void SetTime(long startTime)
    {
        SavedTime = startTime;
        Store();
    }

    /// <summary>Adds uses, or takes some with a minus.</summary>
    public void ChangeCountAmount(int amount)
    {
        CountRemain += amount;
        Store();
    }

    public void RemoveTimer()
    {
        SaveHandler.Remove(this);
        LocalTimerNotificationService.Cancel(KEY);
        OnGameTimerSaveDataChanged?.Invoke();
    }

    private void Store()
    {
        SaveHandler.Set(this);
        LocalTimerNotificationService.Sync(this);
        OnGameTimerSaveDataChanged?.Invoke();
    }
}
