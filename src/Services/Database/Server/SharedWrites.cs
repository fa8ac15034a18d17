using System.Net;

namespace Velmoor.Services.Database.Server;

/// <summary>
/// Bounds what players write outside of their own accounts. Others read it, and nobody ever deletes it: so an update may name few such places,
/// none may be large, and whoever has written much has to wait.
/// </summary>
internal sealed class SharedWrites(TimeProvider time)
{
    private const int MostPlaces = 100;
    private const int BytesOfNumber = 20;
    private const float Share = 256 << 10; // in bytes: twenty times the entry of a late hero
    private const float ShareASecond = 2 << 10;

    /// <summary>An entry with a late hero's gear has 500 values and 6 KB of text.</summary>
    private static readonly DataSize Largest = new(1000, 16 << 10);

    private readonly Dictionary<string, (float Left, long At)> _shares = [];

    /// <exception cref="RefusalException">It is too much, for good or for now.</exception>
    public void Check(IReadOnlyList<Change> changes, string uid)
    {
        var shared = changes.Where(change => !DataPath.Covers($"users/{uid}", change.Path)).ToList();
        if (shared.Count > MostPlaces)
            throw TooMuch("The update names too many places that belong to all");

        var bytes = 0L;
        foreach (var change in shared)
        {
            var size = DataSize.Of(change.Value);
            if (!size.IsWithin(Largest))
                throw TooMuch($"What others read at {change.Path} is too large");
            if (!change.Path.StartsWith("users/", StringComparison.Ordinal)) // mails are bounded by the entries that they are for
                bytes += size.Bytes + BytesOfNumber * size.Values;
        }

        if (bytes > 0)
            Use(uid, bytes);
    }

    private static RefusalException TooMuch(string what) => new(HttpStatusCode.RequestEntityTooLarge, what);

    private void Use(string uid, long bytes)
    {
        var now = time.GetTimestamp();
        var (left, at) = _shares.GetValueOrDefault(uid, (Share, now));
        left = MathF.Min(Share, left + ShareASecond * (float)time.GetElapsedTime(at, now).TotalSeconds);
        if (bytes > left)
            throw new RefusalException(HttpStatusCode.ServiceUnavailable, "Too much has been written in a short time"); // games try again
        _shares[uid] = (left - bytes, now);
    }
}
