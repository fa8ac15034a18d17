/*
 * Checks when scheduled notifications reach the player, in game time and with a schedule kept on
 * disk. Start builds a LocalNotifications on the fake clock and a temporary file, and its show
 * callback puts the titles into _seen. The tests schedule by hours from now, then call Run, which
 * advances the clock and runs the posted callbacks before the list is checked.
 */
using Velmoor.Services.Notifications;

namespace Velmoor.Services.Tests.Notifications;

public sealed class LocalNotificationTests : IDisposable
{
    private readonly GameThread _game = new();
    private readonly TemporaryFolder _folder = new();
    private readonly List<string> _seen = [];

    public void Dispose()
    {
        _game.Dispose();
        _folder.Dispose();
    }

    [Fact]
    public void Notifications_show_when_due_and_not_when_cancelled()
    {
        using var notifications = Start();
        var far = Schedule(notifications, "Far", hours: 24 * 60);
        var late = Schedule(notifications, "Late", hours: 4);
        var cancelled = Schedule(notifications, "Cancelled", hours: 1);
        Schedule(notifications, "Soon", hours: 2);
        notifications.CancelScheduled(cancelled);

        _game.Run(3 * 3600);
        Assert.Equal(["Soon"], _seen);
        // Late falls due at hour 4, within this stretch from hour 3 to 5, and allowing
        // notifications again does not bring it back.
        notifications.IsAllowed = false;
        _game.Run(2 * 3600);
        Assert.Equal(["Soon"], _seen);
        notifications.IsAllowed = true;
        // Sixty days on top of the 5 hours make 1445 hours, past Far's 1440.
        for (var day = 0; day < 60; day++)
            _game.Run(24 * 3600);

        Assert.Equal(["Soon", "Far"], _seen);
        notifications.CancelShown(far);
        Assert.Equal("Soon", Assert.Single(notifications.Shown).Title);
        Assert.True(cancelled > late && late > far && far > 0);
    }

    [Fact]
    public void What_came_due_while_the_computer_slept_shows_once_it_is_awake()
    {
        using var notifications = Start();
        Schedule(notifications, "Overslept", hours: 4);
        // A timer set for four hours would still have them all to wait, so the minute below
        // suffices only if the clock is read again.
        _game.Clock.AdjustTime(_game.Clock.GetUtcNow().AddHours(9)); // no timer gets any of that time
        _game.Run(60);

        Assert.Equal(["Overslept"], _seen);
    }

    [Fact]
    public void Ids_and_schedule_outlive_a_restart()
    {
        int last;
        using (var notifications = Start())
        {
            Schedule(notifications, "Missed", hours: 1);
            last = Schedule(notifications, "Coming", hours: 5);
        }

        // Missed falls due at hour 1 while nothing runs and stays out of _seen; Coming, due at 5,
        // shows before hour 6.
        _game.Run(2 * 3600);
        using var restarted = Start();
        Assert.True(Schedule(restarted, "New", hours: 9) > last);
        _game.Run(4 * 3600);

        Assert.Equal(["Coming"], _seen);
    }

    private LocalNotifications Start()
    {
        var notifications = new LocalNotifications(_game.Clock, _folder.File("schedule"), shown => _seen.Add(shown.Title), Assert.Fail);
        notifications.RegisterChannel(new NotificationChannel("timers", "Game Timers", "Notifications for ready game timers", 3));
        return notifications;
    }

    private int Schedule(LocalNotifications notifications, string title, int hours) =>
        notifications.Schedule("timers", title, "Come back", _game.Clock.GetUtcNow().AddHours(hours));
}
