using System.Numerics;
using Velmoor.Engine.Hosting;
using Velmoor.Engine.Numbers;
using Velmoor.Engine.Pathfinding;
using Velmoor.Engine.Scenes;

namespace Velmoor.Bench;

/// <summary>Ways across a field of 100 x 100 m that is strewn with 200 obstacles.</summary>
public static class Paths
{
    private const float Size = 100f;

    [Measurement("paths")]
    private static void Run()
    {
        using var game = new GameHost();
        var field = new SceneObject("Field").Add(new NavSurface
        {
            Ground = [[new(0f, 0f), new(Size, 0f), new(Size, Size), new(0f, Size)]],
            Obstacles = [.. Enumerable.Range(0, 200).Select(_ => AnyBox())],
        });
        var places = Enumerable.Range(0, 1001).Select(_ => AnyPlaceOnGround()).ToArray();
        var path = new NavPath();
        Meter.Print("1,000 paths among 200 obstacles", () =>
        {
            for (var i = 1; i < places.Length; i++)
                Navigation.FindPath(places[i - 1], places[i], path);
        });
        Meter.Print("1,000 nearest points", () =>
        {
            foreach (var place in places)
                Navigation.Sample(place + Vector3.UnitX, 5f, out _);
        });
        Meter.Print("the ground is cut anew", () =>
        {
            field.Rebuild();
            Navigation.Sample(places[0], 1f, out _);
        });

        var agents = places.Take(150).Select(Walker).ToArray();
        var arrivals = new int[agents.Length];
        Meter.Print("a frame of 150 agents that walk to and fro", Walk);
        Array.Clear(arrivals);
        for (var frame = 0; frame < 60 * 60; frame++)
            Walk();
        Console.WriteLine($"  in a minute they arrive {arrivals.Sum()} times; {arrivals.Count(count => count == 0)} of them never do");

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

    private static NavAgent Walker(Vector3 place)
    {
        var walker = new SceneObject("Walker");
        walker.Transform.Position = place;
        return walker.Add(new NavAgent());
    }

    private static Vector3 AnyPlaceOnGround()
    {
        Navigation.Sample(AnyPlace(), Size, out var nearest);
        return nearest.Position;
    }

    private static Vector3 AnyPlace() => new(Dice.Range(0f, Size), 0f, Dice.Range(0f, Size));

    private static Vector2[] AnyBox()
    {
        var centre = AnyPlace();
        var turn = Matrix3x2.CreateRotation(Dice.Range(0f, 3f)) * Matrix3x2.CreateTranslation(centre.X, centre.Z);
        var half = new Vector2(Dice.Range(0.5f, 2.5f), Dice.Range(0.5f, 2.5f));
        return [.. new Vector2[] { new(-1f, -1f), new(1f, -1f), new(1f, 1f), new(-1f, 1f) }.Select(corner => Vector2.Transform(corner * half, turn))];
    }
}
