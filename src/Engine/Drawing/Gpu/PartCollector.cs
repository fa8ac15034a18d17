using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Drawing.Materials;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Drawing.Shapes;
using Velmoor.Engine.Scenes;
using Velmoor.Engine.Timing;

namespace Velmoor.Engine.Drawing.Gpu;

/// <summary>Turns everything solid that a camera sees into instances for the painter.</summary>
internal sealed class PartCollector(Painter painter)
{
    private const float BodyDetail = 1.7f; // players look at people more closely than at grass
    private const float TallestWithContour = 2.4f; // metres; giants need none, and it would fill the hole through which the hero is seen
    private const float SmallestWithContour = 0.18f; // metres of a part: eyes and buttons lie inside
    private const float SmallestInBackground = 0.8f; // metres of a part: grass and berries are lost in the haze
    private const float BackgroundDetail = 0.6f;
    private const int MostBones = 64;
    private const byte PeopleRim = 160;
    private const byte ShotRim = 110; // more than 102 keeps its colours, more than 127 is a body that may hide the hero
    private const byte PropRim = 90;
    private const byte Whole = 1; // never gives way: the odd ones
    private const byte OfGiant = 2;
    private const byte Soot = 105; // a body that is tinted black keeps as much of its paint, or it would be a hole in the picture

    private readonly Matrix4x4[] _bones = new Matrix4x4[MostBones];

    public int Count { get; set; }

    /// <summary>Whether small bodies get a line round them.</summary>
    public bool HasContours { get; set; }

    /// <summary>As <see cref="Cameras.Camera.Subject"/>: its own parts never give way.</summary>
    public SceneObject? Subject { get; set; }

    /// <summary>Metres from the eye at which scenery gets plainer.</summary>
    public float Background { get; set; } = float.PositiveInfinity;

    private float SmallestPixels => painter.IsFine ? 1.6f : 3f;

    public void Add(Model model, in View view, int pixels, float shadowReach)
    {
        var plan = model.Plan;
        var transform = model.Transform;
        var scale = transform.Scale.Y;
        var height = plan.Height * scale;
        var middle = transform.Position + Vector3.UnitY * (height * 0.5f);
        if (!view.Sees(middle, MathF.Max(plan.Reach * scale, height * 0.5f) + shadowReach))
            return;

        var metre = view.ShareOfHeight(middle, 1f) * pixels; // how many pixels a metre takes there
        var unit = metre * plan.Scale * scale; // and a unit of the recipe
        var world = Matrix4x4.CreateScale(plan.Scale) * transform.ToWorld;
        var placed = model.Rig is { } rig ? rig.Bones : plan.RestBones;
        for (var i = 0; i < placed.Length; i++)
            _bones[i] = placed[i] * world;

        ref readonly var effects = ref model.Effects;
        var shared = SharedLook(effects, model.Rig is not null ? PeopleRim : model.KeepsColours ? ShotRim : PropRim);
        var isSubject = Subject is not null && model.Object.IsWithin(Subject);
        var kit = isSubject ? painter.SubjectParts : painter.Parts;
        if (isSubject || (Subject is not null && model.StaysWhole))
            shared.Rim |= Whole;
        var isGiant = model.Rig is not null && plan.Height * LastingScale(transform) >= TallestWithContour;
        if (isGiant)
            shared.Rim |= OfGiant;
        var hasContour = HasContours && model.Rig is not null && !isGiant && effects.Fade == 0;
        var tint = new Color(Math.Max(effects.Tint.R, Soot), Math.Max(effects.Tint.G, Soot), Math.Max(effects.Tint.B, Soot));
        var isTinted = tint != Color.White;
        foreach (ref readonly var part in plan.Parts.AsSpan())
        {
            var length = part.Length * unit;
            if (length < SmallestPixels)
                continue;

            var level = LevelFor(length * BodyDetail);
            ref var instance = ref kit.Add(part.Shape, level);
            instance = shared;
            instance.Place(part.Place * _bones[part.Bone]);
            instance.Paint = (isTinted ? part.Paint * tint : part.Paint) with { A = part.Glow };
            instance.Sway = part.Sway;
            instance.Gloss = part.Gloss;
            if (effects.Outline > 0 || hasContour && length > metre * SmallestWithContour)
                kit.AddHull(part.Shape, level) = instance;
            Count++;
        }
    }

