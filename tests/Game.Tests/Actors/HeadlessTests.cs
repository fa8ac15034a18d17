namespace Velmoor.Game.Tests.Actors;

public class HeadlessTests
{
    /// <summary>All tests of the game run in this process, and none of them has a window.</summary>
    [Fact]
    public void A_game_without_a_window_loads_no_drawing_library()
    {
        using var game = new GameHost();
        game.Instantiate("brawl");
        game.Run(seconds: 3f);

        var loaded = AppDomain.CurrentDomain.GetAssemblies().Select(assembly => assembly.GetName().Name!);
        Assert.DoesNotContain(loaded, name => name.StartsWith("Raylib") || name.StartsWith("SkiaSharp"));
    }
}
