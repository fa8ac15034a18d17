using Velmoor.Engine.Ui;
using Velmoor.Game.Clock;
using Velmoor.Game.Save;

namespace Velmoor.Game.Ui.Widgets;

/// <summary>Writes how much time is left until a moment.</summary>
public sealed class Countdown : Component
{
    private long _shownSeconds = -1;

    public EventList OnOver { get; } = new();

    public required Label Label { get; set; }

    /// <summary>In UTC.</summary>
    public DateTime Until { get; set; }

    /// <summary>How the time is written.</summary>
    public Func<TimeSpan, string> Format { get; set; } = Write;

    protected override void OnActivated() => _shownSeconds = -1;

    protected override void OnFrameUpdate()
    {
        var now = GameTimerManager.LocalTimeTick > 0 ? GameTimerManager.UtcNow : Time.UtcNow;
        var seconds = Math.Max(0L, ((Until - now).Ticks + TimeSpan.TicksPerSecond - 1) / TimeSpan.TicksPerSecond); // a begun one counts
        if (seconds == _shownSeconds)
            return;
        var isOver = seconds == 0 && _shownSeconds > 0;
        _shownSeconds = seconds;
        Label.Text = Format(TimeSpan.FromSeconds(seconds));
        if (isOver)
            OnOver.Invoke();
    }

    private static string Write(TimeSpan left) =>
        left.TotalDays >= 1 ? $"{(int)left.TotalDays}d {left.Hours:00}:{left.Minutes:00}" : $"{left.Hours:00}:{left.Minutes:00}:{left.Seconds:00}";
}
