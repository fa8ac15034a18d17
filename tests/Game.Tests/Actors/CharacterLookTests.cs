using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing.Materials;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Ui;
using Velmoor.Engine.Windows;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Bars;
using Velmoor.Game.Actors.Cameras;
using Velmoor.Game.Actors.Views;
using Velmoor.Game.DevTools;
using static Velmoor.Game.Tests.Actors.EnemyTests;

namespace Velmoor.Game.Tests.Actors;

public sealed class CharacterLookTests : IDisposable
{
    private readonly GameHost _game = new();

    public CharacterLookTests() => Arena.Open();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_bar_shows_with_the_first_wound_and_its_trail_follows_late()
    {
        var wolf = Arena.AddFoe();
        var body = wolf.ClonedStatsBar!.Body;
        Assert.False(body.Object.ActiveInHierarchy);

        Hit(wolf, 17);
        _game.Run(seconds: 0.2f);
        Assert.Equal((true, 0.5f, 1f), (body.Object.ActiveInHierarchy, body.Health.Fill.Amount, body.Trail.Fill.Amount));
        _game.Run(seconds: 0.3f);
        Assert.Equal(0.5f, body.Trail.Fill.Amount);

        Hit(wolf, 1000);
        Assert.False(body.Object.ActiveInHierarchy);
    }

    [Fact]
    public void Menus_are_away_until_the_last_boss_has_fallen()
    {
        var menus = new SceneObject("Menus").Add(new Box());
        var button = menus.Object.AddChild("Shop", new CanvasGroup());
        var changes = 0;
        StatsBarBoss.BindMenuButtons(menus);
        StatsBarBoss.BossFightVisibilityChanged += () => changes++;
        var (first, second) = (Arena.AddFoe("Gulp"), Arena.AddFoe("Tollmaster"));

        Hit(first, 1_000_000);
        Assert.Equal((0f, 1), (button.Alpha, changes));
        Hit(second, 1_000_000);
        Assert.Equal((1f, 2), (button.Alpha, changes));
    }

    [Theory]
    [InlineData(0f, 4f, false)] // behind him
    [InlineData(0f, -1f, true)]
    [InlineData(4f, -1f, false)] // beside him
    [InlineData(0f, 1f, false)]
    public void A_foe_before_the_hero_wears_its_bar_at_its_feet(float x, float z, bool isAtFeet)
    {
        Arena.AddHero();
        var wolf = Arena.AddFoe(at: new Vector3(x, 0f, z), level: 50);
        Hit(wolf, 1);
        _game.Run(seconds: 0.3f);

        var camera = CameraController.Instance!.MainCamera;
        var feet = camera.WorldToScreen(wolf.Transform.Position).Y;
        Assert.Equal(isAtFeet, wolf.ClonedStatsBar!.Transform.Position.Y < feet);
    }

    [Theory]
    [InlineData("OddSock", 0.7f, 0.2f, true)] // its bar is as high as his face
    [InlineData("Wolf", 0f, 4f, false)]
    public void A_bar_that_lies_on_the_hero_is_pale(string key, float x, float z, bool isPale)
    {
        Arena.AddHero();
        var foe = Arena.AddFoe(key, new Vector3(x, 0f, z), level: 50);
        Hit(foe, 1);
        _game.Run(seconds: 0.3f);

        Assert.Equal(isPale, foe.ClonedStatsBar!.Get<FoeBarFollower>().Bar.Alpha < 0.5f);
    }

    [Theory]
    [InlineData(3, true)]
    [InlineData(4, false)]
    public void A_pack_does_not_show_its_gold(int wounded, bool showsGold)
    {
        var wolves = Enumerable.Range(0, 5).Select(i => Arena.AddFoe(at: Vector3.UnitX * i * 2f, level: 50)).ToList();
        wolves.Take(wounded).ToList().ForEach(static wolf => Hit(wolf, 1));

        Assert.Equal(showsGold, ((StatsBar_Enemy)wolves[0].ClonedStatsBar!).GoldEarnText.Text.Length > 0);
        wolves[1].KillGameActor(null);
        Assert.NotEmpty(((StatsBar_Enemy)wolves[0].ClonedStatsBar!).GoldEarnText.Text);
    }

    [Fact]
    public void Gold_gives_way_where_two_figures_would_read_as_one()
    {
        Arena.AddHero();
        var wolves = new[] { 0f, 4f }.Select(static x => Arena.AddFoe(at: new Vector3(x, 0f, 5f), level: 50)).ToList();
        wolves.ForEach(static wolf => Hit(wolf, 1));
        _game.Step();
        Assert.Equal(2, CountGold());

        wolves[1].WarpTo(wolves[0].Transform.Position);
        _game.Step();
        Assert.Equal(1, CountGold());

        int CountGold() => wolves.Count(static wolf => ((StatsBar_Enemy)wolf.ClonedStatsBar!).GoldEarnText.ActiveAndEnabled);
    }

    [Theory]
    [InlineData(0.9f, 0f, 0f)]
    [InlineData(0.45f, 0.1f, 0.3f)]
    [InlineData(0.1f, 0.7f, 0.9f)]
    public void The_less_the_hero_has_left_the_deeper_the_edges_breathe_red(float health, float least, float most)
    {
        var hero = Arena.AddHero();
        var cover = _game.Get<HeroHurtView>().CanvasGroup;

        Hit(hero, (int)(hero.GetMaxHealth() * (1f - health)));
        Assert.InRange(Deepest(), least, most);
        _game.Run(seconds: 5f); // without another wound
        Assert.InRange(Deepest(), least / 3f, most / 2f);

        hero.SetHealthByRatio(100);
        _game.Run(seconds: 2f);
        Assert.Equal(0f, cover.Alpha);

        float Deepest()
        {
            var deepest = 0f;
            for (var i = 0; i < 14; i++)
            {
                _game.Run(seconds: 0.1f);
                deepest = MathF.Max(deepest, cover.Alpha);
            }

            return deepest;
        }
    }

