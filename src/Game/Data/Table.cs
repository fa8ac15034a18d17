using System.Collections.Immutable;

namespace Velmoor.Game.Data;

/// <summary>The rows of one table in the order of its file. Of several rows with the same key or ID the first is found.</summary>
internal sealed class Table<T> where T : class, IGameData
{
    private readonly Dictionary<string, T> _byKey = new(StringComparer.Ordinal);
    private readonly Dictionary<int, T> _byID = [];

    public IReadOnlyList<T> Rows { get; }

    public Table(IEnumerable<T?>? rows)
    {
        Rows = [.. (rows ?? []).OfType<T>()]; // a stray null in the file is no row
        foreach (var row in Rows)
        {
            _byKey.TryAdd(row.Key, row);
            _byID.TryAdd(row.ID, row);
        }
    }

    public T? WithKey(string key) => _byKey.GetValueOrDefault(key);
    public T? WithID(int id) => _byID.GetValueOrDefault(id);
}
