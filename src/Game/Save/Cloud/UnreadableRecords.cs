using System.Collections.Concurrent;
using System.Text.Json.Nodes;

namespace Velmoor.Game.Save.Cloud;

/// <summary>
/// The stored records that could not be read. A feature soon writes a new one in their place, and the same update keeps the
/// old value in the account, for support to rescue.
/// </summary>
internal sealed class UnreadableRecords
{
    private readonly ConcurrentDictionary<string, JsonNode?> _values = [];
    private readonly string _asideFolder = $"Unreadable/{Time.UtcNow:yyyy-MM-dd HH:mm:ss}/";

    public void Add(string path, string json) => _values[path] = JsonNode.Parse(json);

    /// <summary>Adds a copy of each unreadable record that the update overwrites.</summary>
    /// <returns>Their paths, to <see cref="Forget"/> once the update is stored.</returns>
    public List<string> SetAsideIn(Dictionary<string, object?> update)
    {
        var overwritten = _values.Keys.Where(record => update.Keys.Any(path => IsWithin(record, path))).ToList();
        foreach (var record in overwritten)
            update[_asideFolder + record] = _values[record];
        return overwritten;
    }

    public void Forget(List<string> paths)
    {
        foreach (var path in paths)
            _values.TryRemove(path, out _);
    }

    private static bool IsWithin(string record, string path) => path == record || path.StartsWith(record + "/", StringComparison.Ordinal);
}
