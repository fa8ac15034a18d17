using System.Diagnostics.CodeAnalysis;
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
    /// <summary>On purpose: changes that were sent days later would overwrite what another device has played since.</summary>
    public const SaveDurabilityLevel DurabilityLevel = SaveDurabilityLevel.MemoryOnlyPendingWrites;

    private readonly DatabaseReference _root = HostedServices.Database.Root();
    private readonly UnreadableRecords _unreadable = new();
    private readonly SaveOutbox _outbox;
    private string? _session;
    private bool _rejectNewWrites;

    public string CurrentDatabaseUrl { get; } = HostedServices.Host.Settings.DatabaseUrl;
    public string UserGuid { get; private set; }

    /// <summary>The node that holds the whole account.</summary>
    public DatabaseReference Account => _root.Child(SavePaths.OfAccount(UserGuid));

    private string? Refusal =>
        _rejectNewWrites ? "Firebase save manager is shutting down and is no longer accepting new writes."
        : AccountSessionManager.AreWritesSuspended ? "Account session is suspended and is no longer accepting new writes."
        : null;

    public FirebaseSaveManager(string userGuid)
    {
        _outbox = new SaveOutbox(HostedServices.Host, SendAsync);
        ChangeSaveManagerGUID(userGuid);
        new SceneObject("SaveWatch") { SurvivesSceneLoads = true }.Add(new SaveWatch(_outbox));
    }

    /// <summary>Everything from now on goes to another account.</summary>
    [MemberNotNull(nameof(UserGuid))]
    public void ChangeSaveManagerGUID(string userGuid) => UserGuid = userGuid;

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
    public Task CommitAsync(Dictionary<string, JsonNode?> changes)
    {
        if (Refusal is { } refusal)
            return Task.FromException(new OperationCanceledException(refusal));
        _session = AccountSessionManager.CurrentSessionId;
        return _outbox.CommitAsync(changes);
    }

    /// <summary>Removes a node from the database's root, once all earlier changes have arrived: one of them would bring it back.</summary>
    public async Task RemoveByPathAsync(string path)
    {
        await FlushPendingWritesAsync();
        await _root.Child(path).RemoveAsync();
    }

    /// <inheritdoc cref="SaveOutbox.Hold"/>
    public SaveHold Hold() => _outbox.Hold();

    /// <summary>Refuses all further writes.</summary>
    public void BeginShutdown() => _rejectNewWrites = true;

    /// <summary>Waits until all earlier changes have arrived, and tries again what was refused, unless another device plays on.</summary>
    public async Task<SaveFlushResult> FlushPendingWritesAsync()
    {
        SameThread.FromHere(); // at the end of a game its thread stands still
        if (_outbox.HasUnsaved)
            _root.RetryNow();
        return new SaveFlushResult(DurabilityLevel, await _outbox.FlushAsync(givesUp: AccountSessionManager.AreWritesSuspended));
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

        _session = AccountSessionManager.CurrentSessionId;
        _outbox.Add(path, value);
    }

    private async Task SendAsync(IReadOnlyDictionary<string, JsonNode?> changes)
    {
        var update = changes.ToDictionary(change => change.Key, change => (object?)change.Value);
        var setAside = _unreadable.SetAsideIn(update);
        if (_session is not null)
            update["Session/Writer"] = _session; // the database refuses all of it once another game holds the account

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
