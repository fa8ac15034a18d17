using Microsoft.AspNetCore.Connections;

namespace Velmoor.Server;

/// <summary>The connections from games, or from whoever else speaks to the port.</summary>
internal sealed class Visitors
{
    private const int Most = 200, MostOfGame = 8;
    private const long MostAnswerBytes = 128 << 20; // a player's whole account is half a megabyte
    private const int MostKnown = 10_000;

    private static readonly TimeSpan TimeToForget = TimeSpan.FromMinutes(1);

    private readonly List<Visitor> _open = []; // also the lock
    private readonly Dictionary<string, long> _sentAway = []; // accounts that have lost a place of late, and when

    /// <summary>
    /// Where all places are taken, whoever holds more than any game loses the one that has been silent the longest. Else it is somebody who has lost
    /// a place before: so those who come back all the time take each other's places, and not everybody's.
    /// </summary>
    public async Task LetInAsync(ConnectionContext line, ConnectionDelegate serve)
    {
        var visitor = new Visitor(line);
        line.Features.Set(visitor);
        Visitor? leaves;
        lock (_open)
        {
            leaves = _open.Count < Most ? null : FindLeaver();
            if (leaves is not null)
                _open.Remove(leaves);
            _open.Add(visitor);
        }

        leaves?.SendAway();
        try
        {
            await serve(line);
        }
        finally
        {
            lock (_open)
                _open.Remove(visitor);
        }
    }

    /// <summary>Each request says anew who uses the connection.</summary>
    public void Recognize(Visitor visitor, string? account)
    {
        if (account is null || account == visitor.Account)
            return;

        lock (_open)
        {
            visitor.Account = account;
            visitor.IsBack = _sentAway.TryGetValue(account, out var at) && Environment.TickCount64 - at < TimeToForget.TotalMilliseconds;
        }
    }

    /// <summary>Where the answers that wait to be taken become too much for the memory, whoever has the longest loses the line.</summary>
    public async Task HandOverAsync(Visitor visitor, long bytes, Func<Task> write)
    {
        Visitor? leaves = null;
        lock (_open)
        {
            visitor.AnswerBytes = bytes;
            if (_open.Sum(static visitor => visitor.AnswerBytes) > MostAnswerBytes)
            {
                leaves = _open.MaxBy(static visitor => visitor.AnswerBytes)!;
                leaves.AnswerBytes = 0;
            }
        }

        leaves?.SendAway();
        try
        {
            await write();
        }
        finally
        {
            lock (_open)
                visitor.AnswerBytes = 0;
        }
    }

    private Visitor FindLeaver()
    {
        var most = _open.GroupBy(static visitor => visitor.Account).MaxBy(static own => own.Count())!;
        var leaver = most.Count() > MostOfGame ? most.MinBy(static visitor => visitor.HeardAt)!
            : _open.Where(static visitor => visitor.IsBack || visitor.Account is null).MinBy(static visitor => (!visitor.IsBack, visitor.HeardAt))
            ?? _open[Random.Shared.Next(_open.Count)];
        if (leaver.Account is not { } account)
            return leaver;

        if (_sentAway.Count == MostKnown)
            _sentAway.Clear();
        _sentAway[account] = Environment.TickCount64;
        return leaver;
    }
}
