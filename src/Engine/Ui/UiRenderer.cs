using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Drawing.Gpu;
using Velmoor.Engine.Scenes;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Windows;

namespace Velmoor.Engine.Ui;

/// <summary>Draws the interface over the world. Only a window adds it to a game. While nothing changes, it shows the same again.</summary>
public sealed class UiRenderer(PortraitStudio portraits) : EngineSystem
{
    private readonly UiPainter _painter = new(portraits);
    private int _drawn = -1;

    public override FramePhase Phase => FramePhase.Drawing;

    /// <summary>Nothing has changed since it was last drawn.</summary>
    internal bool IsStill => _drawn == Changes.Look;

    public override void Dispose() => _painter.Dispose();

    protected internal override void Step()
    {
        if (IsStill)
        {
            _painter.ShowAgain();
            return;
        }

        _painter.Begin(Screen.Size, Canvas.PixelsPerUnit);
        foreach (var canvas in Canvas.InPlay)
            Draw(canvas.Object, CanvasGroup.AlphaOver(canvas.Object.Parent), isTop: true);
        _painter.End();
        _drawn = Changes.Look; // after drawing: reading a place may have settled it
    }

    private void Draw(SceneObject thing, float alpha, bool isTop)
    {
        if (!thing.Active)
            return;
        var box = thing.Transform.Box;
        if (box is null)
        {
            DrawChildren(thing, alpha);
            return;
        }

        if (!isTop && box.Canvas is { IsGone: false })
            return; // has its own turn, or is switched off
        if (box.Fader is { Acts: true } group)
            alpha = (group.IgnoresParentGroups ? 1f : alpha) * group.Alpha;
        if (alpha <= 0f)
            return;

        var size = box.Size;
        var mask = box.Mask is { IsGone: false, Enabled: true } found ? found : null;
        DrawGraphics(thing, size, ToWindow(box, size), alpha);
        if (mask is not null)
        {
            _painter.Transform = ToWindow(box, size);
            var area = new Rect(0f, 0f, size.X, size.Y);
            if (mask.Shape is { } shape)
                _painter.PushMask(shape, area);
            else
                _painter.PushClip(area);
        }

        DrawChildren(thing, alpha);
        if (mask is not null)
            _painter.Pop();
    }

    private void DrawChildren(SceneObject thing, float alpha)
    {
        foreach (var child in thing.ChildList)
            Draw(child, alpha, isTop: false);
    }

    private void DrawGraphics(SceneObject thing, Vector2 size, in Matrix3x2 place, float alpha)
    {
        foreach (var component in thing.ComponentSpan)
        {
            _painter.Transform = place;
            _painter.Alpha = alpha;
            if (component is Graphic { Enabled: true } graphic)
                graphic.Draw(_painter, size);
            else if (component is ParticleSystem { Enabled: true, Count: > 0 } particles)
                ParticlePainter.Draw(particles, _painter, thing.Transform.Box!.Pivot * size);
        }
    }

    /// <summary>From a box's upper left corner, y down, to the window's.</summary>
    private static Matrix3x2 ToWindow(Box box, Vector2 size)
    {
        if (box.CoversWindow)
            return Matrix3x2.CreateScale(Canvas.PixelsPerUnit); // also while a window around it moves
        var place = box.Transform;
        var right = place.DirectionToWorld(new Vector3(place.Scale.X, 0f, 0f));
        var up = place.DirectionToWorld(new Vector3(0f, place.Scale.Y, 0f));
        var corner = place.Position - right * (box.Pivot.X * size.X) + up * ((1f - box.Pivot.Y) * size.Y);
        return new Matrix3x2(right.X, -right.Y, -up.X, up.Y, corner.X, Screen.Height - corner.Y);
    }
}
