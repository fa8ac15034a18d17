using Velmoor.Engine.Areas;
using Velmoor.Engine.Pathfinding;

namespace Velmoor.Game.Actors.Foes;

/// <summary>
/// Learns how a foe's target runs, and tells where he will be when a blow lands. Who stands, or has just set out or turned, is
/// struck at where he is: so whoever steps out of one warning doesn't run into the next.
/// </summary>
internal sealed class Foresight(Enemy foe)
{
    private const float SecondsToLearn = 0.4f;
    private const float SlowestRun = 1f;
    private const float SureShare = 0.8f; // of his speed must be learned first, which takes two thirds of a second
    private const float FastestRun = 15f; // whoever is faster dashes, or was warped
    private const float MostTurn = 3f; // radians: nearly half a round

    private GameActor? _target;
    private Vector3 _place;
    private float _speed; // just now
    private Vector2 _run; // as learned, in metres a second: round the foe to the right, and away from it

    /// <summary>Each frame.</summary>
    public void Watch()
    {
        if (foe.Target.OrNull() is not { } target || Time.Delta <= 0f)
            return;

        var place = target.Transform.Position;
        if (target != _target)
            (_target, _place, _run) = (target, place, Vector2.Zero);
        var velocity = (place - _place).Flat() / Time.Delta;
        _place = place;
        if (velocity.Length() > FastestRun)
            velocity = Vector3.Zero;
        _speed = velocity.Length();
        var (away, right) = AxesTo(place);
        var run = new Vector2(Vector3.Dot(velocity, right), Vector3.Dot(velocity, away));
        _run = Vector2.Lerp(run, _run, MathF.Exp(-Time.Delta / SecondsToLearn));
    }

    /// <summary>The spot on the ground that the target reaches if it goes on as it runs: round the foe, toward it or away.</summary>
    public Vector3 PlaceOf(Transform target, float seconds)
    {
        var position = target.Position;
        if (_target is not CharacterActor runner || runner.Transform != target || _speed < SlowestRun || _run.Length() < SureShare * _speed)
            return position;

        var (center, closest) = (foe.Transform.Position, foe.Agent.Radius);
        var distance = MathF.Max((position - center).Flat().Length(), closest);
        var (sin, cos) = MathF.SinCos(Math.Clamp(_run.X * seconds / distance, -MostTurn, MostTurn));
        var (away, right) = AxesTo(position);
        var way = (away * cos + right * sin) * MathF.Max(distance + _run.Y * seconds, closest);
        Navigation.RayCast(position, Slopes.Follow(center, way), out var end, runner.Agent.Areas, runner.Agent.AgentType);
        return end; // at a wall or an edge he comes no farther
    }

    private (Vector3 Away, Vector3 Right) AxesTo(Vector3 place)
    {
        var away = (place - foe.Transform.Position).Flat().Normalized();
        return (away, new Vector3(away.Z, 0f, -away.X));
    }
}
