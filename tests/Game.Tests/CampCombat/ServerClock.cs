namespace Velmoor.Game.Tests.CampCombat;

/// <summary>The clock of a database that several games share. The test moves it.</summary>
internal sealed class ServerClock : TimeProvider
{
    public required DateTime Now { get; set; }

    public override DateTimeOffset GetUtcNow() => Now;
}
