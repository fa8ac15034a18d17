using Velmoor.Engine.Pathfinding;

namespace Velmoor.Game.Actors.Control;

/// <summary>Steers the hero round what he has run straight into, unless that is a long way. Along slanted walls the agent slides by itself.</summary>
internal sealed class CornerSlip(HeroPlayer hero)
{
    private const float StuckBelowShareOfStep = 0.35f;
    private const float TouchingMetres = 0.1f;
    private const float Ahead = 2.5f; // metres: where the way must go on
    private const float LongestWay = 5.5f; // to there

    private readonly NavPath _detour = new();
    private bool _isCaught;

    public void Move(Vector3 direction, float speedMultiplier)
    {
        var (from, way) = (hero.Transform.Position, direction.Flat().Normalized());
        var sidestep = _isCaught && Navigation.RayCast(from, from + way * TouchingMetres, out _, hero.Agent.Areas) ? FindSidestep(from, way) : null;
        hero.MoveAgent(sidestep ?? direction, speedMultiplier);

        var step = hero.EffectiveMovementSpeed * Time.Delta;
        _isCaught = sidestep is not null || (hero.Transform.Position - from).Flat().Length() < step * StuckBelowShareOfStep;
    }

    /// <summary>Along the way to the ground behind what stopped him; null where that is far, or there is none.</summary>
    private Vector3? FindSidestep(Vector3 from, Vector3 way)
    {
        if (!hero.Agent.CalculatePath(from + way * Ahead, _detour) || _detour.Status != NavPathStatus.Complete || _detour.Length > LongestWay)
            return null;

        var next = (_detour.FindNextFrom(from) - from).Flat();
        return next == Vector3.Zero ? null : next.Normalized();
    }
}
