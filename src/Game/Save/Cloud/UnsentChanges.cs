using System.Text.Json;
using System.Text.Json.Nodes;
using Velmoor.Game.Startup;
using Velmoor.Services;
using Velmoor.Services.Database;

namespace Velmoor.Game.Save.Cloud;

/// <summary>
/// What an account's database doesn't have yet, on the player's disk. It is whole records, so it does no harm to send them twice.
/// A game that ends while the database is away goes on from there at its next start, unless the account was played elsewhere since.
/// Each session has its own file: two windows may play on one data folder.
/// </summary>
internal sealed class UnsentChanges(string userGuid)
{
    private static readonly TimeSpan LeastToTell = TimeSpan.FromSeconds(10); // until then a takeover may just not have been noticed

    private readonly Lock _gate = new();
    private readonly ServiceHost _services = HostedServices.Host;
    private DateTime? _since;
    private volatile bool _isKept, _isWhole, _isGivenUp;
    private int _timesWritten;

    public string UserGuid { get; private set; } = userGuid;

    /// <summary>Signs all that is sent: the database refuses it once another game has claimed the account.</summary>
    public string? Session
    {
        get;
        set
        {
            if (value == field)
                return;

            lock (_gate)
                (field, _since, _isKept, _isGivenUp) = (value, null, false, false);
        }
    }

    /// <summary>Something may lie on the disk. Then whatever is sent must lie there first, or the next start would bring back what is older.</summary>
    public bool IsKept => _isKept;

    /// <summary>The disk has taken all that waits: whoever leaves now loses nothing.</summary>
    public bool IsWhole => _isKept && _isWhole;

    /// <summary>Names what lies on the disk, where a full one has not taken all that waits.</summary>
    public int? Older
    {
        get
        {
            lock (_gate)
                return IsKept && !_isWhole ? _timesWritten : null;
        }
    }

    /// <summary>How much was played here that is gone, for the account has gone on elsewhere. The player must hear of it.</summary>
    public TimeSpan? LostPlay { get; private set; }

    private string FilesOfAccount => $"unsent-{UserGuid}";

    private SafeText OnDisk => _services.FindText($"{FilesOfAccount}-{Session}.json");

    /// <summary>Everything from now on belongs to another account, which has the rest already.</summary>
    public void MoveTo(string userGuid)
    {
        lock (_gate)
        {
            _isKept = _isKept && !OnDisk.TryDelete();
            UserGuid = userGuid;
        }
    }

    /// <summary>Replaces what was kept before. It may be called on any thread.</summary>
    /// <param name="collect">Finds all that the database may lack.</param>
    /// <param name="price">May be missing in it, and paid.</param>
    public void Keep(Func<Dictionary<string, JsonNode?>> collect, OpenPrice? price)
    {
        lock (_gate)
        {
            if (Session is null || _isGivenUp)
                return;

            if (!OnDisk.Exists)
                _since = null; // another window may have sent it
            _isKept = true; // before the look at what there is: what comes later is kept before it is sent
            if (collect() is { Count: > 0 } changes)
            {
                var now = _services.UtcNow;
                _since ??= now;
                _isWhole = OnDisk.TryWrite(JsonSerializer.Serialize(new Kept(Session, _since.Value, now, changes, price))); // on a full disk the last one stays
                _timesWritten += _isWhole ? 1 : 0;
            }
            else
            {
                _since = null;
                _isKept = !OnDisk.TryDelete();
            }
        }
    }

    /// <summary>The database has taken what is newer. What the disk has taken meanwhile is newer still, and stays.</summary>
    /// <param name="older"><see cref="Older"/>, when that was sent.</param>
    public void Drop(int? older)
    {
        lock (_gate)
        {
            if (older == _timesWritten)
                _isKept = !OnDisk.TryDelete();
        }
    }

    /// <summary>The database refuses this game. What is on the disk stays until the account is claimed again, here or at the next start.</summary>
    public void GiveUp()
    {
        lock (_gate)
        {
            _isGivenUp = _isKept && _services.UtcNow - _since > LeastToTell;
            if (!_isGivenUp)
                _isKept = _isKept && !OnDisk.TryDelete();
        }
    }

    /// <summary>The player has heard of all that was lost, or doesn't want it.</summary>
    public void Forget()
    {
        lock (_gate)
        {
            (LostPlay, _since, _isKept, _isGivenUp) = (null, null, false, false);
            foreach (var file in _services.FindTexts(FilesOfAccount))
                Delete(file);
        }
    }

    /// <summary>Sends what this game and earlier ones on this device have left. Afterwards the account may be claimed.</summary>
    /// <exception cref="DatabaseException">The database can't be reached.</exception>
    public async Task DeliverAsync()
    {
        LostPlay = null;
        foreach (var file in _services.FindTexts(FilesOfAccount))
        {
            if (Read(file) is { } kept)
                await DeliverAsync(kept, file);
            else if (!file.Exists)
                file.TryDelete(); // a kill has left the beginning of one
        }
    }

    private static Kept? Read(SafeText file) => file.Read() is { } text ? JsonSerializer.Deserialize<Kept>(text) : null;

    /// <exception cref="IOException">It can't be deleted, and would be taken for lost play at the next start.</exception>
    private static void Delete(SafeText file)
    {
        if (!file.TryDelete())
            throw new IOException("The data folder can't be written to.");
    }

    private async Task DeliverAsync(Kept kept, SafeText file)
    {
        var account = HostedServices.Database.Root().Child(SavePaths.OfAccount(UserGuid));
        var session = account.Child("Session/Current/SessionId");
        var ended = $"{kept.Session}-ended"; // also after a start that was cut short
        var player = await ReadSessionAsync();
        if (player == kept.Session)
        {
            // Another window may still play, and its line come back just now. From here on it can store nothing more that its file lacks.
            player = await session.TransactAsync(End) ? ended : await ReadSessionAsync();
            if (Read(file) is not { } latest)
                return; // it has sent all
            kept = latest;
        }

        if (player is null || player == ended)
        {
            if (kept.Price is { } price && (await account.Child(price.ProofPath).ReadAsync()).Value as string == price.Proof)
                Take(price, kept.Changes);
            if (await new UnsentDelivery(account, player ?? kept.Session).TrySendAsync(kept.Changes))
            {
                Log.Info($"[UnsentChanges] {kept.Changes.Count} records have come from this device.");
                Delete(file);
                return;
            }

            player = await ReadSessionAsync();
        }

        if (player is null)
        {
            Log.Warning("[UnsentChanges] The account was deleted, and so is what was kept of it on this device."); // the start will tell
            Delete(file);
            return;
        }

        Log.Warning($"[UnsentChanges] The account was played elsewhere. What was kept on this device until {kept.Until:u} is given up.");
        LostPlay = (LostPlay ?? TimeSpan.Zero) + (kept.Until - kept.Since);

        async Task<string?> ReadSessionAsync() => (await session.ReadAsync()).Value as string;

        Transaction End(DatabaseSnapshot stored) => stored.Value as string == kept.Session ? Transaction.Commit(ended) : Transaction.Abort;
    }

    private static void Take(OpenPrice price, Dictionary<string, JsonNode?> changes)
    {
        if (changes.GetValueOrDefault(price.Record)?["amount"] is { } amount)
            amount.ReplaceWith(Math.Max(0, (long)amount - price.Amount)); // as paying in the game does
    }

    private sealed record Kept(string Session, DateTime Since, DateTime Until, Dictionary<string, JsonNode?> Changes, OpenPrice? Price);
}
