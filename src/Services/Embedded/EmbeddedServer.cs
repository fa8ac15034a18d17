using System.Collections.ObjectModel;
using Microsoft.Data.Sqlite;
using Velmoor.Services.Accounts;
using Velmoor.Services.Accounts.Server;
using Velmoor.Services.Database.Server;

namespace Velmoor.Services.Embedded;

/// <summary>Accounts and database without a hosted project. Games that share a server meet on its leaderboards.</summary>
public sealed class EmbeddedServer : IDisposable
{
    private const int CheapPasswordRounds = 1_000;
    private const string Saves = "users";

    private readonly TimeProvider _time;
    private readonly EmbeddedStore _store;
    private readonly EmbeddedAccounts _accounts;
    private readonly EmbeddedDatabase _database;

    /// <param name="time">What the games take for the server's time.</param>
    /// <param name="dataFolder">The player's; null keeps everything in memory.</param>
    /// <param name="report">Hears what a player or developer should know.</param>
    /// <param name="nodes">
    /// What operators publish, as <see cref="OperatorNodes"/> reads it. Null leaves it as it was; a new store has what the game was built with.
    /// </param>
    /// <exception cref="IOException">The folder can't be used.</exception>
    public EmbeddedServer(
        TimeProvider time, string? dataFolder = null, Action<string>? report = null, IReadOnlyDictionary<string, string>? nodes = null)
    {
        _time = time;
        try
        {
            _store = new EmbeddedStore(OwnFile.In(dataFolder, "services.db"), report, time);
            var rounds = dataFolder is null ? CheapPasswordRounds : PasswordHash.SlowRounds; // what ends with the process needs no armour
            _accounts = new EmbeddedAccounts(_store, time) { PasswordRounds = rounds };
            _database = new EmbeddedDatabase(_store, _accounts, time);

            // Account ids are random, so experiments would keep a game in memory from repeating by its seed.
            nodes ??= _store.Read(OperatorNodes.ArePublished) ? ReadOnlyDictionary<string, string>.Empty : OperatorNodes.Shipped;
            _database.Publish(nodes.Where(node => dataFolder is not null || node.Key != OperatorNodes.ExperimentRegistry));
        }
        catch (Exception disk) when (disk is SqliteException or UnauthorizedAccessException)
        {
            _store?.Dispose();
            throw new IOException(disk.Message, disk);
        }
    }

    /// <summary>In place of a random one. Experiments choose by the id, so a game that is to repeat by its seed needs this.</summary>
    public string? FirstAccountId
    {
        get => _accounts.FirstId;
        init => _accounts.FirstId = value;
    }

    /// <inheritdoc cref="EmbeddedStore.Mishap"/>
    public StoreMishap? Mishap => _store.Mishap;

    public void ForgetMishap() => _store.ForgetMishap();

    public bool HasPlayers => _store.Read(store => new StoredData(store).Exists(Saves));

    /// <summary>Those who have played on this data folder. Where that isn't known, everybody who has a save here and isn't known for a visitor.</summary>
    public IReadOnlyList<Account> FindAccounts()
    {
        var saves = _store.Read(store => new StoredData(store).ListKeys(Saves).ToList()).ToLookup(_accounts.IsAtHome);
        return [.. (saves[true].Any() ? saves[true] : saves[null]).Select(uid => new Account(uid, _accounts.FindEmail(uid)))];
    }

    /// <summary>Lets the owner of the data folder back into an account whose sign-in is lost. No request from outside gets here.</summary>
    /// <returns>The account's refresh token; null where it has no save.</returns>
    public string? Readmit(string uid) => _store.Read(store => new StoredData(store).Exists($"{Saves}/{uid}")) ? _accounts.Readmit(uid) : null;

    /// <summary>The line of one game.</summary>
    /// <param name="time">The game's own clock, which measures the delays on the line. A real one moves all work off the game's thread.</param>
    public EmbeddedHandler Connect(TimeProvider time, Faults? faults = null) => new(_time, _accounts, _database)
    {
        LineTime = time,
        WorksInBackground = time == TimeProvider.System,
        Faults = faults ?? new Faults(),
        Sync = _store.SyncAsync,
    };

    /// <summary>Replaces a node by a JSON text, as an operator does.</summary>
    public void Publish(string path, string json) => _database.Publish([new(path, json)]);

    /// <summary>Replaces those of the nodes that are different.</summary>
    /// <returns>Their paths.</returns>
    /// <exception cref="IOException">The disk is full, or can't be written to. Nothing has changed.</exception>
    public IReadOnlyList<string> Publish(IReadOnlyDictionary<string, string> nodes)
    {
        try
        {
            return _database.Publish(nodes);
        }
        catch (Exception disk) when (EmbeddedStore.IsDiskTrouble(disk))
        {
            throw new IOException(disk.Message, disk);
        }
    }

    public void Dispose()
    {
        _database.Dispose();
        _store.Dispose();
    }
}
