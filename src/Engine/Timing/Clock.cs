namespace Velmoor.Engine.Timing;

/// <summary>
/// The clock of one running game, moved on once a frame. As a <see cref="TimeProvider"/> it also drives the waits of
/// code that knows no game; their callbacks run on the game's own thread.
/// </summary>
public sealed class Clock : TimeProvider
{
    private const float LongestStep = 0.25f;
    private const float LongestFrame = 1f / 15f; // in longer ones a charge would pass through whom it should hit

    private readonly PriorityQueue<Alarm, (double Due, long Order)> _alarms = new();
    private readonly Lock _lock = new();
    private readonly float _longestDelta;
    private DateTime _startUtc;
    private double _now;
    private double _unscaledNow;
    private double _realNow;
    private long _lastOrder;

    /// <param name="startUtc">Where a stepped clock begins. Without it the device's clock tells the date.</param>
    public Clock(DateTime? startUtc)
    {
        IsStepped = startUtc is not null;
        _longestDelta = IsStepped ? LongestStep : LongestFrame;
        _startUtc = startUtc ?? default;
    }

    /// <summary>Its date follows the frames, not the device.</summary>
    public bool IsStepped { get; }

    public float Now => (float)_now;
    public float Delta { get; private set; }
    public float UnscaledNow => (float)_unscaledNow;
    public float UnscaledDelta { get; private set; }
    public float RealNow => (float)_realNow;
    public int Frame { get; private set; }
    public DateTime UtcNow => IsStepped ? _startUtc.AddSeconds(_realNow) : System.GetUtcNow().UtcDateTime;

    public override long TimestampFrequency => TimeSpan.TicksPerSecond;

    internal double ExactNow => _now;
    internal double ExactRealNow => _realNow;

    public override DateTimeOffset GetUtcNow() => new(UtcNow, TimeSpan.Zero);

    public override long GetTimestamp() => (long)(_realNow * TimeSpan.TicksPerSecond);

    public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period)
    {
        var alarm = new Alarm(this, callback, state);
        alarm.Change(dueTime, period);
        return alarm;
    }

    /// <summary>Moves the date of a stepped clock on, as a device does that sleeps: no frame or wait gets any of that time.</summary>
    public void Sleep(TimeSpan span) => _startUtc += span;

    internal void Advance(float realSeconds, float scale)
    {
        Frame++;
        _realNow += realSeconds;
        UnscaledDelta = MathF.Min(realSeconds, _longestDelta); // time asleep or loading is not played, and a slow machine plays slowly
        _unscaledNow += UnscaledDelta;
        Delta = UnscaledDelta * scale;
        _now += Delta;
    }

    /// <summary>Runs what is due. Without the game's context, so that waiting code goes on inside the call.</summary>
    internal void Ring()
    {
        if (_alarms.Count == 0)
            return;

        var context = SynchronizationContext.Current;
        SynchronizationContext.SetSynchronizationContext(null);
        try
        {
            while (NextDue() is { } alarm)
                alarm.Ring();
        }
        finally
        {
            SynchronizationContext.SetSynchronizationContext(context);
        }
    }

    private Alarm? NextDue()
    {
        lock (_lock)
        {
            while (_alarms.TryPeek(out var alarm, out var at) && at.Due <= _realNow)
            {
                _alarms.Dequeue();
                if (alarm.Order == at.Order)
                    return alarm;
            }

            return null;
        }
    }

    private sealed class Alarm(Clock clock, TimerCallback callback, object? state) : ITimer
    {
        private TimeSpan _period;

        /// <summary>Names the one entry in the queue that still counts; 0 when there is none.</summary>
        public long Order { get; private set; }

        public bool Change(TimeSpan dueTime, TimeSpan period)
        {
            lock (clock._lock)
            {
                _period = period;
                Order = 0;
                if (dueTime == Timeout.InfiniteTimeSpan)
                    return true;
                Order = ++clock._lastOrder;
                clock._alarms.Enqueue(this, (clock._realNow + dueTime.TotalSeconds, Order));
                return true;
            }
        }

        public void Ring()
        {
            if (_period > TimeSpan.Zero)
                Change(_period, _period);
            else
                Order = 0;
            callback(state);
        }

        public void Dispose() => Change(Timeout.InfiniteTimeSpan, Timeout.InfiniteTimeSpan);

        public ValueTask DisposeAsync()
        {
            Dispose();
            return default;
        }
    }
}
