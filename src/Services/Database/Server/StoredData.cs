using System.Text;
using Velmoor.Services.Embedded;

namespace Velmoor.Services.Database.Server;

/// <summary>
/// The database's tree in the store: a row for each text, number and truth value, under its whole path. The rows of a
/// node lie side by side. Long texts lie elsewhere, for each search would load all that it passes.
/// </summary>
internal sealed class StoredData(StoreTransaction store) : IDataState
{
    private const int LongText = 500; // bytes: longer than what is indexed, and short enough for a row to fit into its page

    private const string Value = "coalesce(value, (select text from long_texts where long_texts.path = nodes.path), '')";
    private const string Bytes = "coalesce(octet_length(value), (select octet_length(text) from long_texts where long_texts.path = nodes.path), 0)";

    private const string IndexedChild = "RankKey";
    private const string IsIndexed = $"path glob '*/{IndexedChild}'";
    private const string Entry = "substr(path, 1, length(path) - 8)"; // the path without "/RankKey"
    private const string Board = $"rtrim({Entry}, replace({Entry}, '/', ''))"; // up to its last slash

    private const char FirstLetter = ' '; // of all that a name may hold
    private const char AfterSlash = '0'; // the next character: it ends the rows that begin with "path/"

    private readonly HashSet<string> _cleared = [];

    private static readonly byte[] True = [1], False = [0]; // SQLite has no truth values of its own

    public static IReadOnlyList<string> Tables { get; } =
    [
        "create table if not exists nodes (path text primary key, value) without rowid",
        "create table if not exists long_texts (path text primary key, text)",
        "create trigger if not exists no_text_stays after delete on nodes when old.value is null begin delete from long_texts where path = old.path; end",

        // The one order that is kept on disk: boards are too long to be sorted for each request. The older index went through all boards.
        $"create index if not exists board_ranks on nodes ({Board}, value) where {IsIndexed}",
        "drop index if exists rank_keys",
    ];

    public object? Leaf(string path) => FromRow(store.Find($"select {Value} from nodes where path = $1", path));

    public bool Exists(string path)
    {
        var (first, end) = Below(path);
        return store.Find("select 1 from nodes where path >= $1 and path < $2 limit 1", first, end) is not null
            || Leaf(path) is not null;
    }

    /// <summary>Finds the first value below a node, without a look at what lies in the places that are passed over.</summary>
    /// <param name="pass">Hears of a value, and names the place at or above it that doesn't count; null where it does.</param>
    public string? FindBelow(string path, Func<string, string?> pass)
    {
        var (next, end) = Below(path);
        while (store.Find("select path from nodes where path >= $1 and path < $2 order by path limit 1", next, end) is string found)
        {
            if (pass(found) is not { } place)
                return found;
            next = place + (place == found ? FirstLetter : AfterSlash); // between both lie the names that only begin like it
        }

        return null;
    }

    public DataNode? Load(string path)
    {
        if (Leaf(path) is { } leaf)
            return new DataNode(leaf);

        var (first, end) = Below(path);
        var tree = new TreeBuilder();
        AddRows(tree, first, first, end);
        return tree.Finish();
    }

    /// <summary>Adds some of the values below a path to a tree. A child comes in one part, unless it alone is longer than that.</summary>
    /// <param name="start">Where the part begins; empty for the first.</param>
    /// <returns>Where the next one begins; null after the last.</returns>
    public string? LoadPart(string path, string start, int mostValues, TreeBuilder tree)
    {
        var (first, end) = Below(path);
        start = start.Length == 0 ? first : start;
        var next = store.Find("select path from nodes where path >= $1 and path < $2 order by path limit 1 offset $3", start, end, mostValues) as string;
        if (next is not null && next.IndexOf('/', first.Length) is var slash and >= 0 && !start.StartsWith(next[..(slash + 1)], StringComparison.Ordinal))
            next = next[..(slash + 1)];
        AddRows(tree, first, start, next ?? end);
        return next;
    }

