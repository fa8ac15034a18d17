using System.Text.Json;
using System.Text.Json.Nodes;
using Velmoor.Engine.Json;

namespace Velmoor.Game.Save.Cloud;

/// <summary>Gathers records that are stored together or not at all, and only then shown to the game.</summary>
/// <param name="manager">Null in a game without an account.</param>
internal sealed class SaveCommit(FirebaseSaveManager? manager, IReadOnlyDictionary<Type, IFirebaseSaveDataHandler> handlers)
{
    private const string Amount = "amount"; // of currencies, materials and all other items
    private const string UnkeyedAddition = "Atomic save requires keyed Firebase records.";

    private readonly Dictionary<string, JsonNode?> _changes = [];
    private readonly List<Touched> _touched = [];

    /// <summary>What it makes of its records, whole also where it stores only some of their fields.</summary>
    public Dictionary<string, JsonNode?> Records => _touched.ToDictionary(
        static touched => touched.Path, static touched => touched.After is null ? null : (JsonNode?)Lay(touched.After, over: touched.Before));

    /// <inheritdoc cref="SaveHandler.CommitAtomicallyAsync"/>
    public Task SaveAtomicallyAsync(IEnumerable<ISaveDataInstance> records, IReadOnlyDictionary<string, string[]>? fields)
    {
        foreach (var record in records)
        {
            var cache = Find<ICommittedSaveDataCache>(record, "Atomic save handler is unavailable: ");
            RequireKey(record, UnkeyedAddition);
            if (fields?.GetValueOrDefault(record.GetSavePath()) is { } names)
                AddFields(record, cache, names);
            else
                Add(record, cache);
        }

        return SendAsync(CancellationToken.None);
    }

    /// <inheritdoc cref="SaveHandler.CommitReplacementAtomicallyAsync"/>
    public Task ReplaceAtomicallyAsync(
        IEnumerable<ISaveDataInstance> additions, IEnumerable<ISaveDataInstance> removals, CancellationToken appliedByCaller)
    {
        const string unavailable = "Atomic replacement cache is unavailable: ";
        foreach (var record in removals)
        {
            RequireKey(record, "Atomic removal requires keyed Firebase records.");
            Remove(record, Find<ICommittedSaveReplacementCache>(record, unavailable));
        }

        foreach (var record in additions)
        {
            RequireKey(record, UnkeyedAddition);
            Add(record, Find<ICommittedSaveReplacementCache>(record, unavailable));
        }

        return SendAsync(appliedByCaller);
    }

    /// <summary>
    /// Lets later changes hold the commit, too. The game's own records lack it until it is stored, and would take a part of it back.
    /// </summary>
    public void LayUnder(Dictionary<string, JsonNode?> laterRecords)
    {
        foreach (var touched in _touched)
        {
            if (laterRecords.GetValueOrDefault(touched.Path) is { } later)
                laterRecords[touched.Path] = touched.After is null ? null : Lay(Merge(touched.Before, later, touched.After), over: later);
        }
    }

    private static void RequireKey(ISaveDataInstance record, string message)
    {
        if (!record.IsKeyed())
            throw new ArgumentException(message);
    }

    private TCache Find<TCache>(ISaveDataInstance record, string unavailable) where TCache : ICommittedSaveDataCache =>
        handlers.GetValueOrDefault(record.GetType()) is TCache { InitialLoadException: null } cache
            ? cache
            : throw new InvalidOperationException(unavailable + record.GetType().Name);

    private void Remove(ISaveDataInstance record, ICommittedSaveReplacementCache cache)
    {
        _changes.Add(record.GetSavePath(), null);
        Touch(record, cache, after: null);
    }

    private void Add(ISaveDataInstance record, ICommittedSaveDataCache cache)
    {
        var values = JsonFormat.Records.ToNode(record)!.AsObject();
        _changes.Add(record.GetSavePath(), values);
        Touch(record, cache, values);
    }

