namespace Velmoor.Services.Database;

/// <summary>A node of the database as it was when read.</summary>
public sealed class DatabaseSnapshot
{
    private readonly DataNode? _node;

    /// <summary>The node's own name, as the game wrote it.</summary>
    public string Key { get; }

    public bool Exists => _node is not null;
    public int ChildCount => _node?.Children.Count ?? 0;

    /// <summary>In the database's order: whole numbers first, then the other names as text.</summary>
    public IEnumerable<DatabaseSnapshot> Children =>
        (_node?.Children ?? []).Select(child => new DatabaseSnapshot(DataPath.ToGame(child.Key), child.Value));

    /// <summary>The node as JSON text; "null" when there is none.</summary>
    public string RawJson => DataJson.Write(_node);

    /// <summary>A text, bool, long, double, dictionary or list; null when there is none.</summary>
    public object? Value => Plain(_node);

    internal DatabaseSnapshot(string key, DataNode? node)
    {
        Key = key;
        _node = node;
    }

    /// <summary>Always gives a snapshot; ask it whether the child exists.</summary>
    public DatabaseSnapshot Child(string path)
    {
        var place = DataPath.FromGame(path);
        return new DatabaseSnapshot(DataPath.ToGame(DataPath.LastKey(place)), _node?.At(place));
    }

    private static object? Plain(DataNode? node)
    {
        if (node is null || node.Leaf is not null)
            return node?.Leaf;
        if (!DataJson.IsList(node))
            return node.Children.ToDictionary(child => DataPath.ToGame(child.Key), child => Plain(child.Value));

        var list = new List<object?>();
        foreach (var (index, child) in node.Children)
        {
            while (list.Count < int.Parse(index))
                list.Add(null);
            list.Add(Plain(child));
        }

        return list;
    }
}
