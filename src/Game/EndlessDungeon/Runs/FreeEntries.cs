using Velmoor.Game.Clock;
using Velmoor.Game.Clock.Records;
using Velmoor.Game.Clock.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Save;

namespace Velmoor.Game.EndlessDungeon.Runs;

/// <summary>The runs that cost no key. Their timer is refilled here, when one is taken.</summary>
public static class FreeEntries
{
    [KeyOf(typeof(GameTimerData))] public const string TimerKey = "EndlessDungeonEntry";

    [ThreadStatic] private static bool _isMissingTimerReported;

    public static int Amount => Row is not { MaxCount: > 0 } row ? 0
        : Timer is not { } timer ? row.MaxCount
        : Math.Clamp(timer.CountRemain + GetDueRefill(row, timer), 0, row.MaxCount);

    /// <summary>Null while none is missing.</summary>
    public static long? SecondsToRefill =>
        Row is { } row && Timer is { } timer && Amount < row.MaxCount && !row.HasPassed(timer.SavedTime)
            ? row.GetRemainingTime(timer.SavedTime)
            : null;

    private static GameTimerData? Row => GameDataManager.Instance.GetGameDataWithKey<GameTimerData>(TimerKey);
    private static GameTimerSaveData? Timer => SaveHandler.GetWithKey<GameTimerSaveData>(TimerKey);

    public static bool HaveComeBackSince(long time) => Row is { } row && row.IsRoutineBased() && row.HasPassed(time);

    public static bool TryConsume()
    {
        if (Amount == 0 || Row is not { } row)
            return false;

        if (Timer is not { } timer)
        {
            GameTimerManager.CreateNewGameTimerKey(TimerKey, row); // which takes the first
            return true;
        }

        var refill = GetDueRefill(row, timer);
        if (HasComeRound(row, timer))
            timer.SetTime(GameTimerManager.LocalTimeTick);
        timer.ChangeCountAmount(refill - 1);
        return true;
    }

    internal static void ReportMissingTimer()
    {
        if (Row is not null || _isMissingTimerReported)
            return;

        _isMissingTimerReported = true;
        Log.Error($"[EndlessDungeonEntranceView] Missing GameTimerData config for key '{TimerKey}'. "
            + "Normal key refresh and free entry are disabled until the config is restored.");
    }

    private static bool HasComeRound(GameTimerData row, GameTimerSaveData timer) => row.IsRoutineBased() && row.HasPassed(timer.SavedTime);

    private static int GetDueRefill(GameTimerData row, GameTimerSaveData timer) =>
        HasComeRound(row, timer) ? Math.Clamp(row.MaxCount - timer.CountRemain, 0, row.RefillCountToMax ? int.MaxValue : 1) : 0;
}
