namespace Velmoor.Services.Database.Server;

/// <summary>The stored data as they would be after a write.</summary>
internal sealed class ChangedData(StoredData stored, IReadOnlyList<Change> changes) : IDataState
{
    public object? Leaf(string path)
    {
        foreach (var change in changes)
        {
            if (DataPath.Covers(change.Path, path))
                return change.Value?.At(DataPath.From(change.Path, path))?.Leaf;
            if (change.Value is not null && DataPath.Covers(path, change.Path))
                return null; // it has children now
        }

        return stored.Leaf(path);
    }

    public bool Exists(string path)
    {
        var hasLess = false;
        foreach (var change in changes)
        {
            if (DataPath.Covers(change.Path, path))
                return change.Value?.At(DataPath.From(change.Path, path)) is not null;
            if (!DataPath.Covers(path, change.Path))
                continue;
            if (change.Value is not null)
                return true;
            hasLess = true;
        }

        return hasLess
            ? stored.Leaf(path) is not null || stored.ExistsBeside(path, changes.Select(change => change.Path))
            : stored.Exists(path);
    }
}

/// <summary>A path and what is written there; null deletes it.</summary>
internal readonly record struct Change(string Path, DataNode? Value);
