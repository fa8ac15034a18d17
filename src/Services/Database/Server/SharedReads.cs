using System.Net;
using Velmoor.Services.Embedded;

namespace Velmoor.Services.Database.Server;

/// <summary>
/// Reads what belongs to all, part by part. A board grows with every account, and anybody can make accounts: so others get at the store in between.
/// </summary>
internal sealed class SharedReads(EmbeddedStore store)
{
    private const int ValuesOfPart = 500; // in half a millisecond, which a save waits for each time
    private const int EntriesOfPart = 2; // each has up to 1000 values
    private const int MostValues = 1_000_000, MostEntries = 1000; // either takes some hundred megabytes

    /// <exception cref="RefusalException">It is too much for one answer.</exception>
    public DataNode? Load(string path)
    {
        if (store.Read(data => new StoredData(data).Leaf(path)) is { } leaf)
            return new DataNode(leaf);

        var tree = new TreeBuilder();
        var next = "";
        for (var part = 0; next is not null; part++)
            next = ReadPart(part < MostValues / ValuesOfPart, data => data.LoadPart(path, next, ValuesOfPart, tree));
        return tree.Finish();
    }

    /// <inheritdoc cref="Load"/>
    public DataNode? LoadEntries(string board, IEnumerable<string> keys) => DataNode.Of(keys
        .Chunk(EntriesOfPart)
        .SelectMany((part, number) => ReadPart(number < MostEntries / EntriesOfPart, data => part.Select(key => (Key: key, Node: data.Load(DataPath.Join(board, key)))).ToList()))
        .Where(entry => entry.Node is not null) // it may be gone by now
        .Select(entry => KeyValuePair.Create(entry.Key, entry.Node!)));

    private T ReadPart<T>(bool isWithinLimit, Func<StoredData, T> read) => isWithinLimit
        ? store.Read(data => read(new StoredData(data)))
        : throw new RefusalException(HttpStatusCode.RequestEntityTooLarge, "There is too much for one answer");
}
