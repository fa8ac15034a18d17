/*
 * Checks what the game does with time: the start of days, weeks and months, timers that give back
 * chests and stamina, the device's notices, and how times are written. Open starts a game at a
 * chosen UTC time on the test's one folder, so a second Open finds what the first one saved.
 * Closing and opening at another time thus stands for a player who was away or a clock that was
 * changed. RoutineManager's events end up in _heard, which the assertions compare in order.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Clock;
using Velmoor.Game.Clock.Records;
using Velmoor.Game.Clock.Rows;
using Velmoor.Game.Clock.Timers;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Shows;
using Velmoor.Game.Startup;
using Velmoor.Game.Tests.Data;

namespace Velmoor.Game.Tests.Save;

/// <summary>Time goes by while the player plays, sleeps and is away.</summary>
public sealed class ClockTests : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("velmoor");
    private readonly List<string> _heard = [];

    public void Dispose() => _folder.Delete(recursive: true);

    /// <summary>
    /// The first start is ten seconds before a Monday that is also the first of a month, so 20
    /// seconds bring all three. Three days from a Tuesday end on Friday in the same week and month,
    /// which leaves one day. The last row but two crosses into a new month in the middle of a week.
    /// </summary>
    [Theory]
    [InlineData("2026-05-31 23:59:50", "played", 20, "day week month")] // a Sunday
    [InlineData("2026-05-31 23:59:50", "asleep", 8 * 3600, "day week month")]
    [InlineData("2026-05-31 23:59:50", "put aside", 3600, "day week month")]
    [InlineData("2026-05-31 23:59:50", "away", 3600, "day week month")]
    [InlineData("2026-05-26 12:00:00", "away", 3 * 86400, "day")] // missed days count as one
    [InlineData("2026-12-31 12:00:00", "away", 86400, "day month")]
    [InlineData("2026-05-26 23:59:40", "played", 10, "")]
    [InlineData("2026-05-26 12:00:00", "simulated", 0, "day")]
    public void Each_day_week_and_month_begins_once(string start, string how, int seconds, string expected)
    {
        // Parse turns a text with a Z into local time, so ToUniversalTime is needed to get the
        // written hour back on a machine in another zone.
        var now = DateTime.Parse(start + "Z").ToUniversalTime();
        var game = Open(now);
        switch (how)
        {
            case "played":
                game.Run(seconds);
                break;
            case "asleep":
                game.Step(seconds);
                break;
            case "put aside":
                game.Pause(true);
                game.Step(seconds);
                game.Pause(false);
                break;
            case "simulated":
                RoutineManager.DebugSimulateDayPassed();
                break;
            case "away":
                game.Dispose();
                game = Open(now.AddSeconds(seconds));
                break;
        }

        // Gives a second, wrong event time to show up as an extra word. In the row that expects
        // nothing, 23:59:40 plus 10 and these 5 seconds still ends before midnight.
        game.Run(5f);
        game.Dispose();
        Assert.Equal(expected, string.Join(' ', _heard));
    }

    [Fact]
    public void One_who_fails_at_midnight_keeps_nobody_from_the_new_day()
    {
        using var game = Open(new DateTime(2026, 5, 31, 23, 59, 59, DateTimeKind.Utc));
        // Comes after the listener that Open added and before the late riser, so the expected list
        // shows that listeners on both sides of the failing one are called.
        RoutineManager.OnDayPassed += () => throw new InvalidOperationException("no missions today");
        RoutineManager.OnDayPassed += () => _heard.Add("late riser");
        game.Expect("no missions today");
        game.Run(5f);
        Assert.Equal(["day", "late riser", "week", "month"], _heard);
    }

    [Fact]
    public void A_device_clock_a_year_off_costs_the_player_no_year()
    {
        var today = new DateTime(2026, 5, 26, 12, 0, 0, DateTimeKind.Utc);
        // The chest's saved time now lies a year ahead of the next start. What remains must come
        // out there as one full cycle of 4 hours, not as a year and 4 hours.
        using (Open(today.AddYears(1)))
            TakeChest();

        using var game = Open(today);
        Assert.Equal("4h ", ShowChest());
        game.Run(2f);
        Assert.Empty(_heard);
        // Noon plus 2 seconds plus 12 hours is just past midnight: one day begins, and the chest's
        // 4 hours are over.
        game.Step(12 * 3600f);
        game.Run(2f);
        Assert.Equal(["day"], _heard);
        Assert.Equal(0, RemainingOfChest());
    }

    [Fact]
    public void A_device_clock_that_was_behind_raises_nothing_and_shortens_nothing()
    {
        var today = new DateTime(2026, 5, 26, 12, 0, 0, DateTimeKind.Utc);
        using (Open(today))
            TakeChest();
        using (var behind = Open(today.AddDays(-40)))
            behind.Run(2f);

        using var game = Open(today);
        Assert.Equal("4h ", ShowChest());
        game.Run(2f);
        Assert.Empty(_heard);
    }

    [Fact]
    public void A_clock_that_goes_to_and_fro_brings_no_chest_each_time()
    {
        var today = new DateTime(2026, 5, 26, 12, 0, 0, DateTimeKind.Utc);
        var later = today.AddHours(5);
        using (Open(today))
            TakeChest();

        var chests = 0;
        // Four of the seven visits are at the later time, 5 hours after the first chest and so
        // past its 4 hours. A chest on each of them would make four.
        foreach (var time in (DateTime[])[later, today, later, today, later, today, later])
        {
            using var game = Open(time);
            if (RemainingOfChest() > 0)
                continue;
            TakeChest();
            chests++;
        }

        Assert.Equal(2, chests); // the second might as well be that of a player who was away
    }

    /// <summary>
    /// Stamina falls from 25 to 20, and a cycle takes 300 seconds. After 420 seconds one is over
    /// and 120 of the next have passed, which leaves 180. After 2400 seconds eight are over, but
    /// the amount stops at 25 and no timer is left.
    /// </summary>
    [Theory]
    [InlineData(4 * 60, 20, 60)] // no cycle is over
    [InlineData(7 * 60, 21, 180)] // what has begun of the next one counts
    [InlineData(40 * 60, 25, 0)]
    public void Stamina_comes_back_while_nobody_plays(int secondsAway, int stamina, int secondsToNext)
    {
        var now = new DateTime(2026, 5, 26, 12, 0, 0, DateTimeKind.Utc);
        using (var game = Open(now))
        {
            ShowStamina();
            CurrencySaveData.GetCurrencySave(CurrencyType.Stamina).ChangeAmount(-5);
        }

        using (var game = Open(now.AddSeconds(secondsAway)))
        {
            ShowStamina();
            game.Step();
            Assert.Equal(stamina, CurrencySaveData.GetCurrencySave(CurrencyType.Stamina).amount);
            var timer = SaveHandler.GetWithKey<GameTimerSaveData>("StaminaRefill");
            Assert.Equal(secondsToNext, timer is null ? 0 : RowOf(timer.KEY).GetRemainingTime(timer.SavedTime));
        }
    }

    [Fact]
    public void Stamina_comes_back_one_by_one_also_after_its_counter_was_hidden()
    {
        using var game = Open(new DateTime(2026, 5, 26, 12, 0, 0, DateTimeKind.Utc));
        var counter = ShowStamina();
        game.Step();
        // Hiding and showing must not make the counter work twice. From 22, one comes back at 300,
        // 600 and 900 seconds, and the checks at 299, 301, 599 and 901 lie close to the ends of
        // the cycles.
        counter.Object.Active = false;
        counter.Object.Active = true;
        var stamina = CurrencySaveData.GetCurrencySave(CurrencyType.Stamina);
        stamina.ChangeAmount(-3);
        game.Run(299f);
        Assert.Equal(22, stamina.amount);
        game.Run(2f);
        Assert.Equal(23, stamina.amount);
        game.Run(298f);
        Assert.Equal(23, stamina.amount);
        game.Run(302f);
        Assert.Equal(25, stamina.amount);
        Assert.Null(SaveHandler.GetWithKey<GameTimerSaveData>("StaminaRefill"));
    }

    [Fact]
    public void The_real_game_gives_stamina_back_and_tells_when()
    {
        using var game = MissionScene.Play(1);
        var counter = Scene.Get<CurrencyRefillController>();
        CurrencySaveData.GetCurrencySave(CurrencyType.Stamina).ChangeAmount(-5);
        Assert.Equal("5m ", counter.TimerText!.Text);

        game.Step(11 * 60f);
        game.Run(0.1f);
        Assert.Equal(22, CurrencySaveData.AmountOf(CurrencyType.Stamina));
    }

    /// <summary>
    /// The time is empty once nothing is missing, hence the space at the end. The gems take 12
    /// hours for one use, so after 13 hours the cycle alone would give 4/5; the midnight in between
    /// brings the rest.
    /// </summary>
    [Theory]
    [InlineData("CommonChest", 1, 3600, "0/1 3h ")]
    [InlineData("CommonChest", 1, 4 * 3600, "1/1 ")]
    [InlineData("BoardRefresh_Gems", 1, 11 * 3600, "4/5 1h ")]
    [InlineData("BoardRefresh_Gems", 2, 13 * 3600, "5/5 ")] // a new day brings back both
    public void What_was_used_comes_back_in_its_time(string key, int uses, int seconds, string expected)
    {
        using var game = Open(new DateTime(2026, 5, 26, 12, 0, 0, DateTimeKind.Utc));
        var (counter, time) = (new SceneObject("Counter").Add(new Label()), new SceneObject("Time").Add(new Label()));
        new SceneObject("Timer").Add(new GameTimerControllerBase { KEY = key, CounterText = counter, TimerText = time });
        var timer = GameTimerManager.CreateNewGameTimerKey(key, RowOf(key));
        // Making the timer already spends one use, so just the others are taken here: 0 for one
        // use, -1 for two.
        timer.ChangeCountAmount(1 - uses);

        game.Step(seconds);
        game.Run(0.1f);
        Assert.Equal(expected, $"{counter.Text} {time.Text}");
    }

    [Fact]
    public void Uses_that_come_back_together_do_so_though_nobody_has_looked()
    {
        using var game = Open(new DateTime(2026, 5, 26, 12, 0, 0, DateTimeKind.Utc));
        // Of 3 uses 2 are spent below. One use for the hour would leave 2; RefillCountToMax makes
        // it 3.
        GameDataManager.Instance.Source = new Texts(("Shows", """[{"ID":1,"Key":"Shows","Hours":1,"MaxCount":3,"RefillCountToMax":true}]"""));
        GameDataManager.Instance.LoadGameData<GameTimerData>("Shows", force: true);
        var shows = new RefillingUses("Shows");
        shows.Consume();
        shows.Consume();

        game.Step(3600f);
        game.Run(0.1f);
        shows.CatchUp();
        Assert.Equal(3, shows.Left);
    }

    [Fact]
    public void The_device_announces_a_chest_for_when_it_is_ready()
    {
        using var game = Open(new DateTime(2026, 5, 26, 12, 0, 0, DateTimeKind.Utc));
        var device = HostedServices.Host.Notifications;
        TakeChest();
        game.Run(60f);
        TakeChest(); // the cycle begins anew
        // The second chest is taken a minute after the first, so a notice kept from the first
        // would be an extra entry, 60 seconds too early.
        var notice = Assert.Single(device.Scheduled);
        Assert.Equal(("Common Chest is ready", Time.UtcNow.AddHours(4)), (notice.Title, notice.At.UtcDateTime));

        SaveHandler.GetWithKey<GameTimerSaveData>("CommonChest")!.ChangeCountAmount(1);
        Assert.Empty(device.Scheduled);
        TakeChest();
        SaveHandler.Remove(SaveHandler.GetWithKey<GameTimerSaveData>("CommonChest")!); // by another device
        LocalTimerNotificationService.SyncTrackedTimers();
        Assert.Empty(device.Scheduled);
    }

    /// <summary>
    /// The second unit is shown, even as 0, when anything is left below the first: 3605 seconds are
    /// 1h 0m, the 5 seconds being dropped, while 120 are a bare 2m. Units other than seconds carry
    /// a space behind them.
    /// </summary>
    [Theory]
    [InlineData(0, "0s")]
    [InlineData(59, "59s")]
    [InlineData(120, "2m ")]
    [InlineData(252, "4m 12s")]
    [InlineData(3661, "1h 1m ")]
    [InlineData(3605, "1h 0m ")]
    [InlineData(86700, "1d 0h ")]
    [InlineData(172800, "2d ")]
    public void Times_show_their_two_largest_units(long seconds, string expected) =>
        Assert.Equal(expected, GameTimeUtlity.SecondToTimeSpanString(seconds));

    [Theory]
    [InlineData("2024-03-12 08:00:00", "March 12th, 08:00:00")]
    [InlineData("2024-03-03 14:05:09", "March 3rd, 14:05:09")]
    [InlineData("2024-03-22 14:05:09", "March 22nd, 14:05:09")]
    public void Dates_read_as_the_player_says_them(string time, string expected) =>
        Assert.Equal(expected, GameTimerManager.GetTimeInDateTimeFormat(GameTimeUtlity.ToTimeStamp(DateTime.Parse(time))));

    private static GameTimerData RowOf(string key) => GameDataManager.Instance.GetGameDataWithKey<GameTimerData>(key)!;

    private static void TakeChest() => GameTimerManager.CreateNewGameTimerKey("CommonChest", RowOf("CommonChest"));

    /// <summary>
    /// Needs a chest that was taken before in this folder, since a missing record ends in a
    /// NullReferenceException.
    /// </summary>
    private static long RemainingOfChest() => RowOf("CommonChest").GetRemainingTime(SaveHandler.GetWithKey<GameTimerSaveData>("CommonChest")!.SavedTime);

    private static string ShowChest() => GameTimeUtlity.SecondToTimeSpanString(RemainingOfChest());

    private static CurrencyRefillController ShowStamina() =>
        new SceneObject("Stamina").Add(new CurrencyRefillController { KEY = "StaminaRefill" });

    private GameHost Open(DateTime now)
    {
        var game = new GameHost(new GameOptions { DataFolder = _folder.FullName, StartUtc = now });
        var tables = new SceneObject("Tables").Add(new GameDataManager());
        tables.Initialize();
        tables.LoadGameData<GameTimerData>("GameTimerData");
        game.Await(SaveHandler.InitializeAsync());
        game.Await(GameTimerManager.InitializeAsync());
        // Listens before Initialize, so that a day that began while the game was closed is heard
        // too. Each Open adds its listeners anew, and the rows for a player who was away count on
        // those of the disposed game being gone, or a word would come twice.
        RoutineManager.OnDayPassed += () => _heard.Add("day");
        RoutineManager.OnWeekPassed += () => _heard.Add("week");
        RoutineManager.OnMonthPassed += () => _heard.Add("month");
        RoutineManager.Initialize();
        return game;
    }
}
