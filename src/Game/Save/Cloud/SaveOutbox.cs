using System.Text.Json.Nodes;
using Velmoor.Services;
using Velmoor.Services.Database;

namespace Velmoor.Game.Save.Cloud;

/// <summary>
/// Sends an account's changes, one update after another. What changes within a frame arrives together or not at all, so
/// nobody ever pays and gets nothing. While an update is on its way the next one grows, and holds the newest values only.
/// </summary>
/// <remarks>
/// What the database refuses stays together too, and travels with the next update, or with <see cref="RetryRefused"/>. Only what
/// it refuses for its size stays behind by itself, or nothing would ever be stored again.
/// </remarks>
/// <param name="services">Know where to work, so that no frame waits.</param>
/// <param name="send">Replaces nodes of the account by path, all of them or none. Null deletes.</param>
/// <param name="unsent">Keeps on the disk what can't be sent.</param>
internal sealed class SaveOutbox(ServiceHost services, Func<IReadOnlyDictionary<string, JsonNode?>, Task> send, UnsentChanges unsent)
{
    private const int MostFlushRounds = 4; // on a slow line, a game that changes something in every frame is never done

    private readonly WorkLine<Update?> _line = new(services.Start);
    private readonly List<SaveCommit> _unseen = []; // commits that the game's records lack; this and the next belong to the game's thread
    private Dictionary<string, JsonNode?> _frame = [];
    private volatile Dictionary<string, JsonNode?> _refused = []; // replaced as a whole, and only by the line
    private volatile Exception? _refusal;
    private volatile bool _isFull;
    private int _timesChanged; // grows whenever the game adds to what waits, or a commit ends
    private int _updatesStored;
    private volatile bool _isSending;
    private SaveHold? _lastHold;
    private (int Changed, int Stored) _seen, _kept; // at the last look at what waits, and at the last of which something was kept

    /// <summary>Changes are on their way, held back, or were refused.</summary>
    public bool HasUnsaved => _isSending || HasRefused || _lastHold is { HasEnded: false };

    public bool HasRefused => _refused.Count > 0;

    /// <summary>The account has no room for some records. All others are stored.</summary>
    public bool IsFull => _isFull && HasRefused;

    /// <inheritdoc cref="UnsentChanges.IsWhole"/>
    public bool IsUnsentWhole => unsent.IsWhole;

    /// <summary>Grows whenever the database has taken something.</summary>
    public int UpdatesStored => _updatesStored;

    /// <summary>Sends a change together with the others of this frame.</summary>
    public void Add(string path, JsonNode? value)
    {
        if (_frame.Count == 0)
            MainThreadQueue.Post(CloseFrame);
        _frame[path] = value;
    }

    /// <summary>Sends changes by themselves, all or none. A failure is the caller's.</summary>
    /// <param name="commit">Is laid under all later changes until <see cref="EndCommit"/>.</param>
    public Task CommitAsync(IReadOnlyDictionary<string, JsonNode?> changes, SaveCommit? commit)
    {
        CloseFrame();
        Interlocked.Increment(ref _timesChanged);
        if (commit is null)
            return _line.AddAsync(null, () => SendAsync(changes));

        var records = commit.Records;
        LayUnseenUnder(records);
        _unseen.Add(commit);
        return _line.AddAsync(new Update(records, MayGrow: false), () => SendAsync(changes));
    }

    /// <summary>From now on the game's records hold the commit, or never will.</summary>
    public void EndCommit(SaveCommit commit)
    {
        _unseen.Remove(commit);
        Interlocked.Increment(ref _timesChanged); // a refused one waits no longer, and must leave the disk
    }

    /// <summary>Keeps later changes back until the result is disposed of.</summary>
    /// <param name="price">What the database itself takes meanwhile.</param>
    public SaveHold Hold(OpenPrice? price = null)
    {
        CloseFrame();
        _lastHold = new SaveHold(beforeEnd: CloseFrame, price); // the newest values take the place of those that waited
        _ = _line.AddAsync(null, _lastHold.StayAsync);
        return _lastHold;
    }

    /// <summary>
    /// Waits until all changes are sent, also those of frames that end meanwhile, and tries again what was refused. It needs
    /// no help of the game's thread, which stands still at the end of a game.
    /// </summary>
    /// <param name="givesUp">Forgets what was refused: the account has gone on without it.</param>
    /// <returns>Why some were refused again; null when all have arrived.</returns>
    public async Task<Exception?> FlushAsync(bool givesUp)
    {
        SameThread.FromHere();
        CloseFrame();
        for (var round = 0; round < MostFlushRounds; round++)
        {
            var changed = Volatile.Read(ref _timesChanged);
            await _line.AddAsync(null, givesUp ? ForgetRefusedAsync : RepeatRefusedAsync);
            if (changed == Volatile.Read(ref _timesChanged))
                break;
        }

        if (givesUp)
            unsent.GiveUp();
        else if (unsent.IsKept)
            Keep();
        return HasRefused ? _refusal : null;
    }

