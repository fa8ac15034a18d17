using Velmoor.Engine.Pathfinding;
using Velmoor.Game.Levels.Props.Gates;

namespace Velmoor.Game.Levels.Guidance;

/// <summary>Which gate the hero has to pay to get somewhere. From the second difficulty on no mission asks for that.</summary>
internal sealed class Tolls
{
    private const float Reach = 2f;

    private readonly NavPath _path = new();

    /// <summary>The first gate on the way; null when the way is free, or no gate would free it.</summary>
    public MapProp_Gate? FindGateBefore(Vector3 from, Vector3 goal) => Leads(from, goal)
        ? null
        : FindGateBefore(from, goal, [.. Scene.InPlay<MapProp_Gate>().Where(gate => gate.IsMissionUnlocked()).OrderBy(gate => gate.RestToPay)]);

    private MapProp_Gate? FindGateBefore(Vector3 from, Vector3 goal, List<MapProp_Gate> gates)
    {
        foreach (var gate in gates)
        {
            var step = gate.Transform.Forward;
            foreach (var (near, far) in new[] { (step, -step), (-step, step) })
            {
                if (!Leads(gate.Transform.Position + far, goal))
                    continue;
                if (Leads(from, gate.Transform.Position + near, reach: 0.5f))
                    return gate;
                if (FindGateBefore(from, gate.Transform.Position + near * 3f, gates.FindAll(other => other != gate)) is { } earlier)
                    return earlier;
            }
        }

        return null;
    }

    private bool Leads(Vector3 from, Vector3 to, float reach = Reach) =>
        Navigation.FindPath(from, to, _path) && (_path.Corners[^1] - to).Flat().Length() <= reach;
}
