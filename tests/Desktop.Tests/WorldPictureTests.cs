using System.Numerics;
using SkiaSharp;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Drawing.Gpu;
using Velmoor.Engine.Drawing.Materials;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Pathfinding;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Engine.Windows;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Views;

namespace Velmoor.Desktop.Tests;

/// <summary>What a real window shows. Each thing must leave its mark in the middle of an empty picture.</summary>
[Collection("One window at a time")]
public sealed class WorldPictureTests : IDisposable
{
    private const int Side = 160;

    private static readonly (string Name, Action<SceneObject> Add)[] Things =
    [
        ("a body", thing => thing.Add(new Model { Recipe = "Wolf" })),
        ("a surface", thing => thing.Add(new Surface { Mesh = ShapeOf(2f), Kind = SurfaceKind.Standing })),
        ("a mark on the ground", thing => thing.Add(new GroundMark { Radius = 2f, Fill = 1f })),
        ("flat particles", thing => thing.Add(new ParticleSystem { Settings = new ParticleSettings { Burst = 9, Speed = Vector2.Zero, Size = new Vector2(2f), Form = ParticleForm.Puff } })),
        ("solid particles", thing => thing.Add(new ParticleSystem { Settings = new ParticleSettings { Burst = 9, Speed = Vector2.Zero, Size = new Vector2(1f), Form = ParticleForm.Solid } })),
        ("a line", thing => thing.Add(new Line { Points = [new Vector3(-3f, 0f, 0f), new Vector3(3f, 0f, 0f)], StartWidth = 1f, EndWidth = 1f })),
        ("particles on a screen", thing => thing.AddChild("Screen", new Canvas()).Object.AddChild("Puff", new ParticleSystem { Settings = new ParticleSettings { Burst = 1, Speed = Vector2.Zero, Size = new Vector2(3f), Form = ParticleForm.Puff } })),
        ("a portrait", thing => thing.AddChild("Screen", new Canvas()).Object.AddChild("Portrait", new Image { Sprite = Icons.Find("EnemyPortraits/Wolf") }).Filling(0f)),
    ];

    private static readonly Dictionary<string, Action<SceneObject>> Covers = new()
    {
        ["a roof"] = thing => thing.AddChild("Roof", new Surface { Mesh = ShapeOf(2f), Kind = SurfaceKind.Standing }).Transform.LocalPosition = new Vector3(0f, 2f, -1.2f),
        ["a puff"] = thing => thing.Add(new ParticleSystem { Settings = new ParticleSettings { Burst = 9, Speed = Vector2.Zero, Size = new Vector2(2f), Form = ParticleForm.Puff, At = Vector3.UnitY } }),
        ["a wave on the ground"] = thing => thing.Add(new ParticleSystem { Settings = new ParticleSettings { Burst = 9, Speed = Vector2.Zero, Size = new Vector2(2f), Form = ParticleForm.Wave, At = new Vector3(0.8f, 0.3f, 0f) } }),
    };

    /// <summary>Each covers the ground six metres ahead.</summary>
    private static readonly Dictionary<string, Action<SceneObject>> Flat = new()
    {
        ["a warning"] = thing => thing.Add(new GroundMark { Form = MarkForm.Line, Radius = 8f, Fill = 1f }),
        ["a wave on the ground"] = thing => thing.Add(new ParticleSystem { Settings = new ParticleSettings { Burst = 9, Speed = Vector2.Zero, Size = new Vector2(13.6f), Form = ParticleForm.Wave } }),
    };

    private GameWindow _window = new("Pictures", (Side, Side), isFine: false);
    private readonly string _file = Path.GetTempFileName() + ".png";