    private void AddFields(ISaveDataInstance record, ICommittedSaveDataCache cache, string[] names)
    {
        var all = JsonFormat.Records.ToNode(record)!.AsObject();
        var values = new JsonObject();
        foreach (var name in names)
        {
            if (!all.TryGetPropertyValue(name, out var value))
                throw new ArgumentException($"Unknown atomic save field: {name}");
            values[name] = value?.DeepClone();
            _changes.Add($"{record.GetSavePath()}/{name}", value);
        }

        Touch(record, cache, values);
    }

    private void Touch(ISaveDataInstance record, ICommittedSaveDataCache cache, JsonObject? after) =>
        _touched.Add(new Touched(record, cache, ValuesHeld(record, cache), after, cache.TimesSet));

    private async Task SendAsync(CancellationToken appliedByCaller)
    {
        using var applied = appliedByCaller.Register(EndCommit);
        try
        {
            if (manager is not null)
                await manager.CommitAsync(_changes, this);
        }
        catch
        {
            if (!appliedByCaller.IsCancellationRequested)
                _touched.ForEach(TakeBack);
            throw;
        }
        finally
        {
            EndCommit();
        }

        if (!appliedByCaller.IsCancellationRequested)
            _touched.ForEach(Show);

        void EndCommit() => manager?.EndCommit(this);
    }

    private static void Show(Touched touched)
    {
        var (record, cache, before, after, timesSet) = touched;
        var now = ValuesHeld(record, cache);
        var hasChanged = !JsonNode.DeepEquals(before, now);
        if (after is null)
        {
            if (hasChanged)
                cache.Remove(cache.GetWithKey(record.KEY) ?? record); // it was set meanwhile, which would bring it back
            else
                ((ICommittedSaveReplacementCache)cache).AcceptCommittedRemoval(record);
        }
        else if (now is null || (!hasChanged && cache.TimesSet == timesSet))
        {
            cache.AcceptCommittedData(record, after.ToJsonString());
        }
        else
        {
            cache.AcceptCommittedData(record, Merge(before, now, after).ToJsonString());
            cache.Set(cache.GetWithKey(record.KEY)!);
        }
    }

    /// <summary>What was set meanwhile has been stored with the commit under it.</summary>
    private static void TakeBack(Touched touched)
    {
        if (touched.Cache.TimesSet != touched.TimesSet && touched.Cache.GetWithKey(touched.Record.KEY) is { } held)
            touched.Cache.Set(held);
    }

    /// <summary>Keeps both what the commit changed and what the game changed while it waited. Amounts add up; elsewhere the later change wins.</summary>
    private static JsonObject Merge(JsonNode? before, JsonNode now, JsonObject committed)
    {
        var merged = new JsonObject();
        foreach (var (name, value) in committed)
        {
            if (JsonNode.DeepEquals(before?[name], now[name]))
                merged[name] = value?.DeepClone();
            else if (name == Amount)
                merged[name] = Math.Max(0, Number(value) + Number(now[name]) - Number(before?[name]));
        }

        return merged;

        static long Number(JsonNode? node) => node?.Deserialize<long>() ?? 0;
    }

    private static JsonNode Lay(JsonObject fields, JsonNode? over)
    {
        var record = over?.DeepClone() ?? new JsonObject();
        foreach (var (name, value) in fields)
            record[name] = value?.DeepClone();
        return record;
    }

    private static JsonNode? ValuesHeld(ISaveDataInstance record, ICommittedSaveDataCache cache) =>
        cache.GetWithKey(record.KEY) is { } held ? JsonFormat.Records.ToNode(held) : null;

    /// <param name="Before">What the game held when the commit began; null for nothing.</param>
    /// <param name="After">The fields that are stored; null removes the record.</param>
    /// <param name="TimesSet">Of all records of the kind, when the commit began.</param>
    private sealed record Touched(ISaveDataInstance Record, ICommittedSaveDataCache Cache, JsonNode? Before, JsonObject? After, int TimesSet)
    {
        public string Path { get; } = Record.GetSavePath();
    }
}