    /// <summary>Finds the keys of the children that a query will choose, by the index.</summary>
    /// <returns>Null where the index can't tell which they are.</returns>
    public IReadOnlyList<string>? FindFirst(string path, DataQuery query)
    {
        if (query is not { Index: IndexedChild, FirstFromText: var (start, count) })
            return null;

        var found = store.List(
            $"select path from nodes indexed by board_ranks where {IsIndexed} and {Board} = $1 and value >= $2 and typeof(value) = 'text' order by value limit $3",
            row => DataPath.LastKey(DataPath.Parent(row.GetText(0))),
            $"{path}/", start, count);
        return found.Count == 0 && !Exists(path) ? null : found; // children without a text there aren't asked for: the rules take none
    }

    /// <summary>The keys of a node's children, without a look at what lies below them.</summary>
    public IEnumerable<string> ListKeys(string path)
    {
        var (next, end) = Below(path);
        var start = next.Length;
        while (store.Find("select path from nodes where path >= $1 and path < $2 order by path limit 1", next, end) is string found)
        {
            var key = found[start..].Split('/')[0];
            yield return key;
            next = $"{path}/{key}{AfterSlash}";
        }
    }

    /// <summary>How much lies at and below a path. It looks no further once there are more values than asked for.</summary>
    public DataSize Measure(string path, int mostValues)
    {
        var (first, end) = Below(path);
        const string values = $"select {Bytes} as bytes from nodes where path >= $1 and path < $2 "
            + $"union all select {Bytes} from nodes where path = $3 limit $4";
        return store.List(
            $"select count(*), total(bytes) from ({values})", row => new DataSize((int)row.GetNumber(0), row.GetNumber(1)),
            first, end, path, mostValues + 1L)[0];
    }

    public void Replace(string path, DataNode? value)
    {
        var (first, end) = Below(path);
        var replaced = store.Execute("delete from nodes where path >= $1 and path < $2", first, end)
            + store.Execute("delete from nodes where path = $1", path);
        if (value is null)
            return;

        if (replaced == 0) // there is no plain value above a place that held something
            ClearAbove(path);
        Insert(path, value);
    }

    /// <summary>A plain value gives way to what is written below it. Nothing but names that begin like it can lie between the two.</summary>
    private void ClearAbove(string path)
    {
        if (!_cleared.Add(DataPath.Parent(path)) || store.Find("select path from nodes where path < $1 order by path desc limit 1", path) is not string before)
            return;

        var same = path.AsSpan().CommonPrefixLength(before);
        if (path[same] == '/')
            store.Execute("delete from nodes where path = $1", path[..same]);
    }

    private void AddRows(TreeBuilder tree, string root, string start, string end) => store.ForEach(
        $"select path, {Value} from nodes where path >= $1 and path < $2 order by path",
        row => tree.Add(row.GetText(0).AsSpan(root.Length), FromRow(row.GetValue(1))!),
        start, end);

    private void Insert(string path, DataNode node)
    {
        if (node.Leaf is { } leaf)
        {
            var isLong = leaf is string text && Encoding.UTF8.GetByteCount(text) > LongText;
            store.Execute("insert into nodes values ($1, $2)", path, isLong ? null : ToRow(leaf));
            if (isLong)
                store.Execute("insert or replace into long_texts values ($1, $2)", path, leaf);
            return;
        }

        foreach (var (key, child) in node.Children)
            Insert(DataPath.Join(path, key), child);
    }

    private static (string First, string End) Below(string path) =>
        path.Length == 0 ? ("", "\U0010ffff") : ($"{path}/", $"{path}{AfterSlash}");

    private static object ToRow(object leaf) => leaf switch { true => True, false => False, _ => leaf };

    private static object? FromRow(object? value) => value is byte[] truth ? truth[0] == 1 : value;
}
