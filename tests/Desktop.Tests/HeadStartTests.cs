using Velmoor.Game.Startup;

namespace Velmoor.Desktop.Tests;

public sealed class HeadStartTests
{
    /// <summary>The game would not tell of a failure there: it would only start slower.</summary>
    [Fact]
    public async Task All_that_is_read_ahead_can_be_read_without_a_game()
    {
        await HeadStart.ReadForSplashScreenAsync();
        await Task.Run(HeadStart.ReadAreasAndFoes, TestContext.Current.CancellationToken);
    }
}
