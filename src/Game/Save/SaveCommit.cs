using System.Text.Json.Nodes;
using Velmoor.Engine.Json;

namespace Velmoor.Game.Save;

/// <summary>Gathers records that are stored together or not at all, and then shown to the game.</summary>
internal sealed class SaveCommit
{
    private readonly Dictionary<string, JsonNode?> _changes = [];
    private readonly List<Action> _results = [];

    public void Remove(ISaveDataInstance record, FirebaseRelatedDataHandler handler)
    {
        _changes.Add(record.GetSavePath(), null);
        _results.Add(() => handler.AcceptCommittedRemoval(record));
    }

    public void Add(ISaveDataInstance record, FirebaseRelatedDataHandler handler, string[]? fields)
    {
        var values = JsonFormat.Records.ToNode(record)!.AsObject();
        if (fields is null)
        {
            _changes.Add(record.GetSavePath(), values);
        }
        else
        {
            foreach (var name in values.Select(static field => field.Key).Except(fields).ToList())
                values.Remove(name);
            foreach (var name in fields)
                _changes.Add($"{record.GetSavePath()}/{name}", values.TryGetPropertyValue(name, out var value) ? value : throw new ArgumentException($"Unknown atomic save field: {name}"));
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
