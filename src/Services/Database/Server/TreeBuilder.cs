namespace Velmoor.Services.Database.Server;

/// <summary>Makes a tree of rows that come with their paths, those of one node side by side.</summary>
internal sealed class TreeBuilder
{
    private const int MostNames = 600_000; // in accounts and on boards there are fewer of them than values

    private readonly List<(string Key, List<KeyValuePair<string, DataNode>> Children)> _open = [("", [])];

    private int _names; // on the way to the values

    public int Values { get; private set; }

    /// <exception cref="RefusalException">It is too much for one answer.</exception>
    public void Add(ReadOnlySpan<char> path, object leaf)
    {
        Values++;
        var depth = 0; // how many of the open nodes hold the new row too
        while (path.IndexOf('/') is var slash and >= 0)
        {
            var key = path[..slash];
            if (depth + 1 >= _open.Count || !key.SequenceEqual(_open[depth + 1].Key))
            {
                CloseBelow(depth);
                if (++_names > MostNames)
                    throw RefusalException.TooLong();
                _open.Add((key.ToString(), []));
            }

            depth++;
            path = path[(slash + 1)..];
        }

        CloseBelow(depth);
        _open[depth].Children.Add(new(path.ToString(), new DataNode(leaf)));
    }

    public DataNode? Finish()
    {
        CloseBelow(0);
        return DataNode.Of(_open[0].Children);
    }

    private void CloseBelow(int depth)
    {
        while (_open.Count - 1 > depth)
        {
            var (key, children) = _open[^1];
            _open.RemoveAt(_open.Count - 1);
            _open[^1].Children.Add(new(key, DataNode.Of(children)!));
        }
    }
}