    public void Dispose()
    {
        _window.Dispose();
        File.Delete(_file);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Everything_that_can_be_seen_is_seen(bool isFine)
    {
        _window.Dispose();
        _window = new GameWindow("Pictures", (Side, Side), isFine);
        var empty = Middle(_ => { });
        foreach (var (name, add) in Things)
            Assert.True(Difference(Middle(add), empty) > 40, $"{name} does not show");

        var body = Middle(Things[0].Add);
        Assert.True(Difference(Middle(thing =>
        {
            Screen.RenderScale = 0.5f;
            Things[0].Add(thing);
        }), body) < 40, "a coarse picture shows something else");
        Assert.True(Difference(Middle(thing => thing.Add(Flashing("Wolf"))), body) > 40, "the flash of a hit does not show");
    }

    [Fact]
    public void A_screen_shows_what_a_second_camera_sees()
    {
        var picture = new CameraPicture(Side, Side);
        var seen = Middle(thing =>
        {
            thing.Add(new Model { Recipe = "Wolf" }).Object.Layer = 5;
            var camera = thing.AddChild("Portrait", new Camera { Picture = picture, CullingMask = 1 << 5 });
            camera.Transform.LocalPosition = new Vector3(0f, 0.5f, -2f);
            thing.AddChild("Screen", new Canvas()).Object.AddChild("Picture", new Image { Sprite = new CameraSprite(picture) }).Filling(0f);
        }, mask: 1);

        Assert.True(Difference(seen, Middle(_ => { })) > 40);
    }

    [Theory]
    [InlineData("a roof", true)]
    [InlineData("a puff", true)]
    [InlineData("a wave on the ground", false)]
    public void What_hides_somebody_gives_way(string cover, bool givesWay)
    {
        var (alone, empty) = (Middle(Covers[cover]), Middle(_ => { }));
        var seen = Middle(thing =>
        {
            Covers[cover](thing);
            Camera.Main!.Subject = thing;
        });

        Assert.True(Difference(alone, empty) > 40);
        Assert.Equal(givesWay, Difference(seen, alone) > 40);
    }

    [Fact]
    public void A_giant_opens_round_the_hero_also_while_a_hit_squashes_it()
    {
        var (open, closed) = (Giant(height: 1f, sightOf: 0.7f), Giant(height: 1f, sightOf: 9f));
        Assert.True(Difference(open, closed) > 40);
        Assert.True(Difference(open, Giant(height: 0.8f, sightOf: 0.7f)) < 40);

        SKColor Giant(float height, float sightOf) => Middle(thing =>
        {
            var body = People.AddBody(thing.AddChild("Body"), "Stamper").Transform;
            body.LocalPosition = Vector3.UnitZ * -0.9f;
            body.LocalScale = new Vector3(1f, height, 1f);
            Camera.Main!.Subject = new SceneObject("Hero");
            Camera.Main.Subject.Transform.Position = Vector3.UnitX * sightOf;
        });
    }

    [Theory]
    [InlineData("a warning")]
    [InlineData("a wave on the ground")]
    public void What_lies_flat_climbs_a_hill(string name)
    {
        Assert.True(Difference(Uphill(Flat[name]), Uphill(_ => { })) > 40);

        SKColor Uphill(Action<SceneObject> add) => Middle(thing =>
        {
            var hill = Template.Named("Area_MillHill").Instantiate(active: false);
            foreach (var part in hill.Children.Where(part => part.Name is not ("Ground" or "Land")).ToList())
                part.DestroyNow();
            hill.Active = true;
            var height = hill.FindAllInChildren<NavSurface>().Single().HeightAt;
            var (foot, slope) = (new Vector2(17f, 44.7f), new Vector2(12f, 48f)); // 1.3 m higher
            thing.Transform.Place(new Vector3(foot.X, height(foot), foot.Y), Angle.Look(new Vector3(slope.X - foot.X, 0f, slope.Y - foot.Y)));
            Camera.Main!.Transform.Position += new Vector3(slope.X, height(slope), slope.Y);
            add(thing);
        });
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Nothing_that_floats_covers_the_hero_but_what_burns_on_him(bool isFine)
    {
        _window.Dispose();
        _window = new GameWindow("Pictures", (Side, Side), isFine);
        var smoke = new ParticleSettings { Loops = true, Burst = 9, Speed = Vector2.Zero, Size = new Vector2(2f), Form = ParticleForm.Puff, At = Vector3.UnitY };
        var alone = Hero(_ => { });
        var besideFire = Hero(_ => new SceneObject("Fire").Add(new ParticleSystem { Settings = smoke }));
        var behindLine = Hero(_ => new SceneObject("Line").Add(new Line { Points = [new Vector3(-3f, 1f, 0f), new Vector3(3f, 1f, 0f)], StartWidth = 3f, EndWidth = 3f }));
        var onFire = Hero(hero => hero.Add(new ParticleSystem { Settings = smoke }));
        var ignited = Hero(hero => KivStatusFxAttachments.GetTarget(hero.Get<Model>(), target: null).Object.Add(new ParticleSystem { Settings = smoke }));

        Assert.True(Difference(besideFire, alone) < 40);
        Assert.True(Difference(behindLine, alone) < 40);
        Assert.True(Difference(onFire, alone) > 40);
        Assert.True(Difference(ignited, alone) > 40);

        SKColor Hero(Action<SceneObject> add) => Middle(hero =>
        {
            hero.Add(new Model { Recipe = "Wolf" });
            Camera.Main!.Subject = hero;
            add(hero);
        });
    }

    [Fact]
    public void Ground_gets_ready_before_the_camera_comes_to_it()
    {
        using var isMade = new ManualResetEventSlim();
        Middle(thing => thing.Add(new Surface
        {
            Reach = 1f,
            Make = () =>
            {
                isMade.Set();
                return ShapeOf(1f);
            },
        }).Transform.Position = new Vector3(9f, 0f, 0f));

        Assert.True(isMade.Wait(TimeSpan.FromMinutes(1), TestContext.Current.CancellationToken));
    }

    [Fact]
    public void The_first_picture_after_a_cover_waits_for_no_ground()
    {
        using var game = new GameHost(new GameOptions { Begin = _window.Equip });
        var eye = new SceneObject("Eye").Add<Camera>().Transform;
        eye.Place(new Vector3(0f, 9f, 0f), Angle.Look(-Vector3.UnitY));
        for (var i = 0; i < 40; i++)
            new SceneObject("Ground").Add(new Surface { Reach = 1f, Make = () => ShapeOf(1f) });
        var cover = new SceneObject("Cover").Add<WorldCover>();

        Assert.True(SpinWait.SpinUntil(() =>
        {
            _window.Show(game, seconds: 0.02f);
            return !WorldCover.IsGroundInTheMaking;
        }, TimeSpan.FromMinutes(1)));
        cover.Enabled = false;
        _window.Show(game, seconds: 0.02f);

        var (parts, _, loads) = game.FindSystem<WorldRenderer>()!.Drawn;
        Assert.Equal((40, 0), (parts, loads));
    }

    /// <summary>The colour in the middle of the picture of a thing that lies at the origin.</summary>
    private SKColor Middle(Action<SceneObject> add, int mask = Camera.EveryLayer)
    {
        using var game = new GameHost(new GameOptions { Begin = _window.Equip });
        var eye = new SceneObject("Eye").Add(new Camera { CullingMask = mask });
        eye.Transform.Place(new Vector3(0f, 5f, -3f), Angle.Look(new Vector3(0f, -5f, 3f)));
        add(new SceneObject("Thing"));
        _window.Show(game, seconds: 0.02f);
        _window.Show(game, seconds: 0.02f, _file);

        using var picture = SKBitmap.Decode(_file);
        return picture.GetPixel(picture.Width / 2, picture.Height / 2);
    }

    private static int Difference(SKColor a, SKColor b) => Math.Abs(a.Red - b.Red) + Math.Abs(a.Green - b.Green) + Math.Abs(a.Blue - b.Blue);

    private static Model Flashing(string recipe)
    {
        var model = new Model { Recipe = recipe };
        var flash = new PropertyBlock();
        flash.SetColor(MaterialProperty.EmissionColor, Color.White);
        model.SetPropertyBlock(flash);
        return model;
    }

    private static Engine.Drawing.Shapes.MeshData ShapeOf(float size) => new()
    {
        Positions = [new Vector3(-size, 0f, -size), new Vector3(0f, 0f, size), new Vector3(size, 0f, -size)],
        Normals = [Vector3.UnitY, Vector3.UnitY, Vector3.UnitY],
        Triangles = [0, 1, 2],
    };
}
