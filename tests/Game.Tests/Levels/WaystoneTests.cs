using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Engine.Windows;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Props.Labels;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Levels.Views;
using Velmoor.Game.Levels.WorldMap;
using Velmoor.Game.Missions.Views;
using Velmoor.Game.Ui;
using static Velmoor.Game.Tests.Levels.Travel;

namespace Velmoor.Game.Tests.Levels;

public class WaystoneTests
{
    private const string Map = "AreaSwitchController/Window/Halves/First/";

    [Theory]
    [InlineData(1, false, false)]
    [InlineData(8, false, true)]
    [InlineData(8, true, false)]
    public void A_waystone_saves_and_heals_and_later_its_ring_opens_the_map(int mission, bool isFighting, bool opensMap)
    {
        using var game = MissionScene.Play(mission);
        Hero.SetHealthByRatio(40);

        game.StandAt(Place("waystone").Transform.Position - Vector3.UnitZ * 1.9f); // at the ring's edge
        Assert.Equal((LevelManager.Instance!.CurrentAreaData!.Key, 1f), (PartySaveData.GetPartySaveData().LastWayStoneLocation, Hero.GetHealthRatio()));
        Assert.Equal([0], LevelSaveData.OfCurrentArea()!.ReachedWaystoneIndices);

        if (isFighting)
            Arena.AddFoe("Wolf", Hero.Transform.Position - Vector3.UnitZ * 6f).SetToAlert(invokeOthers: false); // out of his reach
        Controls.Touch(new Vector2(500f, 700f));
        game.Run(seconds: 0.3f);
        Controls.Lift();
        game.Run(seconds: 0.1f);
        Assert.Equal(opensMap, Scene.Find<AreaSwitchController>() is not null);
    }

    [Fact]
    public void Who_lets_go_because_somebody_speaks_opens_no_map()
    {
        using var game = MissionScene.Play(8);
        game.StandAt(Place("waystone").Transform.Position - Vector3.UnitZ * 1.2f);
        Controls.Touch(new Vector2(500f, 700f));
        game.Run(seconds: 0.05f);
        UIPauseManager.AcquirePause(Hero); // as a conversation does
        Controls.Lift();
        game.Run(seconds: 0.1f);

        Assert.Null(Scene.Find<AreaSwitchController>());
    }

    [Fact]
    public void The_map_stays_closed_while_a_waystone_ends_a_quest()
    {
        using var game = MissionScene.Play(16);
        game.GoTo("NorthernForest");
        Controls.Touch(new Vector2(500f, 700f));
        game.StandAt(Place("waystone").Transform.Position - Vector3.UnitZ * 1.2f, seconds: 0.3f);
        Assert.True(PopUPMenuUI_MissionObjectiveReached.IsOpen);

        Controls.Lift();
        game.Run(0.1f);
        Assert.Null(Scene.Find<AreaSwitchController>());
    }

    [Theory]
    [InlineData(42, "NorthernForest", "EarlyWinter")]
    [InlineData(95, "RustmawRoad", "Furnaces")]
    public void The_map_opens_where_hero_and_mission_are_both_seen_and_takes_no_hasty_press(int mission, string heroArea, string missionArea)
    {
        using var game = MissionScene.Play(mission);
        Screen.Resize(540, 960);
        game.GoTo(heroArea);
        game.Run(seconds: 0.7f); // the loading view fades
        AreaSwitchController.Open();
        game.Run(seconds: 0.1f);
        var seen = Scene.FindByName("Viewport")!.Get<Box>();
        var icons = Scene.FindAll<AreaSelectButton>().FindAll(icon => icon.SourceKey == heroArea || icon.SourceKey == missionArea);
        Assert.Equal(2, icons.Count);
        AssertSeen();

        game.TapAt(Taps.MiddleOf(icons.Find(icon => icon.SourceKey == heroArea)!.Object));
        game.Run(seconds: 0.2f);
        Assert.NotNull(Scene.Find<AreaSwitchController>());

        Screen.Resize(1152, 720);
        game.Run(seconds: 0.1f);
        Screen.Resize(540, 960);
        game.Run(seconds: 0.1f);
        AssertSeen();

        void AssertSeen() => Assert.All(
            [.. icons.Select(icon => icon.Plate.Box), .. icons.Select(icon => icon.Object.FindChild("Ribbon")!.Get<Box>())],
            part => Assert.Equal(part.RectIn(seen), part.RectIn(seen).Overlap(seen.Rect)));
    }

