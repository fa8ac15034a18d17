namespace Velmoor.Services.Database.Server;

/// <summary>The stored data as they would be after a write. Rules look into them for every name of an update, so no look may go through all changes.</summary>
internal sealed class ChangedData : IDataState
{
    private readonly StoredData _stored;
    private readonly Dictionary<string, DataNode?> _changes;
    private readonly HashSet<string> _aboveNew = [], _aboveDeleted = [];
    private readonly Dictionary<string, bool> _isLeft = []; // every name of an update asks again for what lies around it

    public ChangedData(StoredData stored, IReadOnlyList<Change> changes)
    {
        _stored = stored;
        _changes = changes.ToDictionary(change => change.Path, change => change.Value);
        foreach (var change in changes)
        {
            var (above, path) = (change.Value is null ? _aboveDeleted : _aboveNew, change.Path);
            while (path.Length > 0 && above.Add(DataPath.Parent(path))) // what lies above a known place is known too
                path = DataPath.Parent(path);
        }
    }

    public object? Leaf(string path)
    {
        if (Covering(path) is { } change)
            return change.Value?.At(DataPath.From(change.Path, path))?.Leaf;
        return _aboveNew.Contains(path) ? null : _stored.Leaf(path); // with something below it, it is no plain value
    }

    public bool Exists(string path)
    {
        if (Covering(path) is { } change)
            return change.Value?.At(DataPath.From(change.Path, path)) is not null;
        if (_aboveNew.Contains(path))
            return true;
        if (!_aboveDeleted.Contains(path))
            return _stored.Exists(path);
        if (!_isLeft.TryGetValue(path, out var isLeft))
            _isLeft[path] = isLeft = _stored.Leaf(path) is not null || _stored.FindBelow(path, pass: found => Covering(found)?.Path) is not null;
        return isLeft;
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
