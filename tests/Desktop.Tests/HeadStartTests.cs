using Velmoor.Game.Startup;

namespace Velmoor.Desktop.Tests;

public sealed class HeadStartTests
{
    /// <summary>The game would not tell of a failure there: it would only start slower.</summary>
    [Fact]
    public Task The_rehearsal_plays_to_its_end() => HeadStart.Begin(firstFrame: Task.CompletedTask);
}
