using Velmoor.Engine.Ui;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Startup;
using Velmoor.Game.Startup.Views;

namespace Velmoor.Game.Tests.Startup;

/// <summary>Starts the game as a player does, by its splash screen. Tests of anything else begin with <see cref="MissionScene.Play"/>.</summary>
internal static class Starting
{
    /// <summary>With the lines for support.</summary>
    public static string Message => Scene.Find<SplashScreen>() is { } splash ? $"{splash.Message.Text}\n\n{splash.Codes.Text}".TrimEnd() : "";

    public static bool OffersStart => Scene.Find<SplashScreen>()?.StartButton.Object.Active == true;

    public static GameHost AtSplash(GameOptions? options = null)
    {
        var game = new GameHost(options);
        Scene.Load(BootScene.Name);
        game.RunUntil(() => OffersStart, what: "The offer to start");
        return game;
    }

    public static GameHost Playing(GameOptions? options = null) => AtSplash(options).PressStart();

    public static GameHost PressStart(this GameHost game)
    {
        game.Tap("Start");
        game.RunUntil(() => MissionScene.IsPlaying && Scene.Find<SplashScreen>() is null, what: "The start");
        return game;
    }
}
