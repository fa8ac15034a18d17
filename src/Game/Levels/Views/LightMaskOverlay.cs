using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Levels.Views;

/// <summary>Darkens the whole window but for the lights of its mask, as in a cave, and for one soft round hole, as around a button.</summary>
public sealed class LightMaskOverlay : Graphic
{
    private Hole? _hole;
    private int _maskVersion;

    public LightMaskOverlay() => Color = Color.Black;

    /// <summary>From 0 to 1.</summary>
    public float Opacity { get; set => Show(ref field, Math.Clamp(value, 0f, 1f)); } = 0.9f;

    /// <summary>Where light comes through. Who paints it anew calls <see cref="Apply"/>.</summary>
    public LightMask? MaskTexture { get; set => Show(ref field, value); }

    protected override void OnActivated()
    {
        base.OnActivated();
        Box.CoversWindow = true;
    }

    public void SetMaskOpacity(float opacity) => Opacity = opacity;

    public void Apply() => Show(ref _maskVersion, MaskTexture?.Version ?? 0);

    /// <summary>Opens the hole around a rectangle that is given in the units of another box.</summary>
    /// <param name="softness">How far beyond its radius the hole fades into the dark.</param>
    public void SetCircularCutout(Box coordinateSpace, Vector2 center, Vector2 size, float padding, float softness)
    {
        var middle = ToOwn(center);
        var across = Vector2.Distance(middle, ToOwn(center + Vector2.UnitX * size / 2f));
        var up = Vector2.Distance(middle, ToOwn(center + Vector2.UnitY * size / 2f));
        Open(new Hole(middle, MathF.Max(across, up) + MathF.Max(0f, padding), MathF.Max(0f, softness)));

        Vector2 ToOwn(Vector2 point) => coordinateSpace.Transform.PointToWorld(new Vector3(point, 0f)).AsVector2() / Canvas.PixelsPerUnit;
    }

    public void ClearCircularCutout() => Show(ref _hole, null);

    protected override void Draw(UiPainter painter, Vector2 size)
    {
        if (MaskTexture is { } mask)
        {
            DrawThrough(mask, painter, size);
            return;
        }

        var dark = Color.WithAlpha(Opacity);
        if (_hole is not { } hole)
        {
            painter.Image(Sprite.White, new Rect(0f, 0f, size.X, size.Y), dark);
            return;
        }

        var reach = MathF.Max(1f, hole.Radius + hole.Softness);
        var square = new Rect(hole.Center.X - reach, size.Y - hole.Center.Y - reach, 2f * reach, 2f * reach);
        painter.Hole(square, hole.Radius / reach, dark);
        Cover(0f, 0f, size.X, square.Y);
        Cover(0f, square.Bottom, size.X, size.Y - square.Bottom);
        Cover(0f, square.Y, square.X, square.Height);
        Cover(square.Right, square.Y, size.X - square.Right, square.Height);

        void Cover(float x, float y, float width, float height)
        {
            if (width > 0f && height > 0f)
                painter.Image(Sprite.White, new Rect(x, y, width, height), dark);
        }
    }

    private void DrawThrough(LightMask mask, UiPainter painter, Vector2 size)
    {
        var cell = size / LightMask.Cells;
        for (var row = 0; row < LightMask.Cells; row++)
        {
            for (var column = 0; column < LightMask.Cells; column++)
            {
                var shade = new Shade(Dark(column, row + 1), Dark(column + 1, row + 1), Dark(column, row), Dark(column + 1, row));
                painter.Image(Sprite.White, new Rect(column * cell.X, size.Y - (row + 1) * cell.Y, cell.X, cell.Y), shade);
            }
        }

        Color Dark(int column, int row)
        {
            var corner = new Vector2(column, row) * cell;
            var inHole = _hole is { } hole ? LightMask.Falloff(Vector2.Distance(corner, hole.Center), hole.Radius, hole.Softness) : 0f;
            return Color.WithAlpha(Opacity * (1f - mask[column, row]) * (1f - inHole));
        }
    }

    /// <summary>A hole that has hardly moved does not have the interface drawn anew.</summary>
    private void Open(Hole hole)
    {
        if (_hole is not { } old || Vector2.DistanceSquared(old.Center, hole.Center) >= 0.01f
            || MathF.Abs(old.Radius - hole.Radius) + MathF.Abs(old.Softness - hole.Softness) >= 0.01f)
        {
            Show(ref _hole, hole);
        }
    }

    /// <summary>In units of the interface, from the window's lower left corner.</summary>
    private readonly record struct Hole(Vector2 Center, float Radius, float Softness);
}
