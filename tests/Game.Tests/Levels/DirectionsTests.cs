using Velmoor.Engine.Ui;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Drops;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Levels.Guidance;
using Velmoor.Game.Levels.Spawns;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Dailies;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Wanted;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;
using static Velmoor.Game.Tests.Levels.Travel;

namespace Velmoor.Game.Tests.Levels;

public class DirectionsTests
{
    [Theory]
    [InlineData("Area0", "Duchess", "Where: Mossgate. Follow the arrow.")]
    [InlineData("NorthernForest", "Soup", "Where: Capstead. Follow the arrow.")] // as far as the way there
    [InlineData("NorthernForest", "Duchess", "Where: Mossgate. Open the map.")]
    [InlineData("Area0", "December", "Where: The Early Winter. Opens after quest 41.")]
    [InlineData("Area0", "Heap", "Where: The Scrapyard. Opens after quest 55.")] // behind a land that is closed
    [InlineData("Area0", "NightPostman", "Where: The Long Wood, in Nightmare")]
    public void A_tap_on_a_poster_tells_the_way(string areaKey, string foe, string answer)
    {
        using var game = MissionScene.Play(20);
        game.GoTo(areaKey);
        game.Run(1f);
        var before = GpsManager.Instance!.GuidancePoint;
        TapPoster(game, foe);
        Assert.Equal(answer, Scene.Get<HintMessage>().Message);
        game.Run(1f);
        var isLed = answer.Contains("arrow");
        Assert.Equal(isLed, Scene.Find<MainObjectiveView>() is null);
        if (!isLed)
            return;

        Assert.NotEqual(before, GpsManager.Instance.GuidancePoint);
        game.StandAt(GpsManager.Instance.GuidancePoint!.Position + Vector3.UnitX * 3f, seconds: 0.5f);
        Assert.Equal(before, GpsManager.Instance.GuidancePoint);
    }

    [Fact]
    public void A_way_goes_on_once_the_hero_is_healed_and_ends_when_the_foe_is_beaten_on_it()
    {
        using var game = MissionScene.Play(21);
        game.GoTo("Area0");
        game.Run(1f);
        var (gps, before, stone) = (GpsManager.Instance!, GpsManager.Instance!.GuidancePoint, Place("waystone").Transform);
        TapPoster(game, "Duchess");
        game.Run(1f);
        var den = gps.GuidancePoint;
        Assert.NotEqual(before, den);

        Hero.SetHealthByRatio(20);
        game.Run(2f);
        Assert.Equal(stone, gps.GuidancePoint);
        game.StandAt(stone.Position + Vector3.UnitZ * 4f, seconds: 1f);
        Assert.Equal(den, gps.GuidancePoint);

        Arena.AddFoe("Duchess", Hero.Transform.Position + Vector3.UnitZ).KillGameActor(null);
        game.Run(0.5f);
        Assert.Equal(before, gps.GuidancePoint);
    }

    [Fact]
    public void Materials_that_lie_beside_the_hero_come_before_the_next_pack()
    {
        using var game = MissionScene.Play(10); // asks for two
        game.GoTo("MillHill");
        game.StandAt(Place("sealed chest 1").Transform.Position - Vector3.UnitX * 4f);
        var button = GameDataManager.Instance.GetGameDataWithKey<RawItemData>("LostButton")!;
        var drop = DropItemManager.DropRawItem(Hero.Transform.Position + Vector3.UnitX * 3f, button, amount: 1);
        game.Run(1f);
        Assert.Equal(drop.Transform, Scene.Get<ArrivalPointer>().Target);

        game.StandAt(drop.Transform.Position, seconds: 1f);
        Assert.Equal(1, MainMissionSaveData.GetSave()!.CurrentValue);
        Assert.Null(Scene.Find<ArrivalPointer>());
    }

    [Fact]
    public void Gold_behind_a_wall_does_not_draw_the_arrow_from_its_way()
    {
        using var game = MissionScene.Play(30);
        game.Run(1f);
        foreach (var drop in DropItem.GetDropItems().Where(static drop => drop.Transform.Position.Z < 25f).ToList())
            drop.Object.Destroy(); // to the others he would walk 56 m
        game.StandAt(new Vector3(2.4f, 0f, 17.6f), seconds: 1f);
        Assert.False(Scene.Find<ArrivalPointer>() is { ActiveAndEnabled: true });
    }

    [Fact]
    public void The_arrow_leads_to_the_gold_with_the_shortest_way()
    {
        using var game = MissionScene.Play(85);
        game.Run(1f);
        foreach (var drop in DropItem.GetDropItems().ToList())
            drop.Object.Destroy();
        game.StandAt(new Vector3(6f, 0f, 37f));
        DropGold(new Vector3(8f, 0f, 42f)); // 5.4 m away, behind a wall
        var next = DropGold(new Vector3(1f, 0f, 33f)); // 6.4 m away
        game.Run(1f);
        Assert.Equal(next, Scene.Get<ArrivalPointer>().Target);

        static Transform DropGold(Vector3 place)
        {
            var drop = DropItemManager.Spawn<DropItem>("DropItem_Treasure", place);
            drop.PlayDropAnimation(place);
            return drop.Transform;
        }
    }

    [Theory]
    [InlineData(100009, "Area0")]
    [InlineData(100009, "MillHill")] // has wolves of its own
    [InlineData(100014, "Area0")]
    public void A_tap_on_a_daily_mission_leads_to_whom_it_names(int mission, string areaKey)
    {
        using var game = MissionScene.Play(20);
        game.GoTo(areaKey);
        SaveHandler.RemoveAll<DailyMissionSaveData>();
        DailyMissionSaveData.CreateNewDailyMissionSave(mission);
        game.Run(1f);
        game.Get<DailyMissionManager>().Get<PopUpUIHandler>().OpenPopUpView();
        game.Run(0.5f);

        game.Tap("Missions/Daily_" + mission);
        game.Run(1f);

        Assert.Null(Scene.Find<DailyMissionView>());
        var place = GpsManager.Instance!.GuidancePoint!.Object;
        Assert.True(place.Find<EnemySpawnPoint_ProjectBase>()?.SpawnsEnemy("Wolf") ?? place.Name == "post office", place.Name);
    }

    private static void TapPoster(GameHost game, string foe)
    {
        game.Get<MainObjectiveFeature>().HandleMenuButtonClicked();
        game.Run(0.5f);
        game.Get<MainObjectiveView>().Wall.Reveal(Scene.FindAll<MainObjectiveCardView>().Single(card => card.Foe.Key == foe).Box);
        game.Run(0.5f);
        game.Tap("Posters/" + foe);
    }
}
