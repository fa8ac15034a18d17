namespace Velmoor.Services.Database.Server;

/// <summary>The stored data as they would be after a write. Rules look into them for every name of an update, so no look may go through all changes.</summary>
internal sealed class ChangedData : IDataState
{
    private readonly StoredData _stored;
    private readonly Dictionary<string, DataNode?> _changes;
    private readonly string[] _new, _deleted; // sorted: what lies below a place stands side by side
    private readonly Dictionary<string, bool> _isLeft = []; // every name of an update asks again for what lies around it

    public ChangedData(StoredData stored, IReadOnlyList<Change> changes)
    {
        _stored = stored;
        _changes = changes.ToDictionary(change => change.Path, change => change.Value);
        _new = [.. changes.Where(change => change.Value is not null).Select(change => change.Path).Order(StringComparer.Ordinal)];
        _deleted = [.. changes.Where(change => change.Value is null).Select(change => change.Path).Order(StringComparer.Ordinal)];
    }

    public object? Leaf(string path)
    {
        if (Covering(path) is { } change)
            return change.Value?.At(DataPath.From(change.Path, path))?.Leaf;
        return HoldsAny(path, _new) ? null : _stored.Leaf(path); // with something below it, it is no plain value
    }

    public bool Exists(string path)
    {
        if (Covering(path) is { } change)
            return change.Value?.At(DataPath.From(change.Path, path)) is not null;
        if (HoldsAny(path, _new))
            return true;
        if (!HoldsAny(path, _deleted))
            return _stored.Exists(path);
        if (!_isLeft.TryGetValue(path, out var isLeft))
            _isLeft[path] = isLeft = _stored.Leaf(path) is not null || _stored.FindBelow(path, pass: found => Covering(found)?.Path) is not null;
        return isLeft;
    }

    private static bool HoldsAny(string path, string[] places)
    {
        if (path.Length == 0)
            return places.Length > 0;
        var below = $"{path}/";
        var next = ~Array.BinarySearch(places, below, StringComparer.Ordinal); // no place ends with a slash
        return next < places.Length && places[next].StartsWith(below, StringComparison.Ordinal);
    }

    /// <summary>The change that writes or deletes a place. There is one at most, for none lies below another.</summary>
    private Change? Covering(string path)
    {
        for (var above = path; ; above = DataPath.Parent(above))
        {
            if (_changes.TryGetValue(above, out var value))
                return new Change(above, value);
            if (above.Length == 0)
                return null;
        }
    }
}

/// <summary>A path and what is written there; null deletes it.</summary>
internal readonly record struct Change(string Path, DataNode? Value);
