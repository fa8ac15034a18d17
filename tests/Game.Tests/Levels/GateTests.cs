using Velmoor.Engine.Pathfinding;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Items;
using Velmoor.Game.Levels.Props.Gates;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Missions.Records;
using static Velmoor.Game.Tests.Levels.Travel;

namespace Velmoor.Game.Tests.Levels;

public class GateTests
{
    private static GateSave? Hedge => LevelSaveData.OfCurrentArea()!.gateSaves.Find(gate => gate.GateID == 1);

    [Theory]
    [InlineData(-1f, 1)]
    [InlineData(0.99f, 1)]
    [InlineData(1f, 20)]
    [InlineData(7.5f, 1_280_000_000)]
    [InlineData(8f, int.MaxValue)]
    [InlineData(1e9f, int.MaxValue)]
    [InlineData(float.PositiveInfinity, 1)]
    public void Deposits_grow_twentyfold_each_second(float seconds, int amount) =>
        Assert.Equal(amount, MapProp_Gate.GetDepositAmountForElapsedTime(seconds));

    [Fact]
    public void The_hedge_waits_for_its_mission_keeps_what_it_got_and_takes_exactly_its_price()
    {
        using var game = MissionScene.Play(2);
        Own(CurrencyType.Gold, 50);
        StandAtHedge(game, seconds: 0.5f);
        Assert.Equal(50, Wallet.Amount(CurrencyType.Gold));

        MainMissionSaveData.GetSave()!.SetToObjectiveReached(); // with the hero inside
        Missions.Deeds.SkipUntil(game, () => Wallet.Amount(CurrencyType.Gold) == 0);
        Assert.True(Hedge is { AmountDeposited: 50, Unlocked: false });

        game.GoTo("Area0");
        Missions.Deeds.SkipUntil(game, () => MainMissionSaveData.CurrentMissionId == 3); // its reward is gold
        Own(CurrencyType.Gold, 1000);
        game.Run(seconds: 0.5f);
        Assert.Equal(1000, Wallet.Amount(CurrencyType.Gold)); // the hero who stood there is gone
        StandAtHedge(game, seconds: 0f);
        Missions.Deeds.SkipUntil(game, () => Place("hedge gate").FindChild("Gate") is null);
        Assert.Equal(930, Wallet.Amount(CurrencyType.Gold));

        game.GoTo("Area0");
        Assert.True(CanWalkTo("road to Mill Hill"));
        Assert.False(CanWalkTo("orchard gold"));
    }

    [Fact]
    public void Who_passes_a_gate_that_no_mission_asks_for_can_step_back()
    {
        using var game = MissionScene.Play(20);
        game.GoTo("Area0");
        Own(CurrencyType.Gold, 10_000);

        game.StandAt(Place("orchard gate").Transform.Position, seconds: 2f);
        Assert.InRange(Wallet.Amount(CurrencyType.Gold), 9900, 9999);
        game.Run(seconds: 2.5f);
        Assert.Equal((9600, "The way is open."), (Wallet.Amount(CurrencyType.Gold), Toast));
    }

    [Fact]
    public void A_game_killed_at_a_gate_has_each_coin_in_the_purse_or_in_the_gate()
    {
        var found = KilledGames.During(3, _ => Own(CurrencyType.Gold, 1000), PayAndLeave,
            _ => (Purse: Wallet.Amount(CurrencyType.Gold), Gate: Hedge?.AmountDeposited ?? 0));

        Assert.All(found, gold => Assert.Equal(1000, gold.Purse + gold.Gate));
        Assert.True(found[^1].Gate > 0);

        static void PayAndLeave(GameHost game)
        {
            StandAtHedge(game, seconds: 0.15f);
            game.GoTo("Area0");
        }
    }

    [Fact]
    public void Beating_the_yard_opens_the_village_and_takes_the_yard_door_away()
    {
        using var game = MissionScene.Play(0);
        Assert.Equal((false, true), (CanWalkTo("wolves east"), Place("luggage yard door").Active));

        MainMissionSaveData.GetSave()!.SetToObjectiveReached();

        Assert.Equal((true, false), (CanWalkTo("wolves east"), Place("luggage yard door").Active));
        Assert.False(CanWalkTo("night ferry"));
    }

    [Fact]
    public void A_barrier_whose_place_is_in_no_row_stays_shut_and_warns_once()
    {
        using var game = MissionScene.Play(20);
        var lines = new List<LogLine>();
        Log.Listen(lines.Add);

        var barrier = Template.Named("MissionBarrier").Instantiate().FindChild("Gate")!;
        MainMissionSaveData.GetSave()!.SetToObjectiveReached();

        Assert.True(barrier.Active);
        Assert.Single(lines, line => line.Level == LogLevel.Warning);
    }

    private static void StandAtHedge(GameHost game, float seconds)
    {
        Place("wolves north").Active = false; // their coins would blur the sums
        game.StandAt(Place("hedge gate").Transform.PointToWorld(Vector3.UnitZ), seconds);
    }

    private static bool CanWalkTo(string place)
    {
        var path = new NavPath();
        return Navigation.FindPath(Hero.Transform.Position, Place(place).Transform.Position, path) && path.Status == NavPathStatus.Complete;
    }
}
