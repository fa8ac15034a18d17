namespace Velmoor.Game.Tests.Actors;

public class PlaysUnseen
{
    /// <summary>All tests of the game run in this process, and none of them has a window.</summary>
    [Fact]
    public void A_game_without_a_window_loads_no_drawing_library()
    {
        using var game = new GameHost();
        game.Instantiate("brawl");
        game.Run(seconds: 3f);

        Assert.DoesNotContain(AppDomain.CurrentDomain.GetAssemblies(), assembly => assembly.GetName().Name!.StartsWith("Raylib") || assembly.GetName().Name!.StartsWith("SkiaSharp"));
    }
}
