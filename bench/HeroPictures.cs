using Velmoor.Engine.Drawing.Gpu;
using Velmoor.Engine.Windows;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Gear.Inventory;
using Velmoor.Game.Ui;

namespace Velmoor.Bench;

/// <summary>
/// The hero who turns in the equipment screen, beside what a frame of the world takes. In time of all processors, which other
/// programs disturb least.
/// </summary>
public static class HeroPictures
{
    private const int FramesOfUpgrading = 620; // somebody takes more than ten seconds over it

    [Measurement("hero-picture", NeedsScreen = true)]
    private static void Run()
    {
        using var window = new GameWindow("Equipment", (1152, 720), isFine: false);
        using var game = MissionScene.Play(20, new GameOptions { Begin = window.Equip });
        var renderer = game.FindSystem<WorldRenderer>()!;
        Play(5);
        Print("the world", Play(20));

        var allocated = GC.GetTotalAllocatedBytes();
        var screen = InventoryController_Unique.Open()!;
        Print("the equipment screen opens", Play(10));
        Console.WriteLine($"    {(GC.GetTotalAllocatedBytes() - allocated) / 1048576f:0.0} MB allocated");
        Print("it stays open", Play(20));
        renderer.IsDry = true;
        Play(FramesOfUpgrading);
        renderer.IsDry = false;
        UIController.CloseUIImmediately(screen.Object);
        Print("it closes", Play(10));

        double[] Play(int frames) => [.. Enumerable.Range(0, frames).Select(_ =>
        {
            var start = Environment.CpuUsage.TotalTime;
            window.Show(game, seconds: 1f / 60f);
            return (Environment.CpuUsage.TotalTime - start).TotalMilliseconds;
        })];
    }

    private static void Print(string what, double[] frames) =>
        Console.WriteLine($"  {what,-30} {frames.Average(),6:0} ms a frame, {frames.Max(),6:0} ms the longest");
}