    /// <summary>
    /// Has the disk hold what finds no way into the database. Call it every now and then: what has moved on since the last call
    /// isn't stuck.
    /// </summary>
    public void KeepWhatIsStuck()
    {
        var now = (_timesChanged, _updatesStored);
        var isStuck = HasUnsaved && _updatesStored == _seen.Stored;
        _seen = now;
        if (unsent.IsKept ? now == _kept : !isStuck)
            return;

        _kept = now;
        services.Start(() =>
        {
            Keep();
            return Task.CompletedTask;
        });
    }

    /// <summary>Has the disk hold all that the database lacks now, or nothing when it has everything.</summary>
    public void Keep()
    {
        unsent.Keep(() => _line.Look(waiting =>
        {
            var all = new Dictionary<string, JsonNode?>(_refused);
            foreach (var (path, value) in waiting.SelectMany(static update => update?.Changes ?? []))
                all[path] = value;
            return all;
        }), _lastHold?.Price);
    }

    public void RetryRefused()
    {
        if (HasRefused && !_isSending)
            _ = _line.AddAsync(null, RepeatRefusedAsync);
    }

    private void CloseFrame()
    {
        if (_frame.Count == 0)
            return;

        var changes = _frame;
        _frame = [];
        LayUnseenUnder(changes);
        Interlocked.Increment(ref _timesChanged);
        if (!_line.TryJoinLast(Join))
            _ = _line.AddAsync(new Update(changes, MayGrow: true), () => SendOrKeepAsync(changes));

        bool Join(Update? last)
        {
            if (last is not { MayGrow: true })
                return false;
            foreach (var (path, value) in changes)
                last.Changes[path] = value;
            return true;
        }
    }

    private void LayUnseenUnder(Dictionary<string, JsonNode?> laterRecords) => _unseen.ForEach(commit => commit.LayUnder(laterRecords));

    private async Task SendAsync(IReadOnlyDictionary<string, JsonNode?> changes)
    {
        _isSending = true;
        try
        {
            await StoreAsync(WithRefused(changes));
        }
        finally
        {
            _isSending = false;
        }
    }

    private async Task StoreAsync(Dictionary<string, JsonNode?> update)
    {
        if (unsent.IsKept)
            Keep();
        var olderOnDisk = unsent.Older;
        await send(update);
        unsent.Drop(olderOnDisk);
        _refused = _refused.Where(record => !update.ContainsKey(record.Key)).ToDictionary();
        Interlocked.Increment(ref _updatesStored);
    }

    private async Task SendOrKeepAsync(Dictionary<string, JsonNode?> changes)
    {
        try
        {
            await SendAsync(changes);
        }
        catch (Exception refusal)
        {
            if (!HasRefused) // once for each stretch of trouble
                Log.Error($"Firebase write failed for path '{string.Join("', '", changes.Keys)}': {refusal.Message}");
            await KeepAsync(WithRefused(changes), refusal);
        }
    }

    private async Task KeepAsync(Dictionary<string, JsonNode?> update, Exception refusal)
    {
        _refusal = refusal;
        _refused = _refused.Where(record => !update.ContainsKey(record.Key)).Concat(update).ToDictionary();
        _isFull = refusal is DatabaseException { IsTooLarge: true };
        if (!_isFull)
            return;

        try
        {
            await StoreWhatFitsAsync([.. update]);
        }
        catch (Exception trouble) // of another kind: what is left travels together again
        {
            (_refusal, _isFull) = (trouble, false);
        }
    }

    /// <summary>Tries one half after the other, down to single records.</summary>
    private async Task StoreWhatFitsAsync(KeyValuePair<string, JsonNode?>[] records)
    {
        if (records.Length < 2)
            return;

        foreach (var half in (KeyValuePair<string, JsonNode?>[][])[records[..(records.Length / 2)], records[(records.Length / 2)..]])
        {
            try
            {
                await StoreAsync(half.ToDictionary());
            }
            catch (DatabaseException refusal) when (refusal.IsTooLarge)
            {
                await StoreWhatFitsAsync(half);
            }
        }
    }

    /// <summary>Lays newer changes over the refused records. A single field goes into its record.</summary>
    private Dictionary<string, JsonNode?> WithRefused(IReadOnlyDictionary<string, JsonNode?> changes)
    {
        var all = _isFull ? [] : new Dictionary<string, JsonNode?>(_refused);
        foreach (var (path, value) in changes)
        {
            var slash = path.LastIndexOf('/');
            if (HasRefused && slash > 0 && (all.TryGetValue(path[..slash], out var refused) || _refused.TryGetValue(path[..slash], out refused)))
            {
                var record = refused?.DeepClone() ?? new JsonObject();
                record[path[(slash + 1)..]] = value?.DeepClone();
                all[path[..slash]] = record;
            }
            else
            {
                all[path] = value;
            }
        }

        return all;
    }

    private Task RepeatRefusedAsync()
    {
        _isFull = false; // there may be room again
        return HasRefused ? SendOrKeepAsync([]) : Task.CompletedTask;
    }

    private Task ForgetRefusedAsync()
    {
        _refused = [];
        return Task.CompletedTask;
    }

    /// <summary>Whole records by path.</summary>
    private sealed record Update(Dictionary<string, JsonNode?> Changes, bool MayGrow);
}
