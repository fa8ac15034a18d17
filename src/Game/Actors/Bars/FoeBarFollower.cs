using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.Heroes;
using Velmoor.Game.Hud;
using Velmoor.Game.Ui.Following;

namespace Velmoor.Game.Actors.Bars;

/// <summary>
/// A foe that stands before the hero wears its bar at its feet: over its head it would cover him. What covers him all the same is pale.
/// Its gold shows only where it stands alone.
/// </summary>
internal sealed class FoeBarFollower : BarFollower
{
    private const float Aside = 1.5f; // metres
    private const float South = 1.2f; // more than the height of the bar
    private const float Margin = 0.3f; // so that it doesn't hop up and down with every step
    private const float MoveSeconds = 0.15f;
    private const float Paleness = 0.25f;
    private const float SecondsWithoutGold = 1f; // at least, once it has given way, or it would flicker

    private static readonly Vector3 Feet = new(0f, 0f, -0.7f);

    private bool _isBeforeHero;
    private float _lowered;
    private float _goldReturnsAt;

    public required Label Gold { get; init; }

    /// <summary>The bar without the mark that warns of its foe.</summary>
    public required CanvasGroup Bar { get; init; }

    internal override int Turn => ScreenSpaceTurns.Foes;

    public override void RefreshScreenPosition(ScreenSpaceUIReferences references)
    {
        base.RefreshScreenPosition(references);
        Bar.Alpha = Math.Clamp(Bar.Alpha + (CoversHero(references) ? -Time.Delta : Time.Delta) / MoveSeconds, Paleness, 1f);
        if (!Gold.Object.ActiveInHierarchy || Gold.Text.Length == 0)
            return;

        if (FreePlace.FindObstacle(GoldIn(references.MainCanvas), FreePlace.ListTaken(this, references)) is not null)
            _goldReturnsAt = Time.Now + SecondsWithoutGold;
        Gold.Enabled = Time.Now >= _goldReturnsAt;
    }

    internal override Rect WordsIn(Box window) => Gold is { ActiveAndEnabled: true, Text.Length: > 0 } ? GoldIn(window) : default;

    protected override Vector3 PlaceAt(Vector3 owner)
    {
        _isBeforeHero = PartyManager.Instance?.LeaderHeroPlayer is { ActiveAndEnabled: true } hero
            && IsBefore(hero.Transform.Position - owner, _isBeforeHero ? Margin : 0f);
        _lowered = Math.Clamp(_lowered + (_isBeforeHero ? Time.Delta : -Time.Delta) / MoveSeconds, 0f, 1f);
        return Vector3.Lerp(Offset, Feet, Curves.SmoothStep(_lowered));
    }

    private bool CoversHero(ScreenSpaceUIReferences references)
    {
        foreach (var (owner, _) in references.Words)
        {
            if (owner is HeroBarFollower hero)
                return Bar.Object.Active && !hero.BodyIn(references.MainCanvas).Overlap(Box.Of(Object).RectIn(references.MainCanvas)).IsEmpty;
        }

        return false;
    }

    private Rect GoldIn(Box window)
    {
        var (box, width) = (Gold.Box.RectIn(window), Gold.Width.Preferred);
        return box with { X = Gold.Style.Align == TextAlign.Start ? box.X : box.Center.X - width / 2f, Width = width };
    }

    private bool IsBefore(Vector3 way, float margin) =>
        way.Z > -margin && way.Z < Offset.Y + South + margin && MathF.Abs(way.X) < Aside + margin;
}
