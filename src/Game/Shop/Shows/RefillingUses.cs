using Velmoor.Game.Clock;
using Velmoor.Game.Clock.Records;
using Velmoor.Game.Clock.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Save;

namespace Velmoor.Game.Shop.Shows;

/// <summary>The uses of a button that a timer counts and gives back. An empty key never runs out.</summary>
internal readonly record struct RefillingUses(string Key)
{
    public int Most => Row?.MaxCount ?? 0;
    public int Left => Row is { } row ? Math.Max(0, Record?.CountRemain ?? row.MaxCount) : 0;
    public bool HasAny => Record is not { CountRemain: < 1 };

    /// <summary>Also when the refill is due, and nobody has looked since.</summary>
    public bool HasAnyNow => Row is { } row && (HasAny || row.HasPassed(Record!.SavedTime));

    /// <summary>Until the next refill; 0 when it is full.</summary>
    public long RemainingSeconds => Row is { } row && Record is { } record ? row.GetRemainingTime(record.SavedTime) : 0;

    private GameTimerData? Row => GameDataManager.Instance.GetGameDataWithKey<GameTimerData>(Key);
    private GameTimerSaveData? Record => SaveHandler.GetWithKey<GameTimerSaveData>(Key);

    /// <summary>A cycle that began then is over, so what was used in it is back.</summary>
    public bool HaveRefilledSince(long time) => Row?.HasPassed(time) == true;

    /// <summary>The first use of a full timer starts its cycle.</summary>
    public void Consume()
    {
        if (Record is { } record)
            record.ChangeCountAmount(-1);
        else if (Row is { } row)
            GameTimerManager.CreateNewGameTimerKey(Key, row);
    }

    /// <summary>Ends a cycle that is over; the next begins now.</summary>
    public void Tick()
    {
        if (Row is { } row && Record is { } record && row.HasPassed(record.SavedTime))
            Refill(row, record, row.RefillCountToMax ? row.MaxCount - record.CountRemain : 1, GameTimerManager.LocalTimeTick);
    }

    /// <summary>Counts the cycles that ended while nobody looked.</summary>
    public void CatchUp()
    {
        if (Row is not { } row || Record is not { } record || !row.HasPassed(record.SavedTime))
            return;
        if (row.IsRoutineBased() || row.RefillCountToMax || row.GetTimeNeed() < 1)
        {
            Tick();
            return;
        }

        var cycles = (int)Math.Min(GameTimerManager.GetPassedTime(record.SavedTime) / row.GetTimeNeed(), row.MaxCount - record.CountRemain);
        Refill(row, record, cycles, record.SavedTime + cycles * row.GetTimeNeed() * 1000);
    }

    private static void Refill(GameTimerData row, GameTimerSaveData record, int uses, long nextCycleStart)
    {
        record.SavedTime = nextCycleStart;
        record.ChangeCountAmount(uses);
        if (row.MaxCount > 0 && record.CountRemain >= row.MaxCount)
            record.RemoveTimer();
    }
}
