/*
 * Keeps an ordered in-memory copy of the records of one type, by their KEY, and mirrors changes to
 * the database through the manager. Set and Remove work on memory at once and queue the write,
 * while AsyncSet waits for the database before it touches memory. Load and reload share ReadAsync,
 * which merges the stored records into the copy but spares keys that changed while it waited. The
 * Accept methods take over what is stored already, so they change memory without writing.
 */
using System.Reflection;
using Velmoor.Engine.Json;

namespace Velmoor.Game.Save.Cloud;

/// <summary>Holds the records of one kind in memory, and passes each change on to the database.</summary>
/// <param name="manager">Null keeps them in memory only.</param>
/// <param name="unsaved">Hears of each record that is handed back; null outside of tests.</param>
internal sealed class FirebaseRelatedDataHandler(Type recordType, FirebaseSaveManager? manager, UnsavedChanges? unsaved) : ICommittedSaveReplacementCache
{
    private readonly OrderedDictionary<string, ISaveDataInstance> _records = [];
    private readonly HashSet<string> _changedWhileReading = [];
    private readonly AsyncLock _reading = new();

    public string TypeName => recordType.Name;
    /// <summary>
    /// A record type without SavedInAttribute fails here, while the handler is being constructed.
    /// </summary>
    public bool IsFromOthers { get; } = recordType.GetCustomAttribute<SavedInAttribute>()!.IsFromOthers;
    public Exception? InitialLoadException { get; private set; }
    public Exception? ReloadException { get; private set; }
    /// <summary>
    /// Counts the Set calls whose key passed the check, even with unchanged values; the async
    /// writes and committed data leave it alone.
    /// </summary>
    public int TimesSet { get; private set; }

    public void SetInitialLoadException(Exception failure) => InitialLoadException = failure;

    public async Task LoadData()
    {
        try
        {
            await ReadAsync();
        }
        catch (Exception failure)
        {
            InitialLoadException = failure;
            Log.Error($"Failed to load save data for {TypeName}: {failure}");
        }
    }

    public async Task ReloadData()
    {
        try
        {
            await ReadAsync();
            ReloadException = null; // not before: the caller of an earlier reload may not have seen its failure yet
        }
        catch (Exception failure)
        {
            ReloadException = failure;
            Log.Write(DatabaseFailures.GetLogLevel(failure), $"Failed to reload save data for {TypeName}: {failure}");
        }
    }

    public ISaveDataInstance? GetWithKey(string key) => _records.GetValueOrDefault(key);

    public IReadOnlyCollection<ISaveDataInstance> GetAll() => _records.Values;

    public void Set(ISaveDataInstance record)
    {
        if (!FirebaseCheckUpAllPass(record))
            return;
        TimesSet++;
        Keep(record);
        manager?.SaveData(record);
    }

    public async Task AsyncSet(ISaveDataInstance record)
    {
        if (!FirebaseCheckUpAllPass(record))
            return;

        try
        {
            // Memory follows only after the database has the record, so a failed write leaves the
            // collection as it was and the caller gets the exception.
            if (manager is not null)
                await manager.AsyncSet(record);
        }
        catch (Exception failure)
        {
            Log.Error($"Async save failed for {TypeName} with key '{record.KEY}': {failure}");
            throw;
        }

        Keep(record);
    }

    public async Task AsyncSaveDirectlyToField(ISaveDataInstance record, object? value, string fieldPath)
    {
        if (!FirebaseCheckUpAllPass(record))
            return;
        Keep(record);
        if (manager is null)
            return;

        try
        {
            await manager.AsyncSaveDataDirectlyToField(record, value, fieldPath);
        }
        catch
        {
            manager.SaveData(record); // few callers wait for the answer, so the field is retried with its record
            throw;
        }
    }

    public void Remove(ISaveDataInstance record)
    {
        if (!FirebaseCheckUpAllPass(record))
            return;
        if (GetWithKey(record.KEY) == record)
            AcceptCommittedRemoval(record);
        manager?.RemoveData(record);
    }

    public void RemoveAll()
    {
        // Loops over a copy, because Remove takes entries out of the dictionary meanwhile.
        foreach (var record in _records.Values.ToList())
            Remove(record);
    }

    public void AcceptCommittedData(ISaveDataInstance committed, string? fieldJson = null)
    {
        NoteChange(committed.KEY);
        // A held record is overwritten in place, so that features keep their object, and fieldJson
        // limits what changes. When none is held, the whole committed object is added, even if
        // fieldJson is given.
        if (GetWithKey(committed.KEY) is { } held)
            JsonFormat.Records.Overwrite(held, fieldJson ?? JsonFormat.Records.Write(committed));
        else
            _records.Add(committed.KEY, committed);
        unsaved?.Note(_records[committed.KEY]);
    }

    public void AcceptCommittedRemoval(ISaveDataInstance removed)
    {
        NoteChange(removed.KEY);
        Drop(removed.KEY);
    }

    private async Task ReadAsync()
    {
        if (manager is null)
            return;

        // One read at a time: a second would clear the noted keys that the first still needs after
        // its await.
        using var turn = await _reading.Enter();
        // LoadAllData flushes earlier writes before it reads, so only changes from here on need to
        // be remembered.
        _changedWhileReading.Clear();
        var stored = await manager.LoadAllData(recordType);

        // What was changed meanwhile is newer than the answer.
        var gone = _records.Keys.Except(stored.Select(record => record.KEY)).Except(_changedWhileReading).ToList();
        // With A, B and C held, A and D stored, and C changed during the wait, only B is dropped;
        // A is then overwritten in place, D is added and C is left alone.
        foreach (var key in gone)
            Drop(key);
        foreach (var record in stored.Where(record => !_changedWhileReading.Contains(record.KEY)).ToList())
            AcceptCommittedData(record);
    }

    private bool FirebaseCheckUpAllPass(ISaveDataInstance record)
    {
        if (record.IsKeyed())
            return true;
        Log.Error($"Data key is null or empty in {TypeName}, or holds a slash: '{record.KEY}'");
        return false;
    }

    private void Keep(ISaveDataInstance record)
    {
        NoteChange(record.KEY);
        // When another object takes over the key, the old one must no longer count as unsaved; the
        // same object is simply noted again.
        if (GetWithKey(record.KEY) is { } replaced && replaced != record)
            unsaved?.Forget(replaced);
        _records[record.KEY] = record; // in the place of the old one
        unsaved?.Note(record);
    }

    private void Drop(string key)
    {
        if (_records.Remove(key, out var record))
            unsaved?.Forget(record);
    }

    private void NoteChange(string key)
    {
        if (!AccountSessionManager.AreWritesSuspended) // else it is stored nowhere, and what another device did counts
            _changedWhileReading.Add(key);
    }
}
