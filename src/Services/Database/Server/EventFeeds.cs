using Microsoft.Data.Sqlite;
using Velmoor.Services.Embedded;

namespace Velmoor.Services.Database.Server;

/// <summary>Everybody who listens to a node, and hears of each change to it.</summary>
internal sealed class EventFeeds(TimeProvider time, Func<DatabaseRequest, string> read) : IDisposable
{
    private static readonly TimeSpan Pulse = TimeSpan.FromSeconds(30);

    private readonly Lock _gate = new();
    private readonly List<EventFeed> _open = [];
    private ITimer? _timer;

    /// <exception cref="RefusalException">The sender may not read there.</exception>
    public EventFeed Open(DatabaseRequest request)
    {
        var feed = new EventFeed(request, Close);
        lock (_gate)
        {
            SendNews(feed, read(request));
            _open.Add(feed);
            _timer ??= time.CreateTimer(_ => KeepAlive(), null, Pulse, Pulse);
        }

        return feed;
    }

    public void Refresh(IReadOnlyList<Change> changes)
    {
        // An update may change thousands of places, nearly all in one account. Most listeners are done with a look at that.
        var places = changes.Select(static change => string.Join('/', change.Path.Split('/', 3).Take(2))).Distinct().ToList();
        Update(
            feed => places.Exists(place => DataPath.Overlap(place, feed.Request.Path))
                && changes.Any(change => DataPath.Overlap(change.Path, feed.Request.Path)),
            isPulse: false);
    }

    public void Dispose()
    {
        lock (_gate)
            _timer?.Dispose();
        Cut();
    }

    /// <summary>Breaks every line in the middle of an event.</summary>
    public void Cut()
    {
        EventFeed[] cut;
        lock (_gate)
        {
            cut = [.. _open];
            _open.Clear();
        }

        foreach (var feed in cut)
        {
            feed.AddText("event: put\ndata: {\"path\":\"/\",\"da");
            feed.End();
            feed.Deliver();
        }
    }

    // Also finds what another game wrote into the same file, and tokens that have run out.
    private void KeepAlive() => Update(_ => true, isPulse: true);

    private void Update(Func<EventFeed, bool> concerns, bool isPulse)
    {
        EventFeed[] concerned;
        lock (_gate) // reading and laying ready in one go keeps the events in order
        {
            concerned = [.. _open.Where(concerns)];
            var known = new Dictionary<string, string>(); // hundreds may listen to one node
            foreach (var feed in concerned)
                Update(feed, isPulse, known);
        }

        foreach (var feed in concerned)
            feed.Deliver();
    }

    private void Update(EventFeed feed, bool isPulse, Dictionary<string, string> known)
    {
        try
        {
            if (!known.TryGetValue(feed.Request.Address, out var value))
                value = known[feed.Request.Address] = read(feed.Request);
            if (value != feed.Sent)
                SendNews(feed, value);
            else if (isPulse)
                feed.Add("keep-alive", "null");
        }
        catch (RefusalException refusal)
        {
            feed.Add(refusal.Message == RefusalException.ExpiredToken ? "auth_revoked" : "cancel", refusal.Message);
            feed.End();
            _open.Remove(feed);
        }
        catch (Exception disk) when (disk is SqliteException || EmbeddedStore.IsDiskTrouble(disk)) // listeners come back until it works again
        {
            feed.End();
            _open.Remove(feed);
        }
    }

    private static void SendNews(EventFeed feed, string value)
    {
        feed.Sent = value;
        feed.Add("put", $"{{\"path\":\"/\",\"data\":{value}}}");
    }

    private void Close(EventFeed feed)
    {
        lock (_gate)
        {
            _open.Remove(feed);
            if (_open.Count > 0)
                return;
            _timer?.Dispose();
            _timer = null;
        }
    }
}
