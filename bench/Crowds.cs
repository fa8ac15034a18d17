using Velmoor.Engine.Pathfinding;
using Velmoor.Game.Actors;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.Outings;

namespace Velmoor.Bench;

/// <summary>The game's logic in a fight, without drawing.</summary>
public static class Crowds
{
    private const int Minutes = 10;

    [Measurement("crowd")]
    private static void Run()
    {
        foreach (var count in new[] { 300, 300, 300, 15, 150, 300 }) // the first three warm up
        {
            using var game = new GameHost();
            Arena.Open();
            Brawl.Begin(Vector3.Zero, count);
            game.Run(seconds: 0.5f);
            Meter.Print($"a frame of a hero among {count} foes", () => game.Step(), rounds: 160); // the buffs last five seconds
        }

        PrintOverlaps(count: 150);

        PrintFramesWithoutHit(count: 150);
    }

    private static void PrintOverlaps(int count)
    {
        using var game = new GameHost();
        Arena.Open();
        Brawl.Begin(Vector3.Zero, count);
        NavAgent[] agents = [.. Scene.FindAll<Enemy>().Select(foe => foe.Agent)];
        game.Run(seconds: 5f); // they begin shoulder to shoulder
        var overlaps = 0;
        for (var frame = 0; frame < Meter.FramesPerMinute; frame++)
        {
            game.Step();
            overlaps += Paths.CountOverlaps(agents);
        }

        Console.WriteLine($"  {(float)overlaps / Meter.FramesPerMinute:0.00} pairs a frame among {count} stand half inside each other");
    }

    /// <summary>A hit makes its record. Any other frame allocates only when a pool or a list outgrows its largest size so far.</summary>
    private static void PrintFramesWithoutHit(int count)
    {
        using var game = new GameHost();
        Arena.Open();
        Brawl.Begin(Vector3.Zero, count);
        var isHit = false;
        foreach (var character in Scene.FindAll<CharacterActor>())
        {
            character.OnBeforeAttackMessageCreated.Add((_, _) => isHit = true); // also a blow that is dodged or evaded
            character.OnDamageTaken.Add(_ => isHit = true);
        }

        for (var minute = 1; minute <= Minutes; minute++)
        {
            var (withoutHit, allocating) = (0, 0);
            for (var i = 0; i < Meter.FramesPerMinute; i++)
            {
                isHit = false;
                var before = GC.GetAllocatedBytesForCurrentThread();
                game.Step();
                withoutHit += isHit ? 0 : 1;
                allocating += isHit || GC.GetAllocatedBytesForCurrentThread() == before ? 0 : 1;
            }

            Console.WriteLine($"  minute {minute,2} among {count}: {allocating} of {withoutHit} frames in which nobody is hit allocate");
        }
    }
}
