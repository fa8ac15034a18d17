/*
 * Collects node changes by path, each paired with an action that later updates the records in
 * memory. Remove, Add and AddFields fill both and note what the game holds at that moment;
 * SendAsync then commits the changes in one call and runs the actions in the order they were
 * added. If the commit throws, no action runs and memory stays as it was.
 */
using System.Text.Json;
using System.Text.Json.Nodes;
using Velmoor.Engine.Json;
using Velmoor.Game.Items;

namespace Velmoor.Game.Save;

/// <summary>Gathers records that are stored together or not at all, and only then shown to the game.</summary>
internal sealed class SaveCommit
{
    /// <summary>
    /// Keyed by save path. Adding a path twice throws, so one commit holds a single change for it.
    /// </summary>
    private readonly Dictionary<string, JsonNode?> _changes = [];
    private readonly List<Action> _results = [];

    public void Remove(ISaveDataInstance record, FirebaseRelatedDataHandler handler)
    {
        _changes.Add(record.GetSavePath(), null);
        var before = ValuesHeld(record, handler);
        _results.Add(() =>
        {
            if (JsonNode.DeepEquals(before, ValuesHeld(record, handler)))
                handler.AcceptCommittedRemoval(record);
            else
                handler.Remove(handler.GetWithKey(record.KEY) ?? record); // it was set meanwhile, which would bring it back
        });
    }

    public void Add(ISaveDataInstance record, FirebaseRelatedDataHandler handler)
    {
        var values = JsonFormat.Records.ToNode(record)!.AsObject();
        _changes.Add(record.GetSavePath(), values);
        ShowLater(record, handler, values);
    }

    public void AddFields(ISaveDataInstance record, FirebaseRelatedDataHandler handler, string[] names)
    {
        var all = JsonFormat.Records.ToNode(record)!.AsObject();
        var values = new JsonObject();
        foreach (var name in names)
        {
            if (!all.TryGetPropertyValue(name, out var value))
                throw new ArgumentException($"Unknown atomic save field: {name}");
            // A JsonNode can have one parent, and this one still belongs to all, so assigning it
            // uncloned would throw.
            values[name] = value?.DeepClone();
            _changes.Add($"{record.GetSavePath()}/{name}", value);
        }

        ShowLater(record, handler, values);
    }

    public async Task SendAsync(FirebaseSaveManager? manager, CancellationToken appliedByCaller = default)
    {
        if (manager is not null)
            await manager.CommitAsync(_changes);
        // Looked at only after the commit: the changes are stored by then, and just the update in
        // memory is skipped.
        if (appliedByCaller.IsCancellationRequested)
            return;
        foreach (var show in _results)
            show();
    }

    private void ShowLater(ISaveDataInstance record, FirebaseRelatedDataHandler handler, JsonObject values)
    {
        // TimesSet also catches a Set that left the values equal, whose own write could still
        // replace what was committed.
        var (before, timesSet) = (ValuesHeld(record, handler), handler.TimesSet);
        _results.Add(() =>
        {
            var now = ValuesHeld(record, handler);
            if (now is null || (JsonNode.DeepEquals(before, now) && handler.TimesSet == timesSet))
            {
                handler.AcceptCommittedData(record, values.ToJsonString());
                return;
            }

            handler.AcceptCommittedData(record, Merge(before, now, values).ToJsonString());
            handler.Set(handler.GetWithKey(record.KEY)!); // what was set meanwhile lacks the commit, and is stored after it
        });
    }

    /// <summary>Keeps both what the commit changed and what the game changed while it waited. Amounts add up; elsewhere the later change wins.</summary>
    private static JsonObject Merge(JsonNode? before, JsonNode now, JsonObject committed)
    {
        var merged = new JsonObject();
        foreach (var (name, value) in committed)
        {
            // A field the game left alone takes the committed value. An amount changed meanwhile
            // adds both differences: before 10, committed 15, now 8 gives 15 + 8 - 10 = 13. Other
            // changed fields are left out, so the held record keeps its own value.
            if (JsonNode.DeepEquals(before?[name], now[name]))
                merged[name] = value?.DeepClone();
            else if (name == nameof(GameItem.amount))
                merged[name] = Math.Max(0, Number(value) + Number(now[name]) - Number(before?[name]));
        }

        return merged;

        static long Number(JsonNode? node) => node?.Deserialize<long>() ?? 0;
    }

    private static JsonNode? ValuesHeld(ISaveDataInstance record, FirebaseRelatedDataHandler handler) =>
        handler.GetWithKey(record.KEY) is { } held ? JsonFormat.Records.ToNode(held) : null;
}
