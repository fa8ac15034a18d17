using Velmoor.Services.Embedded;

namespace Velmoor.Services.Database.Server;

/// <summary>
/// Reads what belongs to all, part by part. A board grows with every account, and anybody can make accounts: so others get at the store in between.
/// </summary>
internal sealed class SharedReads(EmbeddedStore store)
{
    private const int ValuesOfPart = 1000; // in a millisecond. No entry has more, so each comes whole
    private const int MostValues = 1_000_000, MostEntries = 1000; // either takes some hundred megabytes

    /// <exception cref="RefusalException">It is too much for one answer.</exception>
    public DataNode? Load(string path)
    {
        if (store.Read(data => new StoredData(data).Leaf(path)) is { } leaf)
            return new DataNode(leaf);

        var tree = new TreeBuilder();
        var next = "";
        while (next is not null)
            next = ReadPart(tree.Values < MostValues, data => data.LoadPart(path, next, ValuesOfPart, tree));
        return tree.Finish();
    }

    /// <inheritdoc cref="Load"/>
    public DataNode? LoadEntries(string board, IEnumerable<string> keys) => DataNode.Of(keys
        .Select((key, number) => (Key: key, Node: ReadPart(number < MostEntries, data => data.Load(DataPath.Join(board, key)))))
        .Where(entry => entry.Node is not null) // it may be gone by now
        .Select(entry => KeyValuePair.Create(entry.Key, entry.Node!)));

    private T ReadPart<T>(bool isWithinLimit, Func<StoredData, T> read) => isWithinLimit
        ? store.Read(data => read(new StoredData(data)))
        : throw RefusalException.TooLong();
}
