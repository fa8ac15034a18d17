namespace Velmoor.Services.Database;

/// <summary>
/// A value of the database, which never changes: a text, a number, a truth value, or children by key. What holds nothing
/// does not exist, so there is no empty node: null stands for it.
/// </summary>
public sealed class DataNode
{
    private readonly KeyValuePair<string, DataNode>[] _children;

    /// <summary>The text, bool, long or double; null when there are children.</summary>
    public object? Leaf { get; }

    /// <summary>In the database's order of keys.</summary>
    public IReadOnlyList<KeyValuePair<string, DataNode>> Children => _children;

    public DataNode(object leaf)
    {
        Leaf = leaf;
        _children = [];
    }

    private DataNode(KeyValuePair<string, DataNode>[] children) => _children = children;

    /// <summary>Joins children in any order; null when there are none.</summary>
    public static DataNode? Of(IEnumerable<KeyValuePair<string, DataNode>> children)
    {
        var sorted = children.ToArray();
        for (var i = 1; i < sorted.Length; i++)
        {
            if (KeyOrder.Instance.Compare(sorted[i - 1], sorted[i]) <= 0)
                continue;
            Array.Sort(sorted, KeyOrder.Instance);
            break;
        }

        return sorted.Length == 0 ? null : new DataNode(sorted);
    }

    /// <summary>The value at a path below this one; null when there is none.</summary>
    public DataNode? At(string path)
    {
        var node = this;
        while (node is not null && path.Length > 0)
        {
            SplitFirst(path, out var key, out path);
            var place = node.Find(key);
            node = place < 0 ? null : node._children[place].Value;
        }

        return node;
    }

    /// <summary>What the tree becomes when the value at a path is replaced, or deleted by null.</summary>
    public static DataNode? Replace(DataNode? tree, string path, DataNode? value)
    {
        if (path.Length == 0)
            return value;

        SplitFirst(path, out var key, out var rest);
        var place = tree?.Find(key) ?? -1;
        var before = place < 0 ? null : tree!._children[place].Value;
        var after = Replace(before, rest, value);
        if (after == before)
            return tree;

        var children = tree?._children.ToList() ?? []; // a plain value gives way to the child
        if (place >= 0)
            children.RemoveAt(place);
        if (after is not null)
            children.Insert(place < 0 ? ~place : place, new(key, after));
        return children.Count == 0 ? null : new DataNode([.. children]);
    }

    private int Find(string key)
    {
        int low = 0, high = _children.Length - 1;
        while (low <= high)
        {
            var middle = (low + high) / 2;
            var order = KeyOrder.Instance.Compare(_children[middle].Key, key);
            if (order == 0)
                return middle;
            if (order < 0)
                low = middle + 1;
            else
                high = middle - 1;
        }

        return ~low;
    }

    private static void SplitFirst(string path, out string key, out string rest)
    {
        var slash = path.IndexOf('/');
        key = slash < 0 ? path : path[..slash];
        rest = slash < 0 ? "" : path[(slash + 1)..];
    }
}
