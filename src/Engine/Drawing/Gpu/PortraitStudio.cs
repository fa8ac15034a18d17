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

    private static readonly Mood Light = new() { HazeStrength = 0f, SunDirection = new Vector3(0.5f, -0.7f, 0.8f), SkyStrength = 0.9f, BounceStrength = 0.6f };
    private static readonly Matrix4x4 Turn = Matrix4x4.CreateFromQuaternion(Angle.AroundUp(203f)); // faces us, and looks a little aside

    private readonly Painter _painter;

    internal PortraitStudio(Painter painter) => _painter = painter;

    internal SKImage Take(string person, int pixels)
    {
        var plan = RecipeBook.Plan(person, []);
        var bones = plan.Skeleton.Bones;
        var parts = plan.Parts.Where(part => !bones[part.Bone].Name.StartsWith("grip", StringComparison.Ordinal)).ToArray(); // weapons lie across the face
        var frame = FrameOf(plan, parts);
        var world = Turn * Matrix4x4.CreateTranslation(-frame.Center.X, -frame.Center.Y, 0f) * Matrix4x4.CreateScale(1f / frame.Width); // now a metre wide

        _painter.Clear();
        _painter.HasFilm = true;
        foreach (var part in parts)
        {
            ref var instance = ref _painter.Add(part.Shape, level: 0);
            instance = new PartInstance { Rim = 160, Gloss = part.Gloss, Paint = part.Paint with { A = part.Glow } };
            instance.Place(part.Place * plan.RestBones[part.Bone] * world);
        }

        using var target = new RenderTarget(pixels * Finer, pixels * Finer);
        var distance = 0.5f / MathF.Tan(FieldOfView * MathF.PI / 360f);
        _painter.Paint(new View(new Vector3(0f, 0f, -distance), Quaternion.Identity, FieldOfView, 1f), Light, 0f, (Vector3.Zero, 1.5f), target);
        return ReadBack(target);
    }

    /// <summary>A square around what is worth a picture: the head, and all that reaches up to its eyes or higher.</summary>
    private static Rect FrameOf(ModelPlan plan, ModelPart[] parts)
    {
        var areas = parts.Select(part => AreaOf(part.Place * plan.RestBones[part.Bone] * Turn)).ToArray();
        var head = plan.Skeleton.Find("head");
        var face = areas.Where((_, i) => plan.Skeleton.IsOn(parts[i].Bone, head)).ToArray(); // a carpet has none
        var seen = Around(areas);
        if (face.Length > 0)
        {
            var (eyes, chin) = (Around(face).Center.Y, Around(face).Y);
            seen = Around(face.Concat(areas.Where(area => area.Bottom >= eyes && area.Center.Y >= chin)));
        }

        var side = MathF.Max(seen.Width, seen.Height) * 1.1f;
        return new Rect(seen.Center.X - side * 0.5f, seen.Bottom - side * 0.96f, side, side); // room for the shoulders goes below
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
