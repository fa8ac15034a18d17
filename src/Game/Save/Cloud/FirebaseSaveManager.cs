using System.Text.Json;
using System.Text.Json.Nodes;
using Velmoor.Engine.Json;
using Velmoor.Game.Startup;
using Velmoor.Services;
using Velmoor.Services.Database;

namespace Velmoor.Game.Save.Cloud;

/// <summary>Reads and writes the records of one account in the database.</summary>
internal sealed class FirebaseSaveManager
{
    public const SaveDurabilityLevel DurabilityLevel = SaveDurabilityLevel.DiskBackedPendingWrites;

    private readonly DatabaseReference _root = HostedServices.Database.Root();
    private readonly UnreadableRecords _unreadable = new();
    private readonly SaveOutbox _outbox;
    private readonly UnsentChanges _unsent;
    private bool _rejectNewWrites;

    public string CurrentDatabaseUrl { get; } = HostedServices.Host.Settings.DatabaseUrl;
    public string UserGuid => _unsent.UserGuid;

    /// <summary>The node that holds the whole account.</summary>
    public DatabaseReference Account => _root.Child(SavePaths.OfAccount(UserGuid));

    private string? Refusal =>
        _rejectNewWrites ? "Firebase save manager is shutting down and is no longer accepting new writes."
        : AccountSessionManager.AreWritesSuspended ? "Account session is suspended and is no longer accepting new writes."
        : null;

    public FirebaseSaveManager(UnsentChanges unsent)
    {
        _unsent = unsent;
        _outbox = new SaveOutbox(HostedServices.Host, SendAsync, unsent);
        new SceneObject("SaveWatch") { SurvivesSceneLoads = true }.Add(new SaveWatch(_outbox));
    }

    /// <summary>Everything from now on goes to another account.</summary>
    public void ChangeSaveManagerGUID(string userGuid) => _unsent.MoveTo(userGuid);

    /// <summary>The plain value at a path from the database's root; null when nothing is there.</summary>
    public async Task<object?> SimpleLoad(string path) => (await _root.Child(path).ReadAsync()).Value;

    /// <summary>Reads all records of a kind. One that can't be read is left out, and kept aside before another takes its place.</summary>
    public async Task<IReadOnlyList<ISaveDataInstance>> LoadAllData(Type recordType)
    {
        SameThread.FromHere(); // thousands of records are read where they arrive, not within a frame
        var folder = SavePaths.GetCategoryName(recordType);
        await FlushPendingWritesAsync();
        var records = new List<ISaveDataInstance>();
        foreach (var child in (await Account.Child(folder).ReadAsync()).Children)
        {
            var json = child.RawJson;
            if (Parse(recordType, folder + child.Key, json) is { } record)
            {
                record.KEY = child.Key;
                records.Add(record);
            }
            else
            {
                _unreadable.Add(folder + child.Key, json);
            }
        }

        return records;
    }

    /// <summary>Writes a record together with all else that changes in this frame.</summary>
    public void SaveData(ISaveDataInstance record)
    {
        var (path, values) = (record.GetSavePath(), JsonFormat.Records.ToNode(record));
        MailClaimDiagnostics.LogQueued(path, values, UserGuid);
        TrackWrite(path, values);
    }

    public void RemoveData(ISaveDataInstance record)
    {
        Log.Info($"Removing data from: {FullPath(record.GetSavePath())}");
        TrackWrite(record.GetSavePath(), null);
    }

    /// <summary>Writes a record by itself. A failure is the caller's.</summary>
    public Task AsyncSet(ISaveDataInstance record) => CommitAsync(new() { [record.GetSavePath()] = JsonFormat.Records.ToNode(record) });

    /// <summary>Writes one field of a record by itself. A failure is the caller's.</summary>
    public Task AsyncSaveDataDirectlyToField(ISaveDataInstance record, object? value, string field) =>
        CommitAsync(new() { [$"{record.GetSavePath()}/{field}"] = JsonFormat.Records.ToNode(value) });

