using Velmoor.Engine.Pathfinding;
using Velmoor.Game.Levels.Props.Gates;
using Velmoor.Game.Levels.Records;
using static Velmoor.Game.DevTools.Autoplay.Glance;

namespace Velmoor.Game.DevTools.Autoplay.World;

/// <summary>Which gate the test player has to pay to get somewhere. From the second difficulty on no mission tells that.</summary>
internal sealed class Tolls
{
    private const float Reach = 2f;

    private readonly NavPath _path = new();

    public static long RestToPay(MapProp_Gate gate) => MapProp_Gate.GetUnlockCost(gate.GateID)
        - (LevelSaveData.OfCurrentArea()?.gateSaves.Find(save => save.GateID == gate.GateID)?.AmountDeposited ?? 0);

    /// <summary>The first gate on the way; null when the way is free, or no gate would free it.</summary>
    public MapProp_Gate? FindGateBefore(Vector3 goal) => Leads(Here, goal)
        ? null
        : FindGateBefore(goal, [.. Scene.InPlay<MapProp_Gate>().Where(gate => gate.IsMissionUnlocked()).OrderBy(RestToPay)]);

    private MapProp_Gate? FindGateBefore(Vector3 goal, List<MapProp_Gate> gates)
    {
        foreach (var gate in gates)
        {
            var step = gate.Transform.Forward;
            foreach (var (near, far) in new[] { (step, -step), (-step, step) })
            {
                if (!Leads(gate.Transform.Position + far, goal))
                    continue;
                if (Leads(Here, gate.Transform.Position + near, reach: 0.5f))
                    return gate;
                if (FindGateBefore(gate.Transform.Position + near * 3f, gates.FindAll(other => other != gate)) is { } earlier)
                    return earlier;
            }
        }

        return null;
    }

    private bool Leads(Vector3 from, Vector3 to, float reach = Reach) =>
        Navigation.FindPath(from, to, _path) && (_path.Corners[^1] - to).Flat().Length() <= reach;
}
