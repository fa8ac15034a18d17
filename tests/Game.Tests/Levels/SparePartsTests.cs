using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Ui;
using Velmoor.Game.Analytics;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.KeyDungeon;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Props.Portals;
using Velmoor.Game.Levels.Props.Visuals;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;
using static Velmoor.Game.Tests.Levels.Travel;

namespace Velmoor.Game.Tests.Levels;

public class SparePartsTests
{
    [Theory]
    [InlineData(0f, 30)]
    [InlineData(0.5f, 30)]
    [InlineData(2f, 30)]
    [InlineData(0.5f, 1)]
    public void A_generated_path_reaches_the_last_row_and_replaces_the_one_before(float complexity, int rows)
    {
        using var game = new GameHost();
        var tiles = new SceneObject("Tiles");
        var tile = Template.Named("Prop/Crate");
        var generator = tiles.Add(new LevelGenerator { TileTemplate = tile, BlockContainer = tiles, Complexity = complexity, GridZ = rows });

        generator.GenerateLevel();
        generator.GenerateLevel();
        game.Step();

        Assert.Equal(Enumerable.Range(0, rows), generator.MainPath.Select(cell => cell.Z).Distinct());
        Assert.Equal(generator.MainPath.Count, tiles.Children.Count);
    }

    [Fact]
    public void Batching_counts_the_copies_that_show_and_turns_those_of_a_fixed_yaw_at_once()
    {
        using var game = new GameHost();
        var area = new SceneObject("Area");
        area.Transform.Rotation = Angle.AroundUp(40f);
        var crates = Enumerable.Range(0, 3).Select(_ => area.AddChild("Crate", new Model { Recipe = "Crate" }).Object).ToList();
        crates[0].Add(new MapVisual_SetRotationToFaceCamera { YRotation = 90f });
        crates[1].Active = false;

        var tools = area.Add(new AreaModelBatchTools { Batches = ["Crate"] });

        Assert.True(Vector3.Distance(Vector3.UnitX, crates[0].Transform.Forward) < 0.001f);
        Assert.Equal(2, tools.Rebuild());
    }

    [Fact]
    public void Decorations_take_their_turn_and_size_whatever_their_parent_does()
    {
        using var game = new GameHost();
        var area = new SceneObject("Area");
        area.Transform.Rotation = Angle.AroundUp(40f);
        var lined = area.AddChild("Lined", new MapVisual_SetRotationToZero()).Transform;
        var varied = area.AddChild("Varied", new MapVisual_RandomTransform { RandomRotation = new(90f), RandomScale = new(1.5f) }).Transform;
        varied.LocalScale = new Vector3(2f, 1f, 1f);

        game.Step();

        Assert.True(Vector3.Distance(Vector3.UnitZ, lined.Forward) + Vector3.Distance(Vector3.UnitX, varied.Forward) < 0.001f);
        Assert.Equal(new Vector3(3f), varied.LocalScale);
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 2)]
    public void A_tracker_reports_two_visits_once_unless_it_repeats(bool repeats, int reports)
    {
        using var game = MissionScene.Play(20);
        game.GoTo("Area0");
        var spot = Place("jetty").Transform.Position;
        var tracker = Template.Named(nameof(GATracker)).Instantiate(spot, parent: Level.LevelContainer).Get<GATracker>();
        tracker.EventName = "Jetty";
        tracker.Repeatable = repeats;

        for (var visit = 0; visit < 2; visit++)
        {
            game.StandAt(spot);
            game.StandAt(Place("waystone").Transform.Position);
        }

        Assert.Equal(reports, SaveHandler.GetWithKey<GARecordSaveData>("Jetty")!.triggerTimes);
    }

    [Theory]
    [InlineData(PortalType.Act, true)]
    [InlineData(PortalType.End, false)] // the next tier is not open
    public void A_portal_home_takes_who_waits_two_seconds_in_it(PortalType type, bool opensAct)
    {
        using var game = MissionScene.Play(20);
        game.GoTo("MillHill");
        Template.Named(nameof(ReturnHomePortal)).Instantiate(Hero.Transform.Position, parent: Level.LevelContainer)
            .Get<ReturnHomePortal>().SetPortalType(type);

        game.Run(seconds: 1.8f);
        Assert.Equal("MillHill", AreaKey);
        game.Run(seconds: 0.6f);

        Assert.Equal(("Area0", 0, opensAct), (AreaKey, Level.CurrentTier, LevelSaveData.HaveArea(0, 1, "Home")));
    }

    [Fact]
    public void The_buttons_of_a_test_scene_call_the_marked_methods()
    {
        using var game = new GameHost();
        Scene.Load("level-generator");
        game.Step();
        var generator = Scene.Get<LevelGenerator>();

        game.Tap("Buttons/GenerateBranches");

        Assert.True(generator.BlockContainer.Children.Count > generator.MainPath.Count);
    }

    [Theory]
    [InlineData(false, 0)]
    [InlineData(true, 1)]
    public void The_key_is_spent_only_on_an_area_that_comes(bool isOvertaken, int keysLeft)
    {
        using var game = MissionScene.Play(20);
        var keys = CurrencySaveData.GetCurrencySave(CurrencyType.EndlessDungeonPremiumKey);
        keys.ChangeAmount(1 - keys.amount);
        var view = UIController.PopupUI(Template.Named(nameof(KeyDungeonEntranceView)), UILayers.Screens)!.Get<KeyDungeonEntranceView>();
        view.Bind(AreaData.Find("ClankMarket")!);

        view.PurchaseButton.OnClick.Invoke();
        if (isOvertaken)
            LevelManager.Instance!.BuildArea(AreaData.Find("Area0"));
        game.Run(4f);

        Assert.Equal(isOvertaken ? "Area0" : "ClankMarket", LevelManager.Instance!.CurrentAreaData!.Key);
        Assert.Equal(keysLeft, Wallet.Amount(CurrencyType.EndlessDungeonPremiumKey));
    }
}
