using Velmoor.Engine.Areas;
using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Items;
using Velmoor.Game.Items.RewardViews;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.BossRooms;
using Velmoor.Game.Levels.Modes;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Props.Treasure;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Levels.Rows;
using static Velmoor.Game.Tests.Levels.Travel;

namespace Velmoor.Game.Tests.Levels;

public class VictoryChestTests
{
    private const int GlovesScrolls = 7; // as many as are in each of Gulp's chests, and nowhere else

    [Theory]
    [InlineData("opens it")]
    [InlineData("stays")]
    [InlineData("takes the portal")]
    [InlineData("falls")]
    [InlineData("travels to another tier")]
    public void A_game_killed_at_any_moment_after_a_victory_gives_its_chest_once(string then)
    {
        var before = 0L;
        var found = KilledGames.During(20, Fight, Win, look: game =>
        {
            var (rests, owned, chests) = (BossRoomCooldown.GetRemainingSeconds("Cave_BossRoom", tier: 0) > 0, Won(), Chests.Count);
            foreach (var chest in Chests)
                Open(game, chest);
            game.GoTo("MillHill");
            return (rests, owned, chests, InTheEnd: Won(), Left: Chests.Count);
        });

        Assert.Contains((true, 0, 1, GlovesScrolls, 0), found);
        Assert.All(found, static kill => Assert.Equal((kill.rests ? GlovesScrolls : 0, 0), (kill.InTheEnd, kill.Left)));

        long Won() => Wallet.Amount(CurrencyType.GlovesScroll) - before;

        void Fight(GameHost game)
        {
            before = Wallet.Amount(CurrencyType.GlovesScroll);
            game.GoTo("Cave_BossRoom");
            game.RunUntil(() => Scene.Find<Boss>() is not null);
        }

        void Win(GameHost game)
        {
            game.Get<GameMode_TimedBoss>().ClonedBoss!.KillGameActor(null);
            game.Run(1f);
            switch (then)
            {
                case "opens it":
                    Open(game, game.Get<InteractiveProp_TreasureChest>());
                    break;
                case "takes the portal":
                    game.RunUntil(() => Scene.Find<MapProp_AreaSwitchPortal>() is not null);
                    game.Get<MapProp_AreaSwitchPortal>().OnButtonClicked();
                    game.Arrive();
                    break;
                case "falls":
                    Level.ReturnToLastWaystone();
                    game.Arrive();
                    break;
                case "travels to another tier":
                    DifficultySystem.EnsureUnlockedTierEntry(1);
                    Level.TeleportToWaystone(AreaData.Find("MillHill"), tier: 1);
                    game.Arrive();
                    break;
            }
        }
    }

    [Fact]
    public void A_chest_that_waits_on_a_hill_stands_on_the_ground()
    {
        using var game = MissionScene.Play(20);
        game.GoTo("Cave_BossRoom");
        VictoryChestSaveData.ChangeUnopened("Boss_Gulp", 1);

        game.GoTo("MillHill");

        Assert.Equal(0f, Slopes.Level(Assert.Single(Chests).Transform.Position).Y, 0.05f);
    }

    private static List<InteractiveProp_TreasureChest> Chests =>
        [.. Scene.InPlay<InteractiveProp_TreasureChest>().Where(static chest => !chest.IsUsed && chest.Find<GetItemHandler>()?.SourceKey == "Boss_Gulp")];

    private static void Open(GameHost game, InteractiveProp_TreasureChest chest)
    {
        game.StandAt(chest.Transform.Position - Vector3.UnitZ * 1.2f, seconds: 1f);
        game.Tap("OpenButton/Open");
        game.RunUntil(static () => GetItemView_Chest.IsOpen);
        while (GetItemView_Chest.IsOpen)
            game.Push(Key.Enter);
    }
}
