using Velmoor.Engine.Pathfinding;
using Velmoor.Game.Actors;
using Velmoor.Game.Levels.Props.Gates;

namespace Velmoor.Game.Levels.Guidance;

/// <summary>Leads the arrow round walls and water, and to a closed gate before what lies behind it.</summary>
internal sealed class GpsWay
{
    private readonly NavPath _path = new();

    /// <summary>Where to point now. That is the goal itself where the ground leads straight to it.</summary>
    public Vector3 FindNext(HeroPlayer hero, Vector3 goal)
    {
        if (!LeadsTo(goal, hero) && FindGate(hero, goal) is { } gate)
        {
            goal = gate;
            hero.Agent.CalculatePath(goal, _path);
        }

        var from = hero.Transform.Position;
        var next = _path.FindNextFrom(from);
        return next == from || next == _path.Corners[^1] ? goal : next;
    }

    private bool LeadsTo(Vector3 place, HeroPlayer hero) => hero.Agent.CalculatePath(place, _path) && _path.Status == NavPathStatus.Complete;

    /// <summary>Of the closed gates within reach, the nearest to the goal.</summary>
    private Vector3? FindGate(HeroPlayer hero, Vector3 goal)
    {
        Vector3? nearest = null;
        var gates = Scene.InPlay<Roadblock>();
        for (var i = 0; i < gates.Count; i++)
        {
            var gate = gates[i].Transform.Position;
            if ((nearest is not { } best || Vector3.Distance(gate, goal) < Vector3.Distance(best, goal)) && LeadsTo(gate, hero))
                nearest = gate;
        }

        return nearest;
    }
}
