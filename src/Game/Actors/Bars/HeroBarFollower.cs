using Velmoor.Engine.Ui;

namespace Velmoor.Game.Actors.Bars;

/// <summary>Keeps the hero's bar over his head, and all words off it, his attack and himself.</summary>
internal sealed class HeroBarFollower : BarFollower
{
    private const float HeightPerMetre = 0.038f; // as a share of the window's, which is what the camera goes by

    public required BarBody Body { get; init; }

    internal override Rect WordsIn(Box window)
    {
        var bar = Box.Of(Object).RectIn(window);
        var left = Body.Attack.ActiveAndEnabled ? Body.Attack.Box.RectIn(window).Right - Body.Attack.Width.Preferred : bar.X;
        return Rect.Between(left, BodyIn(window).Y, bar.Right, bar.Bottom);
    }

    /// <summary>The hero himself, with his mount.</summary>
    internal Rect BodyIn(Box window)
    {
        var (bar, side) = (Box.Of(Object).RectIn(window), Offset.Y * HeightPerMetre * window.Height); // he is about as broad as he is high
        return new Rect(bar.Center.X - side / 2f, bar.Y - side, side, side);
    }
}
