using Velmoor.Engine.Areas;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Drawing.Shapes;
using Velmoor.Engine.Scenes;
using Velmoor.Engine.Timing;

namespace Velmoor.Engine.Drawing.Gpu;

/// <summary>Turns particles, ribbons and marks on the ground into quads for the painter.</summary>
internal sealed class QuadCollector(Painter painter)
{
    private const float DepthOfAnOrder = 1000f; // a higher sorting order beats every distance
    private const float AboveGround = 0.04f;
    private const float AboveSlope = 0.12f; // it bulges between two heights, and treads stick out of it
    private const float LongestPiece = 1.5f; // metres of what lies on a slope
    private const float ClearRadius = 0.5f; // his face and his hands
    private const float FeetBehindMiddle = 0.6f; // seen from above they are farther away

    /// <summary>The ground on which all that is flat lies, unless it is level.</summary>
    public Relief? Relief { get; set; }

    /// <inheritdoc cref="Cameras.Camera.Subject"/>
    public SceneObject? Subject { get; set; }

    public void Add(Renderer renderer, in View view)
    {
        var tint = renderer.Effects.Tint.WithAlpha(1f - renderer.Effects.Fade / 255f);
        var depthBias = -renderer.SortingOrder * DepthOfAnOrder;
        switch (renderer)
        {
            case GroundMark mark:
                Add(mark, view, tint, depthBias);
                break;
            case ParticleSystem particles:
                Add(particles, view, tint, depthBias);
                break;
            case Trail trail:
                Add(trail, view, tint, depthBias);
                break;
            case Line line:
                Add(line, view, tint, depthBias);
                break;
            case Lightning lightning:
                Add(lightning, view, tint, depthBias);
                break;
        }
    }

    private void Add(GroundMark mark, in View view, Color tint, float depthBias)
    {
        var transform = mark.Transform;
        var ahead = transform.Forward.Flat().Normalized();
        var aside = new Vector3(ahead.Z, 0f, -ahead.X);
        var middle = OnGround(transform.Position);
        var radius = mark.Radius * transform.Scale.X;
        if (!view.Sees(middle, radius + mark.Width * transform.Scale.X))
            return;

        var color = mark.Color * tint;
        switch (mark.Form)
        {
            case MarkForm.Spot:
                Lay(painter.Marks, middle, aside * radius, ahead * radius, depthBias, new QuadLook(QuadForm.Spot, color));
                break;
            case MarkForm.Line:
                var half = mark.Width * transform.Scale.X * 0.5f;
                Lay(painter.Marks, middle + ahead * (radius * 0.5f), aside * half, ahead * (radius * 0.5f), depthBias,
                    new QuadLook(QuadForm.Line, color, Fill: mark.Fill, Metres: new Vector2(half, radius * 0.5f)));
                break;
            case MarkForm.Fan:
                Lay(painter.Marks, middle, aside * radius, ahead * radius, depthBias,
                    new QuadLook(QuadForm.Fan, color, Fill: mark.Fill, Metres: new Vector2(radius, mark.FanDegrees * 0.5f * Angle.ToRadians)));
                break;
            default:
                var edge = mark.Form == MarkForm.Ring ? 1f : 0.1f * (mark.Rims - 1);
                Lay(painter.Marks, middle, aside * radius, ahead * radius, depthBias,
                    new QuadLook(QuadForm.Circle, color, Fill: mark.Fill, Edge: edge, Metres: new Vector2(radius)));
                break;
        }
    }

    /// <summary>Whatever lies flat follows the ground piece by piece, or a slope would cover it.</summary>
    private void Lay(QuadBatch batch, Vector3 middle, Vector3 right, Vector3 up, float depth, in QuadLook look)
    {
        if (Relief is null)
        {
            batch.Add(middle, right, up, depth, look);
            return;
        }

        var pieces = new Vector2(MathF.Ceiling(2f * right.Length() / LongestPiece), MathF.Ceiling(2f * up.Length() / LongestPiece));
        for (var row = 0f; row < pieces.Y; row++)
        {
            for (var column = 0f; column < pieces.X; column++)
            {
                var from = new Vector2(column, row) / pieces * 2f - Vector2.One;
                var to = new Vector2(column + 1f, row + 1f) / pieces * 2f - Vector2.One;
                batch.Add(Corner(from.X, from.Y), Corner(to.X, from.Y), Corner(from.X, to.Y), Corner(to.X, to.Y), depth, look, from, to);
            }
        }

        Vector3 Corner(float x, float y) => OnGround(middle + right * x + up * y);
    }

    /// <summary>In a land with slopes what is flat lies on the ground, however high its object is.</summary>
    private Vector3 OnGround(Vector3 place) =>
        place with { Y = Relief is null ? place.Y + AboveGround : Relief.HeightAt(place.XZ()) + AboveSlope };

