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
    private readonly List<Action> _results = [];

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
        var before = ValuesHeld(record, cache);
        _results.Add(() =>
        {
            if (JsonNode.DeepEquals(before, ValuesHeld(record, cache)))
                cache.AcceptCommittedRemoval(record);
            else
                cache.Remove(cache.GetWithKey(record.KEY) ?? record); // it was set meanwhile, which would bring it back
        });
    }

    private void Add(ISaveDataInstance record, ICommittedSaveDataCache cache)
    {
        var values = JsonFormat.Records.ToNode(record)!.AsObject();
        _changes.Add(record.GetSavePath(), values);
        ShowLater(record, cache, values);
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

        ShowLater(record, cache, values);
    }

    private async Task SendAsync(CancellationToken appliedByCaller)
    {
        if (manager is not null)
            await manager.CommitAsync(_changes);
        if (appliedByCaller.IsCancellationRequested)
            return;
        foreach (var show in _results)
            show();
    }

    private void ShowLater(ISaveDataInstance record, ICommittedSaveDataCache cache, JsonObject values)
    {
        var (before, timesSet) = (ValuesHeld(record, cache), cache.TimesSet);
        _results.Add(() =>
        {
            var now = ValuesHeld(record, cache);
            if (now is null || (JsonNode.DeepEquals(before, now) && cache.TimesSet == timesSet))
            {
                cache.AcceptCommittedData(record, values.ToJsonString());
                return;
            }

            cache.AcceptCommittedData(record, Merge(before, now, values).ToJsonString());
            cache.Set(cache.GetWithKey(record.KEY)!); // what was set meanwhile lacks the commit, and is stored after it
        });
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

    private static JsonNode? ValuesHeld(ISaveDataInstance record, ICommittedSaveDataCache cache) =>
        cache.GetWithKey(record.KEY) is { } held ? JsonFormat.Records.ToNode(held) : null;
}