    /// <summary>Replaces nodes of the account by path, all or none. Null deletes.</summary>
    /// <param name="commit">What the game's records lack until <see cref="EndCommit"/>; null where they have it.</param>
    public Task CommitAsync(Dictionary<string, JsonNode?> changes, SaveCommit? commit = null)
    {
        if (Refusal is { } refusal)
            return Task.FromException(new OperationCanceledException(refusal));
        _unsent.Session = AccountSessionManager.CurrentSessionId;
        return _outbox.CommitAsync(changes, commit);
    }

    /// <inheritdoc cref="SaveOutbox.EndCommit"/>
    public void EndCommit(SaveCommit commit) => _outbox.EndCommit(commit);

    /// <summary>Removes a node from the database's root, once all earlier changes have arrived: one of them would bring it back.</summary>
    public async Task RemoveByPathAsync(string path, CancellationToken givenUp)
    {
        await FlushPendingWritesAsync();
        await _root.Child(path).RemoveAsync(givenUp);
        await _outbox.FlushAsync(givesUp: true); // not before: a player whose account could not be removed plays on
    }

    /// <inheritdoc cref="SaveOutbox.Hold"/>
    public SaveHold Hold(OpenPrice? price = null) => _outbox.Hold(price);

    /// <inheritdoc cref="UnsentChanges.IsWhole"/>
    public bool IsUnsentWhole => _unsent.IsWhole;

    /// <inheritdoc cref="SaveOutbox.Keep"/>
    public void KeepUnsent() => _outbox.Keep();

    /// <summary>Refuses all further writes.</summary>
    public void BeginShutdown() => _rejectNewWrites = true;

    /// <summary>Waits until all earlier changes have arrived, and tries again what was refused, unless another device plays on.</summary>
    public async Task<SaveFlushResult> FlushPendingWritesAsync()
    {
        SameThread.FromHere(); // at the end of a game its thread stands still
        if (_outbox.HasUnsaved)
            _root.RetryNow();
        return new SaveFlushResult(DurabilityLevel, await _outbox.FlushAsync(givesUp: AccountSessionManager.IsUnsavedPlayVoid));
    }

    private string FullPath(string path) => SavePaths.InAccount(UserGuid, path);

    private ISaveDataInstance? Parse(Type recordType, string path, string json)
    {
        if (!json.StartsWith('{'))
        {
            Log.Error($"Skipping malformed save data at {FullPath(path)}. Expected JSON object but got: {json}");
            return null;
        }

        try
        {
            return (ISaveDataInstance?)JsonFormat.Records.Read(json, recordType);
        }
        catch (JsonException fault)
        {
            Log.Error($"Failed to parse save data at {FullPath(path)}: {fault.Message} Raw json: {json}");
            return null;
        }
    }

    private void TrackWrite(string path, JsonNode? value)
    {
        if (Refusal is { } refusal)
        {
            if (_rejectNewWrites)
                MailClaimDiagnostics.LogRejected(path, UserGuid);
            Log.Warning($"Firebase write failed for path '{path}': {refusal}");
            return;
        }

        _unsent.Session = AccountSessionManager.CurrentSessionId;
        _outbox.Add(path, value);
    }

    private async Task SendAsync(IReadOnlyDictionary<string, JsonNode?> changes)
    {
        var update = changes.ToDictionary(change => change.Key, change => (object?)change.Value);
        var setAside = _unreadable.SetAsideIn(update);
        if (_unsent.Session is { } session)
            update["Session/Writer"] = session; // the database refuses all of it once another game holds the account

        try
        {
            await Account.UpdateAsync(update);
        }
        catch (DatabaseException refusal)
        {
            if (!_outbox.HasRefused) // once, not at each retry
                MailClaimDiagnostics.LogFailed(changes.Keys, UserGuid, refusal);
            throw;
        }

        MailClaimDiagnostics.LogCompleted(changes.Keys, UserGuid);
        _unreadable.Forget(setAside);
    }
}