    private void Add(ParticleSystem system, in View view, Color tint, float depthBias)
    {
        var settings = system.Settings;
        var form = settings.Form switch
        {
            ParticleForm.Puff => QuadForm.Puff,
            ParticleForm.Spark => QuadForm.Spark,
            ParticleForm.Ring or ParticleForm.Wave => QuadForm.Ring,
            ParticleForm.Petal => QuadForm.Petal,
            _ => QuadForm.Glow,
        };
        var isFlat = settings.Form == ParticleForm.Wave; // it lies on the ground, and hides nobody
        var burnsOnSubject = settings.Loops && !isFlat && PartOf.IsOn(Subject, system.Object);
        var air = burnsOnSubject ? painter.OnSubject : painter.Air;
        foreach (ref readonly var particle in system.Live)
        {
            var share = particle.Age / particle.Life;
            var at = system.ToWorld(particle.Position);
            var half = particle.StartSize.X * 0.5f * settings.GrownAt(share);
            if (!view.Sees(at, half * 1.5f)) // to its corners
                continue;

            var (sin, cos) = MathF.SinCos(particle.Rotation.Z * Angle.ToRadians);
            var (sideways, upward) = isFlat ? (Vector3.UnitX, Vector3.UnitZ) : (view.Right, view.Up);
            var right = (sideways * cos + upward * sin) * half;
            var up = (upward * cos - sideways * sin) * half;
            var clearing = isFlat || settings.Loops ? 0f : Clearing(at, half, view); // what burns or bleeds is thrown all the time
            var color = (Color.Lerp(settings.From, settings.To, share) * tint).Faded(1f - clearing);
            var depth = Vector3.Dot(at - view.Eye, view.Forward) + depthBias;
            var look = new QuadLook(form, color, settings.Adds, Edge: 0.12f);
            if (isFlat)
                Lay(air, at, right, up, depth, look);
            else
                air.Add(at, right, up, depth, look);
        }
    }

    /// <summary>
    /// How much of a particle gives way to the hero behind it, as roofs and foes do: in a pack a dozen bursts would hide the ground
    /// round him, and the warnings there.
    /// </summary>
    private float Clearing(Vector3 at, float half, in View view)
    {
        if (painter.InSight is not { } hero)
            return 0f;

        var way = hero - view.Eye;
        var share = Vector3.Dot(at - view.Eye, way) / way.LengthSquared();
        if ((share - 1f) * way.Length() > FeetBehindMiddle)
            return 0f;
        var gap = ((at - view.Eye) / share - way).Length() - half;
        return 1f - Curves.SmoothStep(gap / ClearRadius);
    }

    private void Add(Trail trail, in View view, Color tint, float depthBias)
    {
        var color = trail.Color * tint;
        Vector3? joint = null; // each piece begins at the edge of the one before, or a curve would show gaps
        for (var i = 1; i < trail.Count; i++)
        {
            var (from, fromFresh) = trail[i - 1];
            var (to, toFresh) = trail[i];
            joint = AddRibbon(from, to, trail.Width * fromFresh, trail.Width * toFresh, color.Faded(fromFresh),
                color.Faded(toFresh), trail.Adds, view, depthBias, joint);
        }
    }

    private void Add(Line line, in View view, Color tint, float depthBias)
    {
        for (var i = 1; i < line.Points.Count; i++)
        {
            var begin = (i - 1f) / (line.Points.Count - 1);
            var end = (float)i / (line.Points.Count - 1);
            AddRibbon(line.Points[i - 1], line.Points[i], WidthAt(begin), WidthAt(end), ColorAt(begin), ColorAt(end), line.Adds, view, depthBias);
        }

        float WidthAt(float share) => line.StartWidth + (line.EndWidth - line.StartWidth) * share;
        Color ColorAt(float share) => Color.Lerp(line.StartColor, line.EndColor, share) * tint;
    }

    private void Add(Lightning lightning, in View view, Color tint, float depthBias)
    {
        const int Bends = 9;
        if (lightning.From is not { } from || lightning.To is not { } to)
            return;

        var beat = (int)(Time.Now * 20f); // it jumps, it does not flow
        var (start, end) = (from.Position, to.Position);
        var wild = MathF.Min(0.12f * Vector3.Distance(start, end), 0.5f) * lightning.LightningSize;
        var halo = lightning.Color.WithAlpha(0.35f) * tint;
        var before = start;
        for (var i = 1; i <= Bends; i++)
        {
            var at = Vector3.Lerp(start, end, (float)i / Bends);
            if (i < Bends)
                at += (view.Right * (Noise.Hash(beat, i, lightning.Id) - 0.5f) + view.Up * (Noise.Hash(beat, i + 50, lightning.Id) - 0.5f)) * 2f * wild;
            var width = 0.16f * lightning.LightningSize;
            AddRibbon(before, at, width * 2.6f, width * 2.6f, halo, halo, 1f, view, depthBias);
            AddRibbon(before, at, width, width, Color.White * tint, Color.White * tint, 0.6f, view, depthBias - 0.01f);
            before = at;
        }
    }

    /// <summary>Gives the way from its middle to its side.</summary>
    private Vector3 AddRibbon(
        Vector3 from, Vector3 to, float fromWidth, float toWidth, Color fromColor, Color toColor,
        float adds, in View view, float depthBias, Vector3? joint = null)
    {
        var side = Vector3.Cross(to - from, view.Eye - to).Normalized() * 0.5f;
        var depth = Vector3.Dot(to - view.Eye, view.Forward) + depthBias;
        var fromSide = joint ?? side;
        painter.Air.Add(from - fromSide * fromWidth, to - side * toWidth, from + fromSide * fromWidth, to + side * toWidth, depth,
            new QuadLook(QuadForm.Ribbon, fromColor, adds), fromColor, toColor);
        return side;
    }
}
