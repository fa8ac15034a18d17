/*
 * Moves a running game from area to area, and times the moves or counts what they leave behind.
 * Both measurements go through Change, which orders the area and then calls the given playFrame
 * until play is on again; that delegate is the only difference between bare game steps and frames
 * shown in a window. VisitAll enters the areas one after another and prints their times. Run then
 * goes on in the same game for 200 more changes and prints its totals twice, for comparison.
 */
using System.Diagnostics;
using System.Reflection;
using Velmoor.Engine.Drawing.Gpu;
using Velmoor.Engine.Windows;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Startup;

namespace Velmoor.Bench;

internal static class AreaChanges
{
    private const int LastMission = 331; // the story has opened every place

    private static readonly string[] Round = ["Area0", "TutorialMap", "MillHill", "Cave_BossRoom", "Velmoor_Inside"];

    /// <summary>The game's logic: the first entry into every area, then what 200 changes leave behind.</summary>
    [Measurement("area-changes")]
    private static void Run()
    {
        using var game = MissionScene.Play(LastMission);
        // Must come before the loop: what a first visit loads and keeps is then already in the
        // count after 10 changes, and growth up to 200 comes from repetition.
        VisitAll(() => game.Step());
        for (var changes = 1; changes <= 200; changes++)
        {
            // With five areas, changes 10 and 200 both end on index 4, since 9 % 5 and 199 % 5 are
            // 4. The two printouts therefore describe the same area.
            Change(Round[(changes - 1) % Round.Length], () => game.Step());
            if (changes is 10 or 200)
                PrintLeftovers(game, changes);
        }
    }

    /// <summary>With the meshes and pictures that are made when an area is first drawn; the world itself is not painted.</summary>
    [Measurement("area-changes-drawn", NeedsScreen = true)]
    private static void RunDrawn()
    {
        using var window = new GameWindow("Area changes", (576, 360), isFine: true);
        using var game = MissionScene.Play(LastMission, new GameOptions { Begin = window.Equip, SchedulesGarbageCollection = true });
        game.FindSystem<WorldRenderer>()!.IsDry = true;
        HeadStart.ReadAreasAndFoes(); // the game does so on another thread, soon after its start
        for (var frame = 0; frame < 10; frame++) // what was drawn on the way here is no part of the first change
            window.Show(game, seconds: 1f / 60f);
        VisitAll(() => window.Show(game, seconds: 1f / 60f));
    }

    private static void VisitAll(Action playFrame)
    {
        foreach (var area in GameDataManager.Instance.GetAllGameData<AreaData>()!.Where(area => area.GetGameMode() != GameMode.EndlessDungeon))
        {
            var (all, longest) = Change(area.Key, playFrame);
            Console.WriteLine($"  into {area.Key,-24} {all,8:0.0} ms in all, {longest,6:0.0} ms in the longest frame");
        }
    }

    /// <summary>
    /// The clock starts before BuildArea, so its time falls into the first frame. If the build
    /// takes 30 ms and frames end at 50 and 66 ms, the result is 66 in all and 50 as the longest.
    /// The given action has to advance the game, or the loop never ends.
    /// </summary>
    private static (double All, double Longest) Change(string key, Action playFrame)
    {
        var watch = Stopwatch.StartNew();
        LevelManager.Instance!.BuildArea(AreaData.Find(key));
        var (before, longest) = (0d, 0d);
        while (!MissionScene.IsPlaying)
        {
            playFrame();
            var now = watch.Elapsed.TotalMilliseconds;
            (before, longest) = (now, Math.Max(longest, now - before));
        }

        // Play can also resume somewhere else, and the times would then stand under the wrong
        // name.
        if (LevelManager.Instance.CurrentAreaData?.Key != key)
            throw new InvalidOperationException($"{key} is closed.");
        for (var frame = 0; frame < 40; frame++) // the camps fill, and the loading view goes
            playFrame();
        return (before, longest);
    }

    private static void PrintLeftovers(GameHost game, int changes)
    {
        game.Run(seconds: 2f);
        var (components, listeners) = (Scene.FindAll<Component>(includeInactive: true).Count, CountListeners());
        var megabytes = GC.GetTotalMemory(forceFullCollection: true) / 1048576f;
        Console.WriteLine($"  after {changes} changes: {megabytes:0.0} MB, {components} components, {listeners} listeners of static events");
    }

    /// <summary>
    /// An event declared without accessors keeps its delegate in a private static field of the same
    /// name, which is read here. Events with their own accessors have no such field and count as
    /// zero, as do those without listeners. Open generic types are left out because their static
    /// fields have no value to read.
    /// </summary>
    private static int CountListeners()
    {
        const BindingFlags Statics = BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;
        var events = from type in typeof(LevelManager).Assembly.GetTypes().Concat(typeof(Scene).Assembly.GetTypes())
                     where !type.ContainsGenericParameters
                     from raised in type.GetEvents(Statics)
                     select type.GetField(raised.Name, Statics)?.GetValue(null) as Delegate;
        return events.Sum(listeners => listeners?.GetInvocationList().Length ?? 0);
    }
}
