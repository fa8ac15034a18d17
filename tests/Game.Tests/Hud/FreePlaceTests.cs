using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Engine.Windows;
using Velmoor.Game.Actors;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.Autoplay;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Heroes;
using Velmoor.Game.Hud;
using Velmoor.Game.Items;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Props.Labels;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Levels.Spawns;
using Velmoor.Game.Missions.Views;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Following;
using static Velmoor.Game.Tests.Levels.Travel;

namespace Velmoor.Game.Tests.Hud;

public class FreePlaceTests
{
    [Theory]
    [InlineData("Area0", -7f, 28f)] // beside the post office: an arrow, a visitor's price and two who speak
    [InlineData("Area0", -4f, 28f)]
    [InlineData("Area0", 1f, 29f)] // at the well
    [InlineData("MillHill", 3f, 55f)] // the way leads west, past the hero's attack
    public void Speech_prices_arrow_and_the_heros_bar_keep_off_each_other(string area, float x, float z)
    {
        using var game = MissionScene.Play(area == "MillHill" ? 13 : 5);
        LevelManager.Instance!.BuildArea(GameDataManager.Instance.GetGameDataWithKey<AreaData>(area));
        game.Step();
        game.RunUntil(() => MissionScene.IsPlaying);
        PartyManager.Instance!.WarpPartyToPosition(new Vector3(x, 0f, z));
        foreach (var (width, height) in new[] { (1280, 720), (540, 960) })
        {
            Screen.Resize(width, height);
            game.Run(4f);
            var window = ScreenSpaceUIReferences.Instance!.MainCanvas;
            var words = Scene.FindAll<ScreenSpaceUIElement>().ConvertAll(thing => (thing.Object.Name, Area: thing.WordsIn(window)));
            words.RemoveAll(thing => thing.Area.Overlap(window.Rect).IsEmpty);
            Assert.True(words.Count > 2);
            Assert.Empty(
                from one in words.Index()
                from other in words.Skip(one.Index + 1)
                where !one.Item.Area.Grow(-3f).Overlap(other.Area).IsEmpty
                select $"{one.Item.Name} and {other.Name} at {width}x{height}");
        }
    }

    [Fact]
    public void The_missions_card_lets_a_boss_shine_through_who_stands_below_it()
    {
        using var game = MissionScene.Play(30);
        Screen.Resize(1152, 720);
        PartyManager.Instance!.WarpPartyToPosition(new Vector3(0f, 0f, 40f));
        PartyManager.Instance.LeaderHeroPlayer!.SetDamageImmunity(1000f);
        var card = game.Get<MainMissionPanel>().Get<CanvasGroup>();
        game.RunUntil(() => Scene.Find<Boss>() is not null);
        Assert.Equal((0.35f, 1f), (AlphaWithBossAt(-7f), AlphaWithBossAt(7f)));

        float AlphaWithBossAt(float x)
        {
            for (var i = 0; i < 120; i++)
            {
                game.Get<Boss>().WarpTo(new Vector3(x, 0f, 45f));
                game.Step();
            }

            return card.Alpha;
        }
    }

    [Fact]
    public void Buttons_of_an_upright_window_let_a_foe_shine_through_and_whoever_drags_from_them_walks()
    {
        using var game = MissionScene.Play(60);
        Screen.Resize(540, 960);
        game.GoTo("Area0");
        game.StandAt(new Vector3(-2f, 0f, 26f), seconds: 1f);
        var hero = PartyManager.Instance!.LeaderHeroPlayer!;
        var buttons = game.Get<MenuButtonsManager>().Features.Get<CanvasGroup>();
        Assert.Equal(1f, buttons.Alpha);
        var foe = EnemySpawnPoint.DynamicSpawnEnemy("Wolf", 1, hero.Transform.Position + new Vector3(4f, 0f, 1f))!;
        game.Run(0.5f);
        Assert.InRange(buttons.Alpha, 0f, 0.9f);
        foe.Object.Destroy();

        var (start, button) = (hero.Transform.Position, Taps.MiddleOf(buttons.Object.FindByName("More")!));
        Controls.Touch(button);
        game.Step();
        Controls.Move(button - Vector2.UnitX * 200f);
        game.Run(0.5f);
        Controls.Lift();
        game.Run(0.5f);

        Assert.InRange(hero.Transform.Position.X - start.X, -10f, -1f);
        Assert.False(UIController.HasOpenUI());
    }

    [Theory]
    [InlineData(1280, 720, "MainMissionPanel(Clone)", "CampBar", "Info")]
    [InlineData(540, 960, "MainMissionPanel(Clone)")]
    public void What_hides_a_foe_who_is_after_the_hero_becomes_pale(int width, int height, params string[] pieces)
    {
        using var game = MissionScene.Play(20);
        Screen.Resize(width, height);
        game.Run(1f);
        foreach (var piece in pieces.Select(static name => Scene.FindByName(name)!))
        {
            var foe = Arena.AddFoe("Wolf", Hero.Transform.Position);
            HoldBelow(game, piece, foe);
            Assert.Equal(1f, piece.Get<CanvasGroup>().Alpha);

            foe.SetToAlert(invokeOthers: false);
            HoldBelow(game, piece, foe);
            Assert.InRange(piece.Get<CanvasGroup>().Alpha, 0f, 0.9f);

            foe.Object.Destroy();
            game.Run(2f);
            Assert.Equal(1f, piece.Get<CanvasGroup>().Alpha);
        }
    }

    [Theory]
    [InlineData(1280, 720, false)]
    [InlineData(540, 960, true)]
    public void Buttons_at_the_side_of_an_upright_window_are_pale_while_the_hero_runs(int width, int height, bool isPale)
    {
        using var game = MissionScene.Play(20);
        Screen.Resize(width, height);
        game.Run(1f);
        var side = Scene.FindByName("Offers")!.Get<CanvasGroup>();

        Legs.Steer(Vector3.UnitX);
        game.Run(1f);
        Assert.Equal(isPale, side.Alpha < 0.5f);

        Legs.Steer(Vector3.Zero);
        game.Run(2.5f);
        Assert.Equal(1f, side.Alpha);
    }

    [Theory]
    [InlineData(1280, 720)]
    [InlineData(540, 960)]
    public void A_half_paid_gate_tells_its_price_to_whoever_stands_at_it(int width, int height)
    {
        using var game = MissionScene.Play(38);
        Screen.Resize(width, height);
        Own(CurrencyType.Gold, 300);
        PartyManager.Instance!.WarpPartyToPosition(new Vector3(2.8f, 0f, 82.6f));
        game.Run(3f);
        var window = ScreenSpaceUIReferences.Instance!.MainCanvas;
        var price = Scene.FindAll<MapPropLabel>().Single(static label => label.GetLabelText().Contains("300/"));
        Assert.Equal(price.WordsIn(window), price.WordsIn(window).Overlap(window.Rect));
    }

    /// <summary>Also where no way leads.</summary>
    private static void HoldBelow(GameHost game, SceneObject piece, Enemy foe)
    {
        var references = ScreenSpaceUIReferences.Instance!;
        var middle = Box.Of(piece).RectIn(references.MainCanvas).Center;
        var grid = from x in Enumerable.Range(-60, 121) from z in Enumerable.Range(-60, 121) select Hero.Transform.Position + new Vector3(x, 0f, z) / 2f;
        var place = grid.MinBy(place => Vector2.Distance(references.Locate(place)!.Value, middle));
        for (var frame = 0; frame < 15; frame++)
        {
            foe.Transform.Position = place;
            game.Step(1f / 30f);
        }
    }
}
