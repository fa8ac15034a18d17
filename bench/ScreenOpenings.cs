using Velmoor.Engine.Drawing.Gpu;
using Velmoor.Engine.Windows;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;

namespace Velmoor.Bench;

/// <summary>
/// The longest frame while a screen opens for the first time, which compiles its code and makes its pictures. In time of all
/// processors, which other programs disturb least; the world itself is not painted.
/// </summary>
internal static class ScreenOpenings
{
    private const int Frames = 10;

    /// <summary>From the button that most players press first to those that few find.</summary>
    private static readonly string[] Screens =
        ["upgrades", "equipment", "skills", "shop", "map", "dailies", "passes", "bag", "crafting", "mail", "settings", "leaderboard", "trade"];

    [Measurement("screen-openings", NeedsScreen = true)]
    private static void Run()
    {
        using var window = new GameWindow("Screens", (1152, 720), isFine: false);
        HeadStart.Begin(firstFrame: Task.CompletedTask).Wait(); // a player is later than that
        using var game = MissionScene.Play(20, new GameOptions { Begin = window.Equip, SchedulesGarbageCollection = true });
        game.FindSystem<WorldRenderer>()!.IsDry = true;
        FindLongestFrame(static () => { });
        foreach (var name in Screens)
        {
            var open = ScreenScene.All.First(screen => screen.Name == name).Open;
            var (first, second) = (Visit(open), Visit(open));
            Console.WriteLine($"  {name,-16} {first,6:0} ms, the second time {second,6:0} ms");
        }

        double Visit(Action open)
        {
            var longest = FindLongestFrame(open);
            FindLongestFrame(static () => Scene.InPlay<PopUpView>().ToList().ForEach(static popup => UIController.CloseUIImmediately(popup.Object)));
            return longest;
        }

        double FindLongestFrame(Action begin)
        {
            var longest = 0d;
            for (var frame = 0; frame < Frames; frame++)
            {
                var start = Environment.CpuUsage.TotalTime;
                if (frame == 0)
                    begin();
                window.Show(game, seconds: 1f / 60f);
                longest = Math.Max(longest, (Environment.CpuUsage.TotalTime - start).TotalMilliseconds);
            }

            return longest;
        }
    }
}