    public void Add(Surface surface, in View view)
    {
        if (!view.Sees(surface.Transform.Position, surface.Reach * surface.Transform.Scale.X) || surface.Mesh is not { } mesh)
            return;

        ref var instance = ref painter.Add(mesh, surface.Kind);
        instance = SharedLook(surface.Effects, rim: 0);
        instance.Place(surface.Transform.ToWorld);
        instance.Paint = surface.Effects.Tint with { A = 0 };
        instance.Gloss = surface.Kind == SurfaceKind.Water ? byte.MaxValue : (byte)surface.Grain;
        Count++;
    }

    public void Add(Scenery scenery, in View view, int pixels, float shadowReach)
    {
        var transform = scenery.Transform;
        if (!view.Sees(transform.Position, scenery.Reach + 1f))
            return;

        var world = transform.ToWorld;
        var shared = SharedLook(scenery.Effects, PropRim);
        foreach (ref readonly var still in scenery.Parts.AsSpan())
        {
            var at = Vector3.Transform(still.Place.Translation, world);
            var isFar = view.DepthOf(at) > Background;
            if (isFar && still.Length < SmallestInBackground)
                continue;
            if (!view.Sees(at, still.Length * 0.5f + MathF.Min(still.Length, shadowReach)))
                continue;
            var length = view.ShareOfHeight(at, still.Length) * pixels;
            if (length < SmallestPixels)
                continue;

            ref var instance = ref painter.Parts.Add(still.Look.Shape, LevelFor(isFar ? length * BackgroundDetail : length));
            instance = shared;
            instance.Place(still.Place * world);
            instance.Paint = still.Look.Paint with { A = still.Look.Glow };
            instance.Sway = still.Look.Sway;
            instance.Gloss = still.Look.Gloss;
            Count++;
        }
    }

    public void Add(Shards shards)
    {
        var shared = SharedLook(shards.Effects, PeopleRim);
        shared.Light = shared.Light with { A = (byte)(shards.Fade * 255f) };
        foreach (ref readonly var shard in shards.Parts)
        {
            ref var instance = ref painter.Parts.Add(shard.Part.Shape, level: 1);
            instance = shared;
            var place = shard.Shape * Matrix4x4.CreateFromQuaternion(shard.Turn);
            place.Translation = shard.At;
            instance.Place(place);
            instance.Paint = shard.Part.Paint with { A = shard.Part.Glow };
            instance.Gloss = shard.Part.Gloss;
            Count++;
        }
    }

    public void Add(ParticleSystem system)
    {
        var settings = system.Settings;
        var shared = SharedLook(system.Effects, PropRim);
        if (PartOf.IsOn(Subject, system.Object))
            shared.Rim |= Whole;
        foreach (ref readonly var particle in system.Live)
        {
            var share = particle.Age / particle.Life;
            var size = particle.StartSize * settings.GrownAt(share);
            var place = Matrix4x4.CreateScale(size) * Matrix4x4.CreateFromQuaternion(Angle.Rotation(particle.Rotation));
            place.Translation = system.ToWorld(particle.Position);

            ref var instance = ref painter.Parts.Add(settings.Shape, level: 2);
            instance = shared;
            instance.Place(place);
            instance.Paint = Color.Lerp(settings.From, settings.To, share) with { A = (byte)(settings.Adds * 255f) };
            Count++;
        }
    }

    private int LevelFor(float pixels) => painter.IsFine
        ? pixels switch { > 90f => 0, > 30f => 1, > 7f => 2, _ => ShapeKit.Speck }
        : pixels switch { > 260f => 0, > 90f => 1, > 17f => 2, _ => ShapeKit.Speck };

    /// <summary>That of whoever the body belongs to: the body itself is squashed for a moment by each hit.</summary>
    private static float LastingScale(Transform body) => (body.Object.Parent?.Transform ?? body).Scale.Y;

    /// <summary>What all parts of one thing have in common.</summary>
    private static PartInstance SharedLook(in SurfaceEffects effects, byte rim)
    {
        var overlay = effects.Overlay;
        if (effects.Warning > 0f)
        {
            var pulse = 0.75f + 0.25f * MathF.Sin(Time.Now * 22f);
            overlay = Color.Hex(0xFF3B1E).WithAlpha(effects.Warning * 0.6f * pulse);
        }

        return new PartInstance
        {
            Overlay = overlay,
            Light = effects.Light with { A = effects.Fade },
            Rim = rim,
            Outline = effects.Outline,
        };
    }
}
