using QV.BuffViews;
using Velmoor.Engine;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Drawing.Shapes;
using Velmoor.Game.DevTools.Galleries;

namespace Velmoor.Game.DevTools.Labs;

/// <summary>The buffs of the lab, and what is seen of them.</summary>
internal static class Statuses
{
    private const string Visuals = "combat-lab/";

    private static readonly QvBuffData[] Rows =
    [
        new() { Key = "Ignite", Duration = 3f, TickInterval = 500, TickValue = "1.2", BoneTransform = "chest", StatusEffectColorHex = "#FF8A3C90", StatusEmissiveColorHex = "#4A1400", BuffStartVisualPrefabPath = Visuals + "Ignite" },
        new() { Key = "Poison", Duration = 3f, TickInterval = 500, TickValue = "2", BoneTransform = "chest", StatusEffectColorHex = "#7BC944B0", BuffStartVisualPrefabPath = Visuals + "Poison" },
        new() { Key = "Bleed", Duration = 4f, TickValue = "1", SecondaryValue = "0.4", BoneTransform = "chest", StatusEffectColorHex = "#D9432F80", BuffStartVisualPrefabPath = Visuals + "Bleed" },
        new() { Key = "Freeze", Duration = 2.2f, BoneTransform = "chest", StatusEffectColorHex = "#8FD8FF", StatusEmissiveColorHex = "#143C5A", BuffStartVisualPrefabPath = Visuals + "Freeze", BuffEndVisualPrefabPath = Visuals + "Thaw" },
        new() { Key = "Stun", Duration = 2.2f, BoneTransform = "head", BuffStartVisualPrefabPath = Visuals + "Stun" },
        new() { Key = "Shield", BoneTransform = "root", StatusEmissiveColorHex = "#0E2E5C", BuffStartVisualPrefabPath = Visuals + "Shield", BuffEndVisualPrefabPath = Visuals + "Crack" },
    ];

    private static readonly (string Name, ParticleSettings Settings)[] Particles =
    [
        ("Ignite", new()
        {
            Loops = true, Rate = 34f, Life = new(0.4f, 0.75f), Speed = new(0.9f, 1.7f), Size = new(0.3f, 0.52f), Room = new(0.36f, 0.25f, 0.36f),
            Gravity = -1.5f, Form = ParticleForm.Petal, From = Color.Hex(0xFFD24A), To = Color.Hex(0xFF4A1E), Adds = 0.25f,
        }),
        ("Poison", new()
        {
            Loops = true, Rate = 11f, Life = new(0.8f, 1.2f), Speed = new(0.8f, 1.3f), Size = new(0.1f, 0.22f), Room = new(0.4f, 0.3f, 0.4f),
            Form = ParticleForm.Solid, Shape = Shape.Ball, From = Color.Hex(0xA8E05A), To = Color.Hex(0x6FB33E), Grows = new(0.4f, 1f),
        }),
        ("Bleed", new()
        {
            Loops = true, Rate = 10f, Life = new(0.5f, 0.8f), Speed = new(0.8f, 1.5f), Size = new(0.06f, 0.11f), Spread = 75f, Room = new(0.3f, 0.2f, 0.3f),
            Gravity = 9f, Form = ParticleForm.Solid, Shape = Shape.Drop, From = Color.Hex(0xD9332F), To = Color.Hex(0xA01E22), Grows = new(1f, 0.7f),
        }),
        ("Freeze", new()
        {
            Loops = true, Rate = 14f, Life = new(0.6f, 1f), Speed = new(0.05f, 0.2f), Size = new(0.1f, 0.22f), Room = new(0.4f, 0.6f, 0.35f),
            Form = ParticleForm.Spark, From = Color.White, To = Color.Hex(0x9FE0FF), Adds = 0.6f,
        }),
        ("Thaw", Chips(Shape.Crystal, 0xBFEAFF)),
        ("Crack", Chips(Shape.Crystal, 0x5FB3F2)),
        ("Chips", Chips(Shape.Stone, 0xF6E6C2)),
        ("Clang", new()
        {
            Burst = 12, Life = new(0.15f, 0.3f), Speed = new(2f, 4f), Size = new(0.08f, 0.16f), Spread = 80f,
            Form = ParticleForm.Spark, From = Color.Hex(0xFFF0A0), To = Color.Hex(0xFFB03C), Adds = 1f,
        }),
    ];

    public static QvBuffData? Find(string key) => Array.Find(Rows, row => row.Key == key);

    /// <summary>One of the visuals that only burst: Chips, Clang.</summary>
    public static Template Burst(string name) => Template.Named(Visuals + name);

    private static ParticleSettings Chips(Shape shape, uint color) => new()
    {
        Burst = 9, Life = new(0.6f, 1f), Speed = new(1.5f, 3.2f), Size = new(0.07f, 0.15f), Spread = 70f, Spin = new(200f, 500f),
        Gravity = 9f, Form = ParticleForm.Solid, Shape = shape, From = Color.Hex(color), To = Color.Hex(color),
    };

    [TemplateFamily]
    private static IEnumerable<Template> AllVisuals() =>
        Particles.Select(visual => new Template(Visuals + visual.Name, root => Build(root, visual.Settings with { PlaysByItself = false })))
            .Append(new Template(Visuals + "Stun", BuildStars))
            .Append(new Template(Visuals + "Shield", root => root.Add(new GroundMark { Form = MarkForm.Ring, Radius = 0.8f, Color = Color.Hex(0x5FB3F2) })));

    private static void Build(SceneObject root, ParticleSettings settings) =>
        root.Add(new BuffVisual { BuffVfxList = [root.Add(new ParticleSystem { Settings = settings })] });

    /// <summary>Three stars that circle above the head.</summary>
    private static void BuildStars(SceneObject root)
    {
        var star = new ParticleSettings
        {
            Loops = true, Rate = 40f, Life = new(0.12f, 0.2f), Speed = Vector2.Zero, Size = new(0.3f, 0.4f),
            Form = ParticleForm.Spark, From = Color.Hex(0xFFF3A0), To = Color.Hex(0xFFC03C), Adds = 0.8f,
        };
        var wheel = root.AddChild("Wheel", new Turntable { DegreesASecond = 300f });
        wheel.Transform.LocalPosition = new Vector3(0f, 0.72f, 0f);
        var stars = new BuffVisual();
        for (var i = 0; i < 3; i++)
        {
            var place = wheel.Object.AddChild("Star", new ParticleSystem { Settings = star });
            place.Transform.LocalPosition = Vector3.Transform(new Vector3(0f, 0f, 0.42f), Angle.AroundUp(i * 120f));
            stars.BuffVfxList.Add(place);
        }

        root.Add(stars);
    }
}
