using Velmoor.Engine.Areas;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors.Behaviours;
using Velmoor.Game.Data;

namespace Velmoor.Game.Startup;

/// <summary>
/// Code is slow the first time it runs, and content is read once for all games of a process. So a game of its own, unseen and
/// without files or network, plays the start a little ahead of the player's. Nothing depends on it: what is not there in time, or
/// can't be read, the player's game reads itself, and tells what is wrong.
/// </summary>
public static class HeadStart
{
    /// <summary>Call it before the window opens, which takes about as long as the way to the splash screen.</summary>
    /// <param name="firstFrame">All that the first frame does not need waits for it: threads that run new code slow each other down.</param>
    public static Task Begin(Task firstFrame) =>
        Task.Factory.StartNew(() => Rehearse(firstFrame), CancellationToken.None, TaskCreationOptions.LongRunning, TaskScheduler.Default);

    /// <summary>What the first entry into an area would wait for.</summary>
    public static void ReadAreasAndFoes()
    {
        EnemyTreeBehavior.CompileAllScripts();
        AreaTemplates.ReadAhead();
    }

    private static void Rehearse(Task firstFrame)
    {
        using var game = new GameHost(new GameOptions { FailsOnErrors = false, Begin = static _ => Scene.Load(BootScene.Name) });
        game.Step();
        ShippedTables.ReadAll();
        firstFrame.Wait();

        game.Run(seconds: 0.1f); // through the server's gate, which the player's game is about to ask
        IconDrawings.ReadAhead("Play"); // a game without a window draws none
        var icons = Task.Run(IconDrawings.ReadAllAhead);
        game.RunUntil(static () => Taps.FindTouchable("Start") is not null);
        game.Tap("Start");
        game.RunUntil(static () => GameManager.HasGameStarted);
        game.Run(seconds: 1f);
        ReadAreasAndFoes();
        icons.Wait();
    }
}
