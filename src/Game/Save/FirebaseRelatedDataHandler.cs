using System.Text.Json.Nodes;
using Velmoor.Engine.Json;

namespace Velmoor.Game.Save;

/// <summary>The account's records of one kind. Features share them: whoever asks gets the same object.</summary>
/// <param name="manager">Null keeps them in memory.</param>
internal sealed class FirebaseRelatedDataHandler(Type recordType, FirebaseSaveManager? manager)
{
    private readonly OrderedDictionary<string, ISaveDataInstance> _records = [];
    private readonly HashSet<string> _changedWhileReading = [];
    private readonly AsyncLock _reading = new();

    public string TypeName => recordType.Name;
    public IReadOnlyCollection<ISaveDataInstance> Records => _records.Values;

    /// <summary>Why the records could not be read at the start. A late answer is taken all the same.</summary>
    public Exception? InitialLoadException { get; private set; }

    /// <summary>Tells a waiting commit that records were written meanwhile, be it with the values that they had.</summary>
    public int TimesSet { get; private set; }

    public async Task LoadData(float timeoutSeconds)
    {
        try
        {
            await ReloadData().Within(timeoutSeconds, $"load {TypeName}");
        }
        catch (Exception failure)
        {
            InitialLoadException = failure;
            Log.Error($"Failed to load save data for {TypeName}: {failure.Message}");
        }
    }

    /// <summary>Reads all records again. Those that features hold stay the same objects.</summary>
    public async Task ReloadData()
    {
        if (manager is null)
            return;

        using var turn = await _reading.Enter();
        _changedWhileReading.Clear();
        var stored = await manager.LoadAllData(recordType);

        // What was changed meanwhile is newer than the answer.
        var gone = _records.Keys.Except(stored.Select(record => record.KEY)).Except(_changedWhileReading).ToList();
        foreach (var key in gone)
            _records.Remove(key);
        foreach (var record in stored.Where(record => !_changedWhileReading.Contains(record.KEY)).ToList())
            AcceptCommittedData(record);
    }

    public ISaveDataInstance? GetWithKey(string key) => _records.GetValueOrDefault(key);

    public void Set(ISaveDataInstance record)
    {
        TimesSet++;
        if (!CanSave(record))
            return;
        Keep(record);
        manager?.SaveData(record);
    }

    /// <summary>Keeps the record once the database has it.</summary>
    public async Task AsyncSet(ISaveDataInstance record)
    {
        if (!CanSave(record))
            return;

        try
        {
            if (manager is not null)
                await manager.CommitAsync(new Dictionary<string, JsonNode?> { [record.GetSavePath()] = JsonFormat.Records.ToNode(record) });
        }
        catch (Exception failure)
        {
            Log.Error($"Async save failed for {TypeName} with key '{record.KEY}': {failure.Message}");
            throw;
        }

        Keep(record);
    }

    /// <summary>Stores one field of a record that holds its new value already.</summary>
    public async Task AsyncSaveDirectlyToField(ISaveDataInstance record, object? value, string field)
    {
        if (!CanSave(record))
            return;
        Keep(record);
        if (manager is null)
            return;

        try
        {
            await manager.CommitAsync(new Dictionary<string, JsonNode?> { [$"{record.GetSavePath()}/{field}"] = JsonFormat.Records.ToNode(value) });
        }
        catch
        {
            manager.SaveData(record); // few callers wait for the answer, so the field gets its further chances here
            throw;
        }
    }

    /// <summary>Takes the very object out of memory. What is stored under its key goes in any case.</summary>
    public void Remove(ISaveDataInstance record)
    {
        if (!CanSave(record))
            return;
        if (GetWithKey(record.KEY) == record)
            AcceptCommittedRemoval(record);
        manager?.RemoveData(record);
    }

    public void RemoveAll()
    {
        foreach (var record in _records.Values.ToList())
            Remove(record);
    }

    /// <summary>Takes over what is stored already: all of it, or what a text names.</summary>
    public void AcceptCommittedData(ISaveDataInstance committed, string? fieldJson = null)
    {
        NoteChange(committed.KEY);
        if (GetWithKey(committed.KEY) is { } held)
            JsonFormat.Records.Overwrite(held, fieldJson ?? JsonFormat.Records.Write(committed));
        else
            _records.Add(committed.KEY, committed);
    }

    public void AcceptCommittedRemoval(ISaveDataInstance removed)
    {
        NoteChange(removed.KEY);
        _records.Remove(removed.KEY);
    }

    /// <summary>Without a key, a record's place is the folder of all its kind.</summary>
    public bool CanSave(ISaveDataInstance record)
    {
        var isKeyed = !string.IsNullOrWhiteSpace(record.KEY) && !record.KEY.Contains('/');
        if (!isKeyed)
            Log.Error($"Data key is null or empty in {TypeName}, or holds a slash: '{record.KEY}'");
        return isKeyed;
    }

    private void Keep(ISaveDataInstance record)
    {
        NoteChange(record.KEY);
        _records[record.KEY] = record;
    }

    private void NoteChange(string key)
    {
        if (!AccountSessionManager.AreWritesSuspended) // else it is stored nowhere, and what another device did counts
            _changedWhileReading.Add(key);
    }
}
