using Velmoor.Engine.Ui;

namespace Velmoor.Game.Actors.Bars;

/// <summary>Keeps the hero's bar over his head, and all words off it, his attack and himself.</summary>
internal sealed class HeroBarFollower : BarFollower
{
    private const float BodyHeight = 0.08f; // as a share of the window's, which is what the camera goes by

    public required BarBody Body { get; init; }

    internal override Rect WordsIn(Box window)
    {
        var bar = Box.Of(Object).RectIn(window);
        var left = Body.Attack.ActiveAndEnabled ? Body.Attack.Box.RectIn(window).Right - Body.Attack.Width.Preferred : bar.X;
        return Rect.Between(left, bar.Y - BodyHeight * window.Height, bar.Right, bar.Bottom);
    }
}
