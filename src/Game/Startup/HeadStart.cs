using Velmoor.Engine.Areas;
using Velmoor.Engine.Sound;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Game.Actors.Behaviours;
using Velmoor.Game.Data;
using Velmoor.Game.Startup.Views;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Startup;

/// <summary>
/// Lets other threads read what all games of a process share, before the player has to wait for it. Nothing depends on it: what
/// is not there in time, or can't be read, the game reads itself, and tells what is wrong.
/// </summary>
public static class HeadStart
{
    /// <summary>Begin it before the window opens, which takes as long as most of this.</summary>
    public static Task ReadForSplashScreenAsync() => Task.WhenAll(
        Beside(Rehearse),
        Beside(static () => AreaTemplates.ReadAhead("backdrops")),
        Beside(TitlePicture.ReadCastAhead),
        Beside(static () => Icons.ReadAhead("Refresh")),
        Beside(ReadWordsSoundsAndTables));

    /// <summary>What the first entry into an area would wait for.</summary>
    public static void ReadAreasAndFoes()
    {
        EnemyTreeBehavior.CompileAllScripts();
        AreaTemplates.ReadAhead("areas");
    }

    private static Task Beside(Action work) => Task.Factory.StartNew(work, CancellationToken.None, TaskCreationOptions.LongRunning, TaskScheduler.Default);

    /// <summary>To ask for one term or sound reads them all.</summary>
    private static void ReadWordsSoundsAndTables()
    {
        TextLayout.Measure(Terms.Find("Account/Welcome")!, new TextStyle());
        Audio.Has("music/Town");
        ShippedTables.ReadAll();
    }

    /// <summary>Code is slow the first time it runs. So a game of its own, unseen and without files or network, plays the first frames.</summary>
    private static void Rehearse()
    {
        using var game = new GameHost(new GameOptions { FailsOnErrors = false, Begin = static _ => Scene.Load(BootScene.Name) });
        game.Run(seconds: 0.1f);
    }
}
