using Velmoor.Engine.Pathfinding;
using Velmoor.Game.Actors;
using Velmoor.Game.Levels.Props.Gates;

namespace Velmoor.Game.Levels.Guidance;

/// <summary>Leads the arrow round walls and water, and to a closed gate before what lies behind it.</summary>
internal sealed class GpsWay
{
    private const float SecondsBetweenLooks = 0.5f;
    private const float MetresAhead = 3f;

    private readonly NavPath _path = new();
    private readonly Tolls _tolls = new();
    private MapProp_Gate? _gate;
    private Vector3 _goal;
    private float _nextLookAt;

    /// <summary>The closed gate that must be paid first; null while the way is free.</summary>
    public MapProp_Gate? FindGate(Vector3 from, Vector3 goal)
    {
        if (Time.Now >= _nextLookAt || Vector3.Distance(goal, _goal) > MetresAhead) // a foe may be the goal, and walks
        {
            _gate = _tolls.FindGateBefore(from, goal);
            (_goal, _nextLookAt) = (goal, Time.Now + SecondsBetweenLooks);
        }

        return _gate.OrNull();
    }

    /// <summary>Whether no more than that many metres of open way lie before the goal.</summary>
    public bool IsWithin(float length, HeroPlayer hero, Vector3 goal) => float.IsFinite(Measure(hero, goal, most: length));

    /// <summary>How many metres of open way lie before the goal; infinitely many where there are more than that, or none.</summary>
    public float Measure(HeroPlayer hero, Vector3 goal, float most)
    {
        if (Vector3.Distance(hero.Transform.Position, goal) > most)
            return float.PositiveInfinity;

        hero.Agent.CalculatePath(goal, _path);
        return _path.Status == NavPathStatus.Complete && _path.Length <= most ? _path.Length : float.PositiveInfinity;
    }

    /// <summary>Where to point now: a little way ahead, for right before a bend the way to the bend itself leads astray.</summary>
    public Vector3 FindNext(HeroPlayer hero, Vector3 goal)
    {
        hero.Agent.CalculatePath(goal, _path);
        var isBeside = Vector3.Distance(hero.Transform.Position, goal) < MetresAhead; // the way may end behind a stone that he stands before
        return _path.Length > MetresAhead && !isBeside ? _path.PlaceAfter(MetresAhead) : goal;
    }
}
