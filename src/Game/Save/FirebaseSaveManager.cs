using System.Collections.Concurrent;
using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Text.Json;
using System.Text.Json.Nodes;
using Velmoor.Engine.Json;
using Velmoor.Game.Startup;
using Velmoor.Services;
using Velmoor.Services.Database;

namespace Velmoor.Game.Save;

/// <summary>Reads and writes the records of one account in the database.</summary>
internal sealed class FirebaseSaveManager : IDisposable
{
    private static readonly TimeSpan ShutdownFlushTimeout = TimeSpan.FromSeconds(5);

    private readonly ConcurrentDictionary<string, JsonNode?> _unreadable = [];
    private readonly string _asideFolder = string.Create(CultureInfo.InvariantCulture, $"Unreadable/{Time.UtcNow:yyyy-MM-dd HH:mm:ss}/");
    private readonly SaveOutbox _outbox;
    private string? _session;
    private bool _isClosing;

    public string UserGuid { get; private set; }

    /// <summary>The node that holds the whole account.</summary>
    public DatabaseReference Account { get; private set; }

    private string? Refusal =>
        _isClosing ? "Firebase save manager is shutting down and is no longer accepting new writes."
        : AccountSessionManager.AreWritesSuspended ? "Account session is suspended and is no longer accepting new writes."
        : null;

    public FirebaseSaveManager(string userGuid)
    {
        _outbox = new SaveOutbox(HostedServices.Host, SendAsync);
        ChangeSaveManagerGUID(userGuid);
        new SceneObject("SaveWatch") { SurvivesSceneLoads = true }.Add(new SaveWatch(_outbox));
    }

    /// <summary>Everything from now on goes to another account.</summary>
    [MemberNotNull(nameof(UserGuid), nameof(Account))]
    public void ChangeSaveManagerGUID(string userGuid)
    {
        UserGuid = userGuid;
        Account = HostedServices.Database.Root().Child($"users/{userGuid}");
    }

    /// <summary>Reads all records of a kind. One that can't be read is left out, and kept aside before another takes its place.</summary>
    public async Task<IReadOnlyList<ISaveDataInstance>> LoadAllData(Type recordType)
    {
        SameThread.FromHere(); // thousands of records are read where they arrive, not within a frame
        var folder = SavePaths.GetCategoryName(recordType);
        await FlushPendingWritesAsync();
        var records = new List<ISaveDataInstance>();
        foreach (var child in (await Account.Child(folder).ReadAsync()).Children)
        {
            if (Read(recordType, folder + child.Key, child.RawJson) is not { } record)
                continue;
            record.KEY = child.Key;
            records.Add(record);
        }

        return records;
    }

    /// <summary>Writes a record together with all else that changes in this frame.</summary>
    public void SaveData(ISaveDataInstance record)
    {
        MailClaimDiagnostics.LogQueued(record);
        Write(record.GetSavePath(), JsonFormat.Records.ToNode(record));
    }

    public void RemoveData(ISaveDataInstance record) => Write(record.GetSavePath(), null);

    /// <summary>Replaces nodes of the account by path, all or none. Null deletes.</summary>
    public Task CommitAsync(IReadOnlyDictionary<string, JsonNode?> changes)
    {
        if (Refusal is { } refusal)
            return Task.FromException(new OperationCanceledException(refusal));
        _session = AccountSessionManager.CurrentSessionId;
        return _outbox.CommitAsync(changes);
    }

    /// <summary>Waits until all earlier changes have arrived. What is changed later waits until the result is disposed of.</summary>
    public Task<IDisposable> HoldAsync() => _outbox.HoldAsync();

    /// <summary>Waits until all earlier changes have arrived, and tries again what was refused, unless another device plays on.</summary>
    public async Task<SaveFlushResult> FlushPendingWritesAsync()
    {
        SameThread.FromHere(); // at the end of a game its thread stands still
        if (_outbox.HasUnsaved)
            Account.RetryNow();
        return new SaveFlushResult(await _outbox.FlushAsync(givesUp: AccountSessionManager.AreWritesSuspended));
    }

    /// <summary>The end of the game: what has changed last gets a few seconds to arrive.</summary>
    public void Dispose()
    {
        var flush = FlushPendingWritesAsync();
        _isClosing = true;
        if (!HostedServices.Host.Wait(flush, ShutdownFlushTimeout))
            Log.Error($"Firebase shutdown save timed out after {ShutdownFlushTimeout.TotalMilliseconds}ms. Pending writes have NOT been confirmed by the server.");
        else if (!flush.Result.CompletedSuccessfully)
            Log.Error($"Firebase save flush failed for application quitting. {flush.Result}");
    }

    private ISaveDataInstance? Read(Type recordType, string path, string json)
    {
        try
        {
            return (ISaveDataInstance?)JsonFormat.Records.Read(json, recordType);
        }
        catch (JsonException fault)
        {
            Log.Error($"Failed to parse save data at {path}: {fault.Message} Raw json: {json}");
            _unreadable[path] = JsonNode.Parse(json);
            return null;
        }
    }

    private void Write(string path, JsonNode? value)
    {
        if (Refusal is { } refusal)
        {
            Log.Warning($"Firebase write failed for path '{path}': {refusal}");
            return;
        }

        _session = AccountSessionManager.CurrentSessionId;
        _outbox.Add(path, value);
    }

    private async Task SendAsync(IReadOnlyDictionary<string, JsonNode?> changes)
    {
        var update = changes.ToDictionary(change => change.Key, change => (object?)change.Value);
        var replaced = _unreadable.Where(record => changes.Keys.Any(path => path == record.Key || path.StartsWith(record.Key + "/", StringComparison.Ordinal))).ToList();
        foreach (var (path, unreadable) in replaced)
            update[_asideFolder + path] = unreadable;
        if (_session is not null)
            update["Session/Writer"] = _session; // the database refuses all of it once another game holds the account

        try
        {
            await Account.UpdateAsync(update);
        }
        catch (DatabaseException refusal)
        {
            MailClaimDiagnostics.LogOutcome(changes.Keys, "failed");
            if (refusal.Error == DatabaseError.PermissionDenied)
                MainThreadQueue.Post(AccountSessionManager.Suspect);
            throw;
        }

        MailClaimDiagnostics.LogOutcome(changes.Keys, "completed");
        foreach (var (path, _) in replaced)
            _unreadable.TryRemove(path, out _);
    }
}

/// <summary>What became of the changes that a flush has waited for.</summary>
/// <param name="RefusedPaths">The records that the database still does not take.</param>
public sealed record SaveFlushResult(IReadOnlyList<string> RefusedPaths)
{
    public bool CompletedSuccessfully => RefusedPaths.Count == 0;

    public override string ToString() => CompletedSuccessfully ? "All saved" : $"Not saved: {string.Join(", ", RefusedPaths)}";
}
