using System.Diagnostics;

namespace Velmoor.Game.Tests.Actors;

public class HeadlessTests
{
    /// <summary>
    /// All tests of the game run in this process, and none of them has a window. The runtime may load the managed part of a
    /// library by itself; its native part only comes with the first call.
    /// </summary>
    [Fact]
    public void A_game_without_a_window_loads_no_drawing_library()
    {
        using var game = new GameHost();
        game.Instantiate("brawl");
        game.Run(seconds: 3f);

        using var process = Process.GetCurrentProcess();
        var loaded = process.Modules.Cast<ProcessModule>().Select(module => Path.GetFileNameWithoutExtension(module.FileName));
        Assert.DoesNotContain(loaded, name => name is "raylib" or "libraylib" or "libSkiaSharp");
    }
}