    [Fact]
    public void A_wound_at_the_end_of_a_red_breath_shows_in_the_next()
    {
        var hero = Arena.AddHero();
        Hit(hero, (int)(hero.GetMaxHealth() * 0.9f));
        _game.Run(seconds: 1.2f);
        Hit(hero, 1);
        _game.Run(seconds: 0.7f);
        Assert.InRange(_game.Get<HeroHurtView>().CanvasGroup.Alpha, 0.7f, 0.9f);
    }

    [Fact]
    public void The_newest_of_poison_and_fire_gives_the_color()
    {
        var wolf = Arena.AddFoe(level: 50);
        var colors = wolf.View.Get<StatusEffectView>();
        _game.Step();

        Catch("Poison");
        Catch("Ignite");
        Assert.Equal(colors.IgnitedColor, Tint());
        wolf.RemoveStatus("Ignite");
        Assert.Equal(colors.PoisonColor, Tint());
        wolf.RemoveStatus("Poison");
        Assert.Equal(default, Tint());

        void Catch(string status)
        {
            wolf.GrantBuff(status, wolf);
            _game.Run(seconds: 1.1f);
        }

        Color Tint() => wolf.View.GetRendererPropertyBlock(wolf.View.Renderers[0])!.GetColor(MaterialProperty.MatCapColor);
    }

    [Fact]
    public void Speed_modifiers_multiply_and_a_pause_ends_by_itself()
    {
        var wolf = Arena.AddFoe();
        var half = new AnimationSpeedModifier { value = 50f };
        wolf.AddAnimationSpeedMultiplier(half);
        wolf.AddAnimationSpeedMultiplier(half);
        wolf.AddAnimationSpeedMultiplier(new AnimationSpeedModifier { value = 150f });

        wolf.AnimationPause();
        Assert.Equal(0f, wolf.animator.GetFloat("AnimSpeed"));
        _game.Run(seconds: 0.4f);
        Assert.Equal(0.75f, wolf.animator.GetFloat("AnimSpeed"));
    }

    [Fact]
    public void The_camera_comes_to_rest_after_pulses_that_overlap()
    {
        var camera = CameraController.Instance!;
        var resting = camera.MainCamera.FieldOfView;

        camera.LerpCameraFOV(20f, 1f);
        _game.Run(seconds: 0.5f);
        Assert.Equal(20f, camera.MainCamera.FieldOfView, 1f);
        camera.LerpCameraFOV(25f, 1f);
        _game.Run(seconds: 1.1f);

        Assert.Equal(resting, camera.MainCamera.FieldOfView);
    }

    [Fact]
    public void A_wide_window_shows_the_hero_from_near_until_a_boss_needs_the_room()
    {
        var camera = CameraController.Instance!;
        var upright = camera.DefaultWorldViewFOV;
        Screen.Resize(1280, 720);
        _game.Run(seconds: 2f);
        Assert.InRange(camera.MainCamera.FieldOfView, 30f, upright - 4f);

        var boss = Arena.AddFoe("Gulp");
        _game.Run(seconds: 2f);
        Assert.Equal(upright, camera.MainCamera.FieldOfView);

        boss.KillGameActor(null);
        _game.Run(Boss.FallSeconds);
        Assert.Equal(upright, camera.MainCamera.FieldOfView);
    }

    [Fact]
    public void An_upright_window_shows_a_boss_whom_a_staff_reaches_until_he_has_fallen()
    {
        var camera = CameraController.Instance!.MainCamera;
        var hero = Arena.AddHero();
        var boss = Arena.AddFoe("Gulp", Vector3.UnitX * 20f);
        _game.Run(seconds: 1.5f);
        Assert.Equal(Screen.Width / 2f, ScreenX(hero), 5f); // whoever flees so far sees what lies ahead

        boss.WarpTo(Vector3.UnitX * 7f);
        _game.Run(seconds: 0.1f);
        Assert.True(ScreenX(boss) > Screen.Width);

        _game.Run(seconds: 1.5f);
        Assert.InRange(ScreenX(boss), 0f, Screen.Width);

        boss.KillGameActor(null);
        _game.Run(Boss.FallSeconds);
        Assert.InRange(ScreenX(boss), 0f, Screen.Width);

        float ScreenX(CharacterActor actor) => camera.WorldToScreen(actor.Transform.Position).X;
    }

    [Fact]
    public void The_camera_pulses_at_the_entrance_of_a_boss()
    {
        var camera = CameraController.Instance!;
        Arena.AddHero();

        Arena.AddFoe("Gulp", Vector3.UnitZ * 8f).SetToAlert(invokeOthers: false);

        _game.RunUntil(() => camera.MainCamera.FieldOfView < camera.DefaultWorldViewFOV - 1f, withinSeconds: 3f);
    }

    [Fact]
    public void The_foreground_is_hidden_while_it_covers_the_hero()
    {
        var hero = Arena.AddHero();
        var wall = new SceneObject("Wall") { Layer = Layers.Named("Foreground") };
        wall.Transform.Position = new Vector3(0f, 2f, -2f);
        wall.Add(new BoxCollider { Size = new Vector3(3f, 4f, 1f) });
        var model = wall.Add(new Model { Recipe = "Boulder" });

        _game.Run(seconds: 0.3f);
        Assert.False(model.Enabled);
        hero.WarpTo(new Vector3(10f, 0f, 0f));
        _game.Run(seconds: 1f);
        Assert.True(model.Enabled);
    }
}
