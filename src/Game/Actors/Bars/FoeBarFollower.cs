using Velmoor.Game.Heroes;

namespace Velmoor.Game.Actors.Bars;

/// <summary>A foe that stands before the hero wears its bar at its feet: over its head it would cover him.</summary>
internal sealed class FoeBarFollower : BarFollower
{
    private const float Aside = 1.5f; // metres
    private const float South = 1.2f; // more than the height of the bar
    private const float Margin = 0.3f; // so that it doesn't hop up and down with every step
    private const float MoveSeconds = 0.15f;

    private static readonly Vector3 Feet = new(0f, 0f, -0.7f);

    private bool _isBeforeHero;
    private float _lowered;

    protected override Vector3 PlaceAt(Vector3 owner)
    {
        _isBeforeHero = PartyManager.Instance?.LeaderHeroPlayer is { ActiveAndEnabled: true } hero
            && IsBefore(hero.Transform.Position - owner, _isBeforeHero ? Margin : 0f);
        _lowered = Math.Clamp(_lowered + (_isBeforeHero ? Time.Delta : -Time.Delta) / MoveSeconds, 0f, 1f);
        return Vector3.Lerp(Offset, Feet, Curves.SmoothStep(_lowered));
    }

    private bool IsBefore(Vector3 way, float margin) =>
        way.Z > -margin && way.Z < Offset.Y + South + margin && MathF.Abs(way.X) < Aside + margin;
}
