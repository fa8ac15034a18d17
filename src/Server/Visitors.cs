using Microsoft.AspNetCore.Connections;

namespace Velmoor.Server;

/// <summary>The connections from games, or from whoever else speaks to the port.</summary>
internal sealed class Visitors
{
    private const int Most = 200, MostOfGame = 8;
    private const long MostAnswerBytes = 128 << 20; // a player's whole account is half a megabyte
    private const int MostKnown = 10_000;

    private static readonly TimeSpan TimeToForget = TimeSpan.FromSeconds(20); // a game that saves now and then comes anew each time

    private readonly List<Visitor> _open = []; // also the lock
    private readonly Dictionary<string, (int Times, long Since)> _visits = []; // how often an account has come of late

    /// <summary>
    /// Where all places are taken, whoever has come more often than any game loses the one that has been silent the longest. So those who come back
    /// all the time take each other's places, and not everybody's.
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
            NoteVisits(account, CountVisits(account) + 1);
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
        var known = _open.Where(static visitor => visitor.Account is not null).MaxBy(visitor => (CountVisits(visitor.Account!), -visitor.HeardAt));
        var leaver = known is not null && CountVisits(known.Account!) > MostOfGame ? known
            : _open.Where(static visitor => visitor.Account is null).MinBy(static visitor => visitor.HeardAt)
            ?? _open[Random.Shared.Next(_open.Count)];
        if (leaver.Account is { } account)
            NoteVisits(account, Math.Max(CountVisits(account), MostOfGame)); // if they come back now, that is too often
        return leaver;
    }

    private int CountVisits(string account) =>
        _visits.TryGetValue(account, out var visits) && Environment.TickCount64 - visits.Since < TimeToForget.TotalMilliseconds ? visits.Times : 0;

    private void NoteVisits(string account, int times)
    {
        if (_visits.Count == MostKnown)
            _visits.Clear();
        _visits[account] = (times, CountVisits(account) == 0 ? Environment.TickCount64 : _visits[account].Since);
    }
}
