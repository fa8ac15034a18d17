using System.Text.Json.Nodes;
using Velmoor.Engine.Json;

namespace Velmoor.Game.Save;

/// <summary>Gathers records that are stored together or not at all, and only then shown to the game.</summary>
internal sealed class SaveCommit
{
    private readonly Dictionary<string, JsonNode?> _changes = [];
    private readonly List<Action> _results = [];

    public void Remove(ISaveDataInstance record, FirebaseRelatedDataHandler handler)
    {
        _changes.Add(record.GetSavePath(), null);
        _results.Add(() => handler.AcceptCommittedRemoval(record));
    }

    public void Add(ISaveDataInstance record, FirebaseRelatedDataHandler handler)
    {
        var values = JsonFormat.Records.ToNode(record)!;
        _changes.Add(record.GetSavePath(), values);
        _results.Add(() => handler.AcceptCommittedData(record, values.ToJsonString()));
    }

    public void AddFields(ISaveDataInstance record, FirebaseRelatedDataHandler handler, string[] names)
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

        _results.Add(() => handler.AcceptCommittedData(record, values.ToJsonString()));
    }

    public async Task SendAsync(FirebaseSaveManager? manager)
    {
        if (manager is not null)
            await manager.CommitAsync(_changes);
        foreach (var show in _results)
            show();
    }
}
