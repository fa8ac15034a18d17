using System.Runtime.InteropServices;

namespace Velmoor.Engine.Pathfinding;

/// <summary>Pulls a string tight through a row of gates: what is left are the corners of the shortest way.</summary>
internal sealed class Funnel
{
    private const float InGate = 0.002f; // metres

    private readonly List<(Vector2 Left, Vector2 Right)> _gates = [];

    public void Begin(Vector2 start)
    {
        _gates.Clear();
        _gates.Add((start, start));
    }

    public void Add(Vector2 left, Vector2 right)
    {
        // A start that lies in the first gate is through it already. The funnel would open flat, and lead back to one of the posts.
        if (_gates is [var (start, _)] && Vector2.Distance(start, NavMesh.ClosestOnSide(left, right, start)) < InGate)
            return;

        _gates.Add((left, right));
    }

    public void Pull(Vector2 goal, List<Vector2> corners)
    {
        _gates.Add((goal, goal));
        var gates = CollectionsMarshal.AsSpan(_gates);
        var tip = gates[0].Left;
        Vector2 left = tip, right = tip;
        int leftGate = 0, rightGate = 0;
        corners.Add(tip);

        for (var gate = 1; gate < gates.Length; gate++)
        {
            var (nextLeft, nextRight) = gates[gate];
            if (Side(tip, right, nextRight) >= 0f)
            {
                if (right != tip && Side(tip, left, nextRight) >= 0f)
                {
                    TurnAt(left, leftGate); // the right side has crossed the left one
                    continue;
                }

                (right, rightGate) = (nextRight, gate);
            }

            if (Side(tip, left, nextLeft) <= 0f)
            {
                if (left != tip && Side(tip, right, nextLeft) <= 0f)
                {
                    TurnAt(right, rightGate);
                    continue;
                }

                (left, leftGate) = (nextLeft, gate);
            }

            void TurnAt(Vector2 corner, int at)
            {
                if (corners[^1] != corner)
                    corners.Add(corner);
                tip = left = right = corner;
                gate = leftGate = rightGate = at;
            }
        }

        if (corners[^1] != goal || corners.Count == 1)
            corners.Add(goal);
    }

    /// <summary>Positive when a point lies left of the way from the tip to another.</summary>
    private static float Side(Vector2 tip, Vector2 other, Vector2 point) => NavMesh.Cross(other - tip, point - tip);
}
