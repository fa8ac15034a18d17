namespace Velmoor.Engine.Tests;

public class LogTests
{
    [Fact]
    public void A_line_that_nobody_hears_is_not_carried_from_frame_to_frame()
    {
        using var game = new GameHost(new GameOptions { FailsOnErrors = false });
        Log.Info("unheard");
        game.Step();

        var heard = new List<LogLine>();
        Log.Listen(heard.Add);
        game.Step();

        Assert.Empty(heard);
    }
}
