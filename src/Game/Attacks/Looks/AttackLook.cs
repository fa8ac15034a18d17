using System.Collections.Concurrent;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Attacks.Looks;

/// <summary>Each is a file in content/attack-looks. The first three fly, the others lie on the ground or play where they are put.</summary>
public enum LookFamily
{
    /// <summary>A prop that tumbles through the air.</summary>
    Thrown,

    /// <summary>A prop that flies point first.</summary>
    Arrow,

    /// <summary>A ball of light.</summary>
    Bolt,

    /// <summary>Bubbles for as long as it is there.</summary>
    Puddle,

    /// <summary>Runs outward once.</summary>
    ShockRing,

    /// <summary>Sweeps once across the front.</summary>
    SlashArc,

    /// <summary>Goes round for as long as it is there.</summary>
    Whirl,

    /// <summary>Rises once, where somebody is called or strengthened.</summary>
    Summoning,
}

/// <summary>How an attack looks: a family, painted in one colour, maybe with a prop. <c>./play --scene attack-looks</c> shows them.</summary>
/// <param name="Size">For what lies, its radius in metres. For what flies, 1 is the usual size.</param>
/// <param name="Prop">Any recipe, in place of the family's own. It is scaled to fit.</param>
public sealed record AttackLook(LookFamily Family, Color Colour, float Size = 1f, string Prop = "")
{
    [SharedByAllGames] private static readonly ConcurrentDictionary<AttackLook, Template> Effects = new();

    /// <summary>The look by itself, as a template. Equal looks share it, and so their pool.</summary>
    public Template Effect => Effects.GetOrAdd(this, static look => new Template($"Look/{look.Family}", root => look.AddTo(root)));

    /// <summary>Shows it once, facing as the rotation says.</summary>
    public SceneObject Play(Vector3 position, Quaternion? rotation = null, float seconds = 1.2f) =>
        PoolingSystem.PlayEffect(Effect, position, seconds, rotation);

    /// <summary>Builds it as a child of an object. It plays each time it comes into play.</summary>
    public SceneObject AddTo(SceneObject parent)
    {
        var design = LookDesign.Of(Family);
        var look = parent.AddChild("Look");
        if ((Prop.Length > 0 ? Prop : design.Prop) is { Length: > 0 } prop && design.PropSize > 0f)
            AddProp(look, prop, design);
        if (design.Ribbons is { } ribbons)
            AddRibbons(look, ribbons);
        var order = -design.Marks.Length; // each on top of the one before, and all below warnings
        foreach (var mark in design.Marks)
            look.Add(new GroundMark { Form = mark.Form, Radius = mark.Radius * Size, Color = mark.Colour ?? Paint(mark.Shade), SortingOrder = order++ });
        foreach (var particles in design.Particles)
            look.Add(new ParticleSystem { Settings = Fit(particles, design.Lies) });
        return look;
    }

    /// <summary>Middle grey is the colour itself; darker and lighter greys lead to black and to white.</summary>
    private Color Paint(Color shade)
    {
        var lightness = (shade.R - 128f) / 127f;
        return Color.Lerp(Colour, lightness < 0f ? Color.Black : Color.White, MathF.Min(MathF.Abs(lightness), 1f)) with { A = shade.A };
    }

    /// <summary>A wider puddle has more bubbles, not only larger ones.</summary>
    private ParticleSettings Fit(ParticleSettings particles, bool lies)
    {
        var isMany = lies && (particles.Burst > 1 || particles.Rate > 0f);
        var (count, grain) = isMany ? (Size, MathF.Sqrt(Size)) : (1f, Size);
        return particles with
        {
            From = Paint(particles.From),
            To = Paint(particles.To),
            Burst = (int)MathF.Ceiling(particles.Burst * count),
            Rate = particles.Rate * count,
            Size = particles.Size * grain,
            Speed = particles.Speed * grain,
            Room = particles.Room * Size,
            Circle = particles.Circle * Size,
        };
    }

    private void AddProp(SceneObject look, string recipe, LookDesign design)
    {
        var pivot = look.AddChild("Pivot");
        if (design.Tumble != Vector3.Zero)
            pivot.Add(new Spinner { DegreesPerSecond = design.Tumble });
        var model = pivot.AddChild("Prop", new Model { Recipe = recipe, KeepsColours = true });
        var scale = design.PropSize * Size / MathF.Max(model.Plan.Height, 2f * model.Plan.Reach);
        model.Transform.LocalScale = new Vector3(scale);
        model.Transform.LocalPosition = -Vector3.UnitY * (model.Plan.Height * scale / 2f);
    }

    private void AddRibbons(SceneObject look, LookRibbons ribbons)
    {
        var hub = look.AddChild("Ribbons");
        if (ribbons.DegreesPerSecond != 0f)
            hub.Add(new Spinner { DegreesPerSecond = Vector3.UnitY * ribbons.DegreesPerSecond, Seconds = ribbons.SweepSeconds });

        foreach (var ribbon in ribbons.Each)
        {
            var tip = hub.AddChild("Ribbon", new Trail
            {
                Color = Paint(ribbon.Shade),
                Width = ribbon.Width * MathF.Sqrt(Size),
                Seconds = ribbons.FadeSeconds,
                Adds = ribbons.Adds,
            });
            tip.Transform.LocalPosition = (ribbon.At * Size) with { Y = ribbon.At.Y };
        }
    }
}
