using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Items.FlyOuts;

/// <summary>Moves icons across the screen, in real time, and keeps them for the next flight.</summary>
internal sealed class FlyingIcons(Box area)
{
    private const float LeastSide = 48f;
    private const float MostSide = 84f;
    private const float SidePerRadius = 0.5f; // a tight burst of large icons would hide whoever picks them up
    private const float ScatterSeconds = 0.5f;
    private const float HeroRadius = 75f;

    private readonly Queue<Image> _idle = new();

    public bool IsAnyInTheAir => _idle.Count < area.Object.Children.Count;

    /// <summary>Where a thing of the screen or of the world is seen in the area; null when it is not.</summary>
    public Vector2? Locate(Transform thing) => thing.Object.Find<Box>() is { } box ? Locate(box) : Locate(thing.Position);

    public Vector2? Locate(Vector3 point) =>
        Camera.Main?.WorldToScreen(point) is { Z: > 0f } pixel ? area.FromWindow(new Vector2(pixel.X, pixel.Y)) : null;

    /// <summary>One icon of a burst: it springs out, and then goes to its counter; at once when there is no radius.</summary>
    public void Scatter(Sprite sprite, Vector2 start, float radius, Box? target, Action onArrived)
    {
        var icon = Take(sprite, start, Math.Clamp(radius * SidePerRadius, LeastSide, MostSide));
        var scattered = start + Dice.InDisc * radius;
        var flight = new Sequence()
            .Append(Move(icon, start, scattered, radius > 0f ? ScatterSeconds : 0f).With(Ease.OutCubic))
            .Join(Scale(icon, 0.3f, 1f, 0.2f).With(Ease.OutBack));
        if (target is not null)
            flight.Append(Move(icon, scattered, Locate(target), Dice.Range(0.2f, 0.5f)).With(radius > 0f ? Ease.InQuad : Ease.OutQuad));

        flight.Unscaled().On(icon).OnEnd(() =>
        {
            Return(icon);
            onArrived();
        });
    }

    /// <summary>Something that was picked up: it hops, flies to the bag and shrinks into it.</summary>
    public void Carry(Sprite sprite, Vector2 start, float side, Box bag, Action onArrived)
    {
        var icon = Take(sprite, start, side);
        var top = start + new Vector2(0f, 70f);
        new Sequence()
            .Insert(0f, Move(icon, start, top, 0.12f).With(Ease.OutQuad))
            .Insert(0f, Scale(icon, 1f, 1.18f, 0.08f).With(Ease.OutQuad))
            .Insert(0.08f, Scale(icon, 1.18f, 1f, 0.1f).With(Ease.OutQuad))
            .Insert(0.18f, Move(icon, top, Locate(bag), 0.5f).With(Ease.InQuad))
            .Insert(0.68f, onArrived)
            .Insert(0.68f, Scale(icon, 1f, 1.18f, 0.08f).With(Ease.OutQuad))
            .Insert(0.76f, Scale(icon, 1.18f, 1f, 0.1f).With(Ease.OutBack))
            .Insert(0.86f, Scale(icon, 1f, 0f, 0.16f).With(Ease.InQuad))
            .Unscaled().On(icon).OnEnd(() => Return(icon));
    }

    private Vector2 Locate(Box box) => box.RectIn(area).Center;

    private Tween Move(Image icon, Vector2 from, Vector2 to, float seconds) => Tween.Value(from, to, seconds, place => Place(icon, place));

    /// <summary>It comes from behind the hero, who would be lost under all that he picks up in a fight.</summary>
    private void Place(Image icon, Vector2 place)
    {
        icon.Box.AnchoredPosition = place;
        var hero = Backdrop.Blur > 0f ? null : Camera.Main?.Subject.OrNull();
        var gap = hero is not null && Locate(hero.Transform.Position + Vector3.UnitY) is { } middle
            ? Vector2.Distance(place, middle) - HeroRadius
            : float.PositiveInfinity;
        icon.Color = Color.White.WithAlpha(Curves.SmoothStep(gap / HeroRadius));
    }

    private static Tween Scale(Image icon, float from, float to, float seconds) =>
        Tween.Value(from, to, seconds, scale => icon.Transform.LocalScale = new Vector3(scale));

    private Image Take(Sprite sprite, Vector2 place, float side)
    {
        if (!_idle.TryDequeue(out var icon))
            icon = Kit.Icon(area.Object, "FlyingIcon", sprite, side);

        icon.Sprite = sprite;
        icon.Box.SizeDelta = new Vector2(side);
        Place(icon, place);
        icon.Object.Active = true;
        icon.Object.MoveToFront();
        return icon;
    }

    private void Return(Image icon)
    {
        icon.Object.Active = false;
        _idle.Enqueue(icon);
    }
}
