/*
 * Times the start and end of an empty host, then single steps of scenes that grow tenfold from
 * 1,000 to 100,000 objects. Each size gets its own host, disposed before the next.
 */
using Velmoor.Engine.Hosting;
using Velmoor.Engine.Scenes;

namespace Velmoor.Bench;

public static class SceneFrames
{
    [Measurement("scenes")]
    private static void Run()
    {
        Meter.Print("a bare host starts and ends", () => new GameHost().Dispose());
        foreach (var count in new[] { 1_000, 10_000, 100_000 })
        {
            using var game = new GameHost();
            for (var i = 0; i < count; i++)
            {
                var thing = new SceneObject("Thing");
                // Of 1,000 objects, 200 are Busy and 800 Idle.
                if (i % 5 == 0)
                    thing.Add<Busy>();
                else
                    thing.Add<Idle>();
            }

            Meter.Print($"a frame over {count:N0} objects, a fifth with a frame hook", () => game.Step());
        }
    }

    private sealed class Idle : Component;

    private sealed class Busy : Component
    {
        private int _frames;

        protected override void OnFrameUpdate() => _frames++;
    }
}
