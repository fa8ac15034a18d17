using Velmoor.Engine.Pathfinding;

namespace Velmoor.Game.Actors.Control;

/// <summary>Steers the hero round a corner or a post that he has run straight into. Along slanted walls the agent slides by itself.</summary>
internal sealed class CornerSlip(HeroPlayer hero)
{
    private const float StuckBelowShareOfStep = 0.35f;
    private const float TouchingMetres = 0.1f;
    private const float ProbeSpacing = 0.2f;
    private const int ProbesPerSide = 4;
    private const float ProbeStartsBack = 0.3f; // so that it starts in front of a wall that is not quite square to him
    private const float ProbeLength = 0.9f;

    private bool _isCaught;

    public void Move(Vector3 direction, float speedMultiplier)
    {
        var (from, way) = (hero.Transform.Position, direction.Flat().Normalized());
        var sidestep = _isCaught && IsBlocked(from, from + way * TouchingMetres) ? FindSidestep(from, way) : null;
        hero.MoveAgent(sidestep ?? direction, speedMultiplier);

        var step = hero.EffectiveMovementSpeed * Time.Delta;
        _isCaught = sidestep is not null || (hero.Transform.Position - from).Flat().Length() < step * StuckBelowShareOfStep;
    }

    /// <summary>Toward the nearest place beside him from which the way ahead is free; null before a wide wall.</summary>
    private Vector3? FindSidestep(Vector3 from, Vector3 way)
    {
        var right = Vector3.Cross(Vector3.UnitY, way);
        for (var probe = 1; probe <= ProbesPerSide; probe++)
        {
            foreach (var side in (ReadOnlySpan<Vector3>)[right, -right])
            {
                var start = from + side * (probe * ProbeSpacing) - way * ProbeStartsBack;
                if (!IsBlocked(from, start) && !IsBlocked(start, start + way * ProbeLength))
                    return side;
            }
        }

        return null;
    }

    private bool IsBlocked(Vector3 from, Vector3 to) => Navigation.RayCast(from, to, out _, hero.Agent.Areas);
}