    [Fact]
    public void A_wide_map_shows_all_of_each_act_and_turns_with_the_window()
    {
        using var game = MissionScene.Play(299);
        Screen.Resize(1152, 720);
        game.Run(seconds: 0.7f); // the loading view fades
        AreaSwitchController.Open();
        game.Step();
        foreach (var act in LevelManager.Acts)
        {
            game.Get<AreaSwitchController>().SwitchAct(act);
            Assert.Equal((true, true), FitsIn());
        }

        Screen.Resize(540, 960);
        Assert.True(FitsIn().Across); // the road runs up

        (bool Across, bool Down) FitsIn()
        {
            game.Step();
            var seen = Scene.FindByName("Viewport")!.Get<Box>();
            var names = Scene.FindAll<AreaSelectButton>().ConvertAll(icon => icon.Object.FindChild("Ribbon")!.Get<Box>().RectIn(seen));
            Assert.True(names.Count > 4);
            return (names.TrueForAll(name => name.X >= seen.Rect.X && name.Right <= seen.Rect.Right),
                names.TrueForAll(name => name.Y >= seen.Rect.Y && name.Bottom <= seen.Rect.Bottom));
        }
    }

    [Fact]
    public void The_map_says_where_its_star_leads_when_the_missions_own_place_is_closed()
    {
        using var game = MissionScene.Play(233);
        game.GoTo("Area0");
        Assert.Equal("Pick a place whose waystone you have touched. The stone also heals you.", ReadAdvice());

        LevelSaveData.OfTier(1)!.GetCurrentActSaveData(2)!.AreaSaveDatas.RemoveAll(static area => area.Key == "ClankMarket");
        Assert.Equal("Pick the star, then walk on: Clank Market.", ReadAdvice());

        string ReadAdvice()
        {
            AreaSwitchController.Open();
            game.Step();
            var map = game.Get<AreaSwitchController>();
            map.CloseView();
            game.Run(0.5f);
            return map.Advice.Text;
        }
    }

    [Fact]
    public void A_ring_asks_to_let_go_only_while_something_is_held_and_that_would_open_it()
    {
        using var game = MissionScene.Play(8);
        game.StandAt(Place("waystone").Transform.Position - Vector3.UnitZ * 1.2f);
        Assert.False(AsksToLetGo());

        Controls.Touch(new Vector2(500f, 700f));
        game.Run(0.1f);
        Assert.True(AsksToLetGo());

        var wolf = Arena.AddFoe("Wolf", Hero.Transform.Position - Vector3.UnitZ * 6f);
        wolf.SetToAlert(invokeOthers: false);
        game.Run(0.1f);
        Assert.False(AsksToLetGo()); // the map stays closed for whoever is hunted

        wolf.KillGameActor(null);
        game.RunUntil(AsksToLetGo, withinSeconds: 5f);

        game.Focus(false); // another program has the keys
        game.Run(0.1f);
        Assert.False(AsksToLetGo());

        static bool AsksToLetGo() => Scene.FindAll<MapPropLabel>().Exists(static label => label.GetLabelText() == Translate.T("PortalHint_ReleaseToOpen"));
    }

    [Fact]
    public void The_map_refuses_what_was_not_reached_and_travels_to_another_tier()
    {
        using var game = MissionScene.Play(197);
        game.Run(seconds: 0.7f); // the loading view fades
        game.Tap("MenuButtons/Bar/Map");
        game.Run(seconds: 0.4f);
        Assert.Equal(1, Level.CurrentTier);

        game.Tap(Map + "Tiers/Hell");
        game.Tap(Map + "Acts/Act3");
        Assert.StartsWith("AreaView_Act1", ShownMap());

        game.Tap("Content/MillHill");
        Assert.Equal(Translate.T("HintMessage/AreaNotReached"), CommonSteps.Toast);
        game.Tap("Content/Cave_BossRoom");
        Assert.Equal(Translate.T("HintMessage/AreaWithoutWaystone"), CommonSteps.Toast);

        game.Tap(Map + "Tiers/Normal");
        Assert.StartsWith("AreaView_Act1", ShownMap()); // not where he was last in that tier
        game.Tap(Map + "Acts/Act2");
        game.Run(seconds: 0.1f);
        Assert.Equal(1, Level.CurrentTier); // only looking
        game.Tap("Content/LanternBog");
        game.Arrive();
        game.Run(seconds: 0.1f);

        Assert.Equal(("LanternBog", 0, "LanternBog"), (AreaKey, Level.CurrentTier, PartySaveData.GetPartySaveData().LastWayStoneLocation));
        Assert.False(UIController.HasOpenUI());

        static string ShownMap() => Scene.FindAll<AreaView>().Single(view => view.FindInParents<AreaSwitchController>() is not null).Object.Name;
    }
}
