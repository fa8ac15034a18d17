using System.Numerics;
using Velmoor.Engine.Hosting;
using Velmoor.Engine.Numbers;
using Velmoor.Engine.Pathfinding;
using Velmoor.Engine.Scenes;
using Velmoor.Game.DevTools;
using Velmoor.Tests;

namespace Velmoor.Bench;

/// <summary>Ways across Mossgate, and across a field of 100 x 100 m that is strewn with 200 obstacles.</summary>
public static class Paths
{
    private const float Size = 100f;

    [Measurement("paths")]
    private static void Run()
    {
        Measure("in Mossgate", () => Arena.Open("Area0").FindInChildren<NavSurface>()!);
        Measure("among 200 obstacles", () => new SceneObject("Field").Add(new NavSurface
        {
            Ground = [[new(0f, 0f), new(Size, 0f), new(Size, Size), new(0f, Size)]],
            Obstacles = [.. Enumerable.Range(0, 200).Select(_ => AnyBox())],
        }));
    }

    private static void Measure(string where, Func<NavSurface> makeGround)
    {
        using var game = new GameHost();
        var ground = makeGround();
        var places = AnyPlaces(ground);
        var path = new NavPath();
        Meter.Print($"1,000 paths {where}", () =>
        {
            for (var i = 1; i < places.Length; i++)
                Navigation.FindPath(places[i - 1], places[i], path);
        });
        PrintDetours(ground, places);
        Meter.Print("1,000 nearest points", () =>
        {
            foreach (var place in places)
                Navigation.Sample(place + Vector3.UnitX, 5f, out _);
        });
        Meter.Print("the ground is cut anew", () =>
        {
            ground.Rebuild();
            Navigation.Sample(places[0], 1f, out _);
        });
        MeasureWalkers(game, places);
    }

    /// <summary>Places between which people can walk.</summary>
    private static Vector3[] AnyPlaces(NavSurface ground)
    {
        var outline = ground.Ground.SelectMany(corners => corners).ToList();
        var (low, high) = (outline.Aggregate(Vector2.Min), outline.Aggregate(Vector2.Max));
        var (places, path) = (new List<Vector3>(), new NavPath());
        while (places.Count <= 1000)
        {
            var place = ground.Mesh!.OnGround(new Vector2(Dice.Range(low.X, high.X), Dice.Range(low.Y, high.Y)));
            var isOnIsland = places.Count == 0 || (Navigation.FindPath(places[0], place, path) && path.Status == NavPathStatus.Complete);
            if (Navigation.Sample(place, 0f, out _) && isOnIsland)
                places.Add(place);
        }

        return [.. places];
    }

    private static void PrintDetours(NavSurface ground, Vector3[] places)
    {
        var (ways, path) = (new ShortestWays(ground.Mesh!), new NavPath());
        var detours = new List<float>();
        for (var i = 1; i < places.Length; i++)
        {
            Navigation.FindPath(places[i - 1], places[i], path);
            detours.Add(path.Length / ways.Measure(places[i - 1].XZ(), places[i].XZ()) - 1f);
        }

        Console.WriteLine($"    they are {detours.Average():0.00%} longer than the shortest, and {detours.Max():0.00%} at most");
    }

    private static void MeasureWalkers(GameHost game, Vector3[] places)
    {
        var agents = places.Take(150).Select(AddWalker).ToArray();
        var arrivals = new int[agents.Length];
        Meter.Print("a frame of 150 agents that walk to and fro", Walk);
        Array.Clear(arrivals);
        var overlaps = 0;
        for (var frame = 0; frame < Meter.FramesPerMinute; frame++)
        {
            Walk();
            overlaps += CountOverlaps(agents);
        }

        Console.WriteLine($"    in a minute they arrive {arrivals.Sum()} times; {arrivals.Count(count => count == 0)} of them never do");
        Console.WriteLine($"    {(float)overlaps / Meter.FramesPerMinute:0.00} pairs a frame stand half inside each other");

        void Walk()
        {
            for (var i = 0; i < agents.Length; i++)
            {
                if (agents[i].RemainingDistance >= 1f)
                    continue;
                arrivals[i]++;
                agents[i].Destination = places[Dice.Range(0, places.Length)];
            }

            game.Step();
        }
    }

    /// <summary>The pairs that stand half inside each other.</summary>
    internal static int CountOverlaps(NavAgent[] agents)
    {
        var count = 0;
        for (var i = 0; i < agents.Length; i++)
        {
            for (var j = 0; j < i; j++)
            {
                var half = (agents[i].Radius + agents[j].Radius) / 2f;
                count += Vector3.DistanceSquared(agents[i].Transform.Position, agents[j].Transform.Position) < half * half ? 1 : 0;
            }
        }

        return count;
    }

    private static NavAgent AddWalker(Vector3 place)
    {
        var walker = new SceneObject("Walker");
        walker.Transform.Position = place;
        return walker.Add(new NavAgent());
    }

    private static Vector2[] AnyBox()
    {
        var centre = new Vector2(Dice.Range(0f, Size), Dice.Range(0f, Size));
        var turn = Matrix3x2.CreateRotation(Dice.Range(0f, 3f)) * Matrix3x2.CreateTranslation(centre);
        var half = new Vector2(Dice.Range(0.5f, 2.5f), Dice.Range(0.5f, 2.5f));
        return [.. new Vector2[] { new(-1f, -1f), new(1f, -1f), new(1f, 1f), new(-1f, 1f) }.Select(corner => Vector2.Transform(corner * half, turn))];
    }
}
