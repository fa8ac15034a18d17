using Velmoor.Engine.Sprites;

namespace Velmoor.Engine.Ui;

/// <summary>A picture. Panels keep their corners when they are stretched.</summary>
public sealed class Image : Graphic, IContent
{
    private const float ShadowDepth = 0.05f;

    /// <summary>Null shows a plain area.</summary>
    public Sprite? Sprite { get; set => Ask(ref field, value); }

    /// <summary>Shows a part of it, as a bar or a clock does.</summary>
    public Fill Fill { get; set => Show(ref field, value); } = new(1f);

    /// <summary>Keeps the picture's own proportions, in the middle of the box.</summary>
    public bool KeepsAspect { get; set => Show(ref field, value); }

    /// <summary>Keeps the proportions and fills the box all the same: what reaches over is cut off.</summary>
    public bool CoversBox { get; set => Show(ref field, value); }

    /// <summary>A soft foot below the picture; clear for none.</summary>
    public Color Shadow { get; set => Show(ref field, value); } = Color.Clear;

    public Extent Width => ExtentOf(Sprite?.Size.X);

    public Extent HeightFor(float width) => ExtentOf(Sprite?.Size.Y);

    protected internal override void Draw(UiPainter painter, Vector2 size)
    {
        if (Color.A == 0 || Sprite == Sprite.None)
            return;
        var sprite = Sprite ?? Sprite.White;
        var area = new Rect(0f, 0f, size.X, size.Y);
        if (CoversBox)
            painter.PushClip(area);
        if (KeepsAspect || CoversBox)
        {
            var scale = size / sprite.Size;
            var shown = sprite.Size * (CoversBox ? MathF.Max(scale.X, scale.Y) : MathF.Min(scale.X, scale.Y));
            area = new Rect((size.X - shown.X) / 2f, (size.Y - shown.Y) / 2f, shown.X, shown.Y);
        }

        if (Shadow.A > 0)
            painter.Image(sprite, area with { Y = area.Y + area.Height * ShadowDepth }, Shadow);
        DrawFilled(painter, sprite, area);
        if (CoversBox)
            painter.Pop();
    }

    private void DrawFilled(UiPainter painter, Sprite sprite, Rect area)
    {
        if (Fill.Amount >= 1f)
        {
            painter.Image(sprite, area, Ink);
        }
        else if (sprite is PanelSprite && !Fill.IsRound) // keeps the corners of the whole
        {
            painter.PushClip(Fill.PartOf(area));
            painter.Image(sprite, area, Ink);
            painter.Pop();
        }
        else
        {
            painter.Image(sprite, area, Ink, Fill);
        }
    }

    private Extent ExtentOf(float? side) => Sprite is IconSprite or CameraSprite ? new Extent(0f, side ?? 0f) : default;
}
