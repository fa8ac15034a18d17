using Microsoft.AspNetCore.Connections;

namespace Velmoor.Server;

/// <summary>The connections from games, or from whoever else speaks to the port.</summary>
internal sealed class Visitors
{
    private const int Most = 200; // a game has two or three
    private const long MostAnswerBytes = 128 << 20; // a player's whole account is half a megabyte

    private readonly List<Visitor> _open = []; // also the lock

    /// <summary>Where all places are taken, whoever holds most of them loses the one that has been silent the longest. Games come back by themselves.</summary>
    public async Task LetInAsync(ConnectionContext line, ConnectionDelegate serve)
    {
        var visitor = new Visitor(line);
        line.Features.Set(visitor);
        Visitor? leaves;
        lock (_open)
        {
            leaves = _open.Count < Most ? null : FindSilent();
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

    private Visitor FindSilent() => _open.GroupBy(static visitor => visitor.Account)
        .MaxBy(static own => (own.Count(), -own.Min(static visitor => visitor.HeardAt)))!
        .MinBy(static visitor => visitor.HeardAt)!;
}
