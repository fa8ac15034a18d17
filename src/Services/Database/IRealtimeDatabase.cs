namespace Velmoor.Services.Database;

/// <summary>
/// The databases that keep accounts, leaderboards and what the operators announce. Whatever is asked may be awaited on
/// any thread, and completes without the game's help.
/// </summary>
public interface IRealtimeDatabase
{
    /// <summary>The root of the database at an address; without one, of the game's own.</summary>
    DatabaseReference Root(string? url = null);

    /// <summary>
    /// Reads a node's address, <c>reference.Url + ".json"</c>, past everything that waits here, and as nobody: what
    /// everybody may see. An answer always comes; its status is 0 when the network gave none in time.
    /// </summary>
    Task<PublicAnswer> ReadPublicAsync(string url, TimeSpan limit);
}

/// <summary>What came back from the network.</summary>
public sealed record PublicAnswer(int Status, string Body, string? Error)
{
    public static readonly PublicAnswer TimedOut = new(0, "", "Timed out");

    public bool IsSuccess => Error is null;
    public bool HasTimedOut => this == TimedOut;
}
