using Raylib_cs;
using SkiaSharp;
using Velmoor.Engine.Animation;
using Velmoor.Engine.Drawing.Models;

namespace Velmoor.Engine.Drawing.Gpu;

/// <summary>Takes a picture of anybody who has a recipe, from near and see-through around, without bringing him into play.</summary>
public sealed class PortraitStudio
{
    private const int Finer = 2; // times as many pixels, so that its edges are smooth
    private const float FieldOfView = 8f; // from far away, so that noses don't grow
    private const float ShadowReach = 6f; // far more than is seen: a shadow map filled to its edges takes longest

    private static readonly SKColor Edge = new(0x2A, 0x1C, 0x24);
    private static readonly Mood Light =
        new() { HazeStrength = 0f, SunDirection = new Vector3(0.5f, -0.7f, 0.8f), SkyStrength = 0.9f, BounceStrength = 0.6f };
    private static readonly Matrix4x4 FromFront = Matrix4x4.CreateFromQuaternion(Angle.AroundUp(203f)); // looks a little aside
    private static readonly Matrix4x4 FromAbove = FromFront * Matrix4x4.CreateRotationX(-0.9f);

    private readonly Func<Painter> _getPainter;

    internal PortraitStudio(Func<Painter> getPainter) => _getPainter = getPainter;

    internal SKImage Take(string person, int pixels)
    {
        var plan = RecipeBook.Plan(person, []);
        var skeleton = plan.Skeleton;
        var head = skeleton.Find("head");
        // Weapons are left out: they would lie across the face.
        var parts = plan.Parts.Where(part => !skeleton.Bones[part.Bone].Name.StartsWith("grip", StringComparison.Ordinal)).ToArray();
        var hasFace = parts.Any(part => skeleton.IsOn(part.Bone, head)); // a carpet has none
        var turn = hasFace ? FromFront : FromAbove;
        var areas = parts.Select(part => (Area: AreaOf(part.Place * plan.RestBones[part.Bone] * turn), IsFace: skeleton.IsOn(part.Bone, head))).ToArray();
        var frame = hasFace ? Bust(areas) : Square(Around(areas.Select(part => part.Area)));
        var world = turn * Matrix4x4.CreateTranslation(-frame.Center.X, -frame.Center.Y, 0f) * Matrix4x4.CreateScale(1f / frame.Width); // now a metre wide

        var painter = _getPainter();
        painter.Clear();
        painter.HasFilm = true;
        painter.InSight = null;
        foreach (var part in parts)
        {
            ref var instance = ref painter.Parts.Add(part.Shape, level: 1);
            instance = new PartInstance { Rim = 160, Gloss = part.Gloss, Paint = part.Paint with { A = part.Glow } };
            instance.Place(part.Place * plan.RestBones[part.Bone] * world);
        }

        using var target = new RenderTarget(pixels * Finer, pixels * Finer);
        var distance = 0.5f / MathF.Tan(FieldOfView * MathF.PI / 360f);
        painter.Paint(new View(new Vector3(0f, 0f, -distance), Quaternion.Identity, FieldOfView, 1f), Light, 0f, (Vector3.Zero, ShadowReach), target);
        using var picture = ReadBack(target);
        return CutOut(picture, pixels);
    }

    /// <summary>A bust ends in an arc, and everybody has the dark line around that drawn icons have.</summary>
    private static SKImage CutOut(SKImage picture, int pixels)
    {
        var line = pixels / 40f;
        var box = new SKRect(line, line, pixels - line, pixels - line);
        var (upper, lower) = (SKPoint.Empty, new SKPoint(box.Width * 0.5f, box.Width * 0.5f));
        using var arc = new SKRoundRect();
        arc.SetRectRadii(box, [upper, upper, lower, lower]);
        using var paper = SKSurface.Create(new SKImageInfo(pixels, pixels, SKColorType.Rgba8888, SKAlphaType.Premul));
        paper.Canvas.Save();
        paper.Canvas.ClipRoundRect(arc, antialias: true);
        paper.Canvas.DrawImage(picture, box, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        paper.Canvas.Restore();

        using var bust = paper.Snapshot();
        using var dark = SKColorFilter.CreateBlendMode(Edge, SKBlendMode.SrcIn);
        using var edge = new SKPaint { ColorFilter = dark };
        for (var turn = 0f; turn < MathF.Tau; turn += MathF.Tau / 12f)
            paper.Canvas.DrawImage(bust, line * MathF.Cos(turn), line * MathF.Sin(turn), new SKSamplingOptions(SKFilterMode.Linear), edge);
        paper.Canvas.DrawImage(bust, 0f, 0f, SKSamplingOptions.Default);
        return paper.Snapshot();
    }

    /// <summary>The head and all that reaches up to its eyes or higher; what room is left goes to the shoulders.</summary>
    private static Rect Bust((Rect Area, bool IsFace)[] parts)
    {
        var face = Around(parts.Where(part => part.IsFace).Select(part => part.Area));
        var upper = parts.Where(part => part.IsFace || (part.Area.Bottom >= face.Center.Y && part.Area.Center.Y >= face.Y));
        var seen = Around(upper.Select(part => part.Area));
        var square = Square(seen);
        return square with { Y = seen.Bottom - square.Height * 0.96f };
    }

    private static Rect Square(Rect area)
    {
        var side = MathF.Max(area.Width, area.Height) * 1.1f;
        return new Rect(area.Center.X - side * 0.5f, area.Center.Y - side * 0.5f, side, side);
    }

    /// <summary>What a round part covers, seen from in front. Y goes up.</summary>
    private static Rect AreaOf(in Matrix4x4 place)
    {
        var size = new Vector2(new Vector3(place.M11, place.M21, place.M31).Length(), new Vector3(place.M12, place.M22, place.M32).Length());
        return new Rect(place.M41 - size.X * 0.5f, place.M42 - size.Y * 0.5f, size.X, size.Y);
    }

    private static Rect Around(IEnumerable<Rect> areas) => areas.Aggregate(static (all, area) =>
        Rect.Between(MathF.Min(all.X, area.X), MathF.Min(all.Y, area.Y), MathF.Max(all.Right, area.Right), MathF.Max(all.Bottom, area.Bottom)));

    private static unsafe SKImage ReadBack(RenderTarget target)
    {
        var image = Raylib.LoadImageFromTexture(target.Texture);
        Raylib.ImageFlipVertical(ref image); // the card counts its rows from below
        try
        {
            return SKImage.FromPixelCopy(new SKImageInfo(target.Width, target.Height, SKColorType.Rgba8888, SKAlphaType.Premul), (nint)image.Data);
        }
        finally
        {
            Raylib.UnloadImage(image);
        }
    }
}
