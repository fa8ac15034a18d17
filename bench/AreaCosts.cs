using System.Diagnostics;
using Velmoor.Engine.Assets;
using Velmoor.Engine.Drawing.Gpu;
using Velmoor.Engine.Hosting;
using Velmoor.Engine.Scenes;
using Velmoor.Engine.Windows;
using Velmoor.Game.DevTools;
using Velmoor.Game.Heroes;

namespace Velmoor.Bench;

/// <summary>What each area takes to build, and to draw from all its places. None should be more than a third above Mossgate (Area0).</summary>
public static class AreaCosts
{
    private const int Builds = 9;

    [Measurement("area-costs", NeedsScreen = true)]
    private static void Run()
    {
        using var window = new GameWindow("Areas", (1152, 720), isFine: true);
        Console.WriteLine($"  {"",-30} {"build ms",9} {"frame us",9} {"parts",9} {"most",9}");
        foreach (var name in Content.NamesIn("areas", ".json").Prepend("Area0")) // one warms up
        {
            using var game = new GameHost(new GameOptions { Begin = window.Equip });
            var renderer = game.FindSystem<WorldRenderer>()!;
            renderer.IsDry = true;
            var area = Arena.Open(name);
            Arena.AddHero();
            var views = area.FindChild("Places")!.Children.Select(place =>
            {
                PartyManager.Instance!.WarpPartyToPosition(place.Transform.Position);
                return (Frame: Fastest(40, () => game.Step()), renderer.Drawn.Parts);
            }).ToList();

            area.Active = false;
            var build = Fastest(Builds, () => Template.Named(name).Instantiate().Active = false);
            Console.WriteLine($"  {name,-30} {build / 1000,9:0.0} {views.Average(view => view.Frame),9:0} "
                + $"{views.Average(view => view.Parts),9:0} {views.Max(view => view.Parts),9}");
        }
    }

    /// <summary>In microseconds. The fastest round is the one that other programs have disturbed least.</summary>
    private static double Fastest(int rounds, Action action) => Enumerable.Range(0, rounds).Min(_ =>
    {
        var start = Stopwatch.GetTimestamp();
        action();
        return Stopwatch.GetElapsedTime(start).TotalMicroseconds;
    });
}
