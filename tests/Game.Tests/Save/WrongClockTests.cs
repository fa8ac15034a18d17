using System.Globalization;
using System.Reflection;
using Velmoor.Game.Clock;
using Velmoor.Game.Clock.Records;
using Velmoor.Game.Clock.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Items.Trade.Records;
using Velmoor.Game.Items.Trade.Requests;
using Velmoor.Game.Levels.BossRooms;
using Velmoor.Game.Missions;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Offers;
using Velmoor.Game.Shop.Offers.Records;
using Velmoor.Game.Startup;
using Velmoor.Game.Startup.Records;

namespace Velmoor.Game.Tests.Save;

/// <summary>The device's clock is ahead while everything is used that comes back with time, and is then put right.</summary>
public class WrongClockTests
{
    private static IReadOnlyList<GameTimerData> Timers => GameDataManager.Instance.GetAllGameData<GameTimerData>()!;
    private static RandomAuctionData DailyRequest => GameDataManager.Instance.GetAllGameData<RandomAuctionData>()!.First(row => row.DailyOnceOnly);
    private static PopupBundleData Offer => PopupBundleData.Shipped.First(
        offer => offer is { TimerGameDataKey: "Offer_Day", Objective: not MissionObjective.LoginGame }); // those come again

    [Theory]
    [InlineData(9)]
    [InlineData(24)]
    [InlineData(30 * 24)]
    [InlineData(365 * 24)]
    public void Nothing_waits_longer_than_its_own_time_or_comes_twice(int hoursAhead)
    {
        using var folder = new AccountFolder();
        var today = folder.Options.StartUtc!.Value;
        using (Start(today.AddHours(hoursAhead)))
            UseEverything();

        using (Start(today))
            Assert.Empty(FindWhatIsBack());

        using (Start(today.AddHours(25)))
        {
            var isShort = Timers.ToLookup(row => row.GetRefreshRoutineType() == RoutineType.Daily || row is { RefreshRoutine: "None", Days: 0, Hours: <= 24 });
            Assert.Equal([.. isShort[true].Select(row => row.Key), "boss", "offer", "request", "revival"], FindWhatIsBack());
            Assert.All(isShort[false], row => Assert.InRange(row.GetRemainingTime(StartOf(row)), 0, 29 * 86400));
        }

        GameHost Start(DateTime now) => WrongClockTests.Start(folder.Options with { StartUtc = now });
    }

    [Theory]
    [InlineData("1970-01-01 00:05")] // the battery is empty
    [InlineData("1970-01-03 12:00")]
    [InlineData("1980-01-01 12:00")]
    public void A_clock_that_has_forgotten_the_date_gives_nothing_twice(string start)
    {
        using var folder = new AccountFolder();
        var today = folder.Options.StartUtc!.Value;
        using (Start(folder.Options))
            UseEverything();

        using (Start(folder.Options with { StartUtc = DateTime.Parse(start + "Z", CultureInfo.InvariantCulture, DateTimeStyles.AdjustToUniversal) }))
            Assert.Empty(FindWhatIsBack());

        using (Start(folder.Options with { StartUtc = today.AddMinutes(5) }))
            Assert.Empty(FindWhatIsBack());
    }

    [Fact]
    public void A_clock_may_be_put_right_while_the_game_runs()
    {
        using var game = Start(new GameOptions());
        game.Clock.Sleep(TimeSpan.FromHours(9));
        game.Run(2f);
        UseEverything();

        game.Clock.Sleep(TimeSpan.FromHours(-9));
        game.Run(2f);
        Assert.Empty(FindWhatIsBack());
        game.Clock.Sleep(TimeSpan.FromMinutes(16));
        game.Run(2f);
        Assert.Equal(["boss"], FindWhatIsBack());
    }

    [Fact]
    public void Every_stored_time_goes_by_the_rule_for_wrong_clocks()
    {
        var forgotten =
            from record in Marked.Types<SavedInAttribute>()
            where !record.GetCustomAttribute<SavedInAttribute>()!.IsFromOthers
            from kind in WithParts(record)
            from field in kind.GetFields()
            where field.FieldType == typeof(long) && !field.IsDefined(typeof(MomentAttribute)) && field.Name is not ("amount" or "SeasonKey")
            select $"{kind.Name}.{field.Name} lacks [Moment]";

        Assert.Empty(forgotten);

        static IEnumerable<Type> WithParts(Type kind) => kind.GetFields()
            .SelectMany(field => field.FieldType.GetGenericArguments()).Where(part => part.IsClass).SelectMany(WithParts).Prepend(kind);
    }

    [Fact]
    public void It_finds_the_time_of_a_thing_in_a_list_of_a_list()
    {
        var town = new Town { Streets = [new Street(), new Street { Bells = [new Bell(), new Bell { RungAt = 5 }] }] };
        Assert.Equal([("0/Streets/1/Bells/0", 0), ("0/Streets/1/Bells/1", 5_000)], StoredMoment.FindIn(town, town).Select(moment => (moment.Way, moment.Time)));
    }

    private static GameHost Start(GameOptions options)
    {
        var game = new GameHost(options);
        Scene.Load("mission:20");
        game.RunUntil(() => GameManager.HasCompletedSaveLoad, what: "The start");
        return game;
    }

    private static void UseEverything()
    {
        Own(CurrencyType.Stamina, 1);
        foreach (var row in Timers)
            GameTimerManager.CreateNewGameTimerKey(row.Key, row);
        BossRoomCooldown.RecordVictory("Duchess", tier: 0);
        PlayerSaveData.GetPlayerSaveData()!.MarkDailyAdReviveUsed();
        RequestLimits.CountCompletion(DailyRequest, new AuctionItemSaveData { AreaKey = "Area0" });
        new PopupBundleSaveData { KEY = Offer.Key }.MarkPopped(GameTimerManager.LocalTimeTick);
    }

    private static List<string> FindWhatIsBack()
    {
        var isBack = Timers.Select(row => (row.Key, row.HasPassed(StartOf(row)))).ToList();
        isBack.Add(("boss", BossRoomCooldown.GetRemainingSeconds("Duchess", tier: 0) == 0));
        isBack.Add(("offer", !Offer.IsRunningSince(PopupBundleManager.ResolveSaveData(Offer)!.LastEventTime)));
        isBack.Add(("request", !RequestLimits.IsDayTaken(DailyRequest)));
        isBack.Add(("revival", PlayerSaveData.GetPlayerSaveData()!.CanUseDailyAdRevive()));
        return [.. from thing in isBack where thing.Item2 select thing.Key];
    }

    /// <summary>The game may have removed a timer that is full again.</summary>
    private static long StartOf(GameTimerData row) => SaveHandler.GetWithKey<GameTimerSaveData>(row.Key)?.SavedTime ?? 0;

    private sealed class Town : ISaveDataInstance
    {
        public List<Street> Streets = [];

        public string KEY { get; set; } = "";
    }

    private sealed class Street
    {
        public List<Bell> Bells = [];
    }

    private sealed class Bell
    {
        [Moment(MomentUnit.Seconds)] public long RungAt;
    }
}
