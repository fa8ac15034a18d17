/*
 * Turns the options of a request into a filter over a node's children. Read checks them and builds
 * the query, each bound becomes a test in a list, and Select keeps the children that pass all
 * tests, then sorts and cuts them if there is a limit. Bounds and sorting go through the same
 * Compare, so a bound falls exactly where the sorting would put it. Options that fail a check end
 * in a FormatException while the query is being built, before Select sees a node.
 */
using System.Globalization;

namespace Velmoor.Services.Database.Server;

/// <summary>Which children of a node a request asks for, and in which order they are counted.</summary>
internal sealed class DataQuery
{
    private const string Key = "$key", Value = "$value", Priority = "$priority";

    private readonly string _orderBy;
    private readonly List<Func<KeyValuePair<string, DataNode>, bool>> _bounds = [];
    private readonly int? _first, _last;

    /// <summary>The child that needs an index; null where the order needs none.</summary>
    public string? Index => _orderBy is Key or Priority ? null : _orderBy == Value ? ".value" : _orderBy;

    /// <summary>Set when it asks for nothing but the first so many, from a text on.</summary>
    public (string Start, int Count)? FirstFromText { get; }

    /// <exception cref="FormatException">The query makes no sense.</exception>
    private DataQuery(string orderBy, IReadOnlyDictionary<string, string> options)
    {
        _orderBy = orderBy;
        AddBound(options, "startAt", order => order >= 0);
        AddBound(options, "startAfter", order => order > 0);
        AddBound(options, "endAt", order => order <= 0);
        AddBound(options, "endBefore", order => order < 0);
        AddBound(options, "equalTo", order => order == 0);
        _first = ReadLimit(options, "limitToFirst");
        _last = ReadLimit(options, "limitToLast");
        if (_first is not null && _last is not null)
            throw new FormatException("only one of limitToFirst and limitToLast may be given");
        // Only a lone startAt with a text and no key qualifies: startAt="a" with limitToFirst=10
        // gives ("a", 10), while startAt="a","k" parses to two children and leaves this null.
        if (_first is { } count && _bounds.Count == 1 && options.TryGetValue("startAt", out var bound)
            && ReadValue($"[{bound}]")?.Children is [{ Value.Leaf: string start }])
            FirstFromText = (start, count);
    }

    /// <summary>Null when the request wants the whole node.</summary>
    public static DataQuery? Read(IReadOnlyDictionary<string, string> options)
    {
        string[] needOrder = ["startAt", "startAfter", "endAt", "endBefore", "equalTo", "limitToFirst", "limitToLast"];
        if (!options.TryGetValue("orderBy", out var orderBy))
            return needOrder.Any(options.ContainsKey) ? throw new FormatException("orderBy must be defined") : null;
        if (options.ContainsKey("shallow"))
            throw new FormatException("shallow can't be combined with orderBy");
        // The name comes as JSON, so it needs its quotes: "Score" is taken, a bare Score is
        // refused.
        return ReadValue(orderBy)?.Leaf is string { Length: > 0 } name
            ? new DataQuery(name.Trim('/'), options)
            : throw new FormatException("orderBy must be a valid JSON encoded path");
    }

    public DataNode? Select(DataNode? node)
    {
        var found = (node?.Children ?? []).Where(child => _bounds.All(isInside => isInside(child)));
        if (_first is null && _last is null)
            return DataNode.Of(found);

        // Compare settles equal values by key, so the result is fixed although Sort is not stable,
        // and a limit cuts at a definite child. TakeLast keeps the ascending order.
        var sorted = found.ToList();
        sorted.Sort((one, other) => Compare(one, Sorted(other), other.Key));
        return DataNode.Of(_first is { } first ? sorted.Take(first) : sorted.TakeLast(_last!.Value));
    }

    private void AddBound(IReadOnlyDictionary<string, string> options, string name, Func<int, bool> isInside)
    {
        if (!options.TryGetValue(name, out var text))
            return;

        // startAt=5,"k" begins at the key k among the children with the value 5.
        var parts = ReadValue($"[{text}]");
        // The brackets make a list, whose entries are found at "0" and "1". A second entry that is
        // no text is ignored.
        var (bound, key) = (parts?.At("0"), parts?.At("1")?.Leaf as string);
        // Compare casts the bound to a string when ordering by key, so anything else must stop
        // here.
        if (_orderBy == Key && bound?.Leaf is not string)
            throw new FormatException($"{name} must be a string when ordering by key");
        _bounds.Add(child => isInside(Compare(child, bound, key)));
    }

    private int Compare(KeyValuePair<string, DataNode> child, DataNode? bound, string? boundKey)
    {
        if (_orderBy == Key)
            return KeyOrder.Instance.Compare(child.Key, (string)bound!.Leaf!);
        var order = CompareValues(Sorted(child), bound);
        // Without a key, equal values tie: startAfter=5 skips every child with the value 5. With
        // startAfter=5,"k" a child "m" holding 5 passes, "a" holding 5 does not, and one holding 6
        // passes whatever its key.
        return order != 0 || boundKey is null ? order : KeyOrder.Instance.Compare(child.Key, boundKey);
    }

    /// <summary>
    /// Null for every child when ordering by priority, so that the keys alone decide the order
    /// among them.
    /// </summary>
    private DataNode? Sorted(KeyValuePair<string, DataNode> child) => _orderBy switch
    {
        Key => new DataNode(child.Key),
        Value => child.Value,
        Priority => null,
        _ => child.Value.At(_orderBy),
    };

    private static int CompareValues(DataNode? one, DataNode? other)
    {
        var (kind, otherKind) = (Kind(one), Kind(other));
        if (kind != otherKind)
            return kind.CompareTo(otherKind);
        // The kinds are equal here. Two longs are compared as they are, since doubles lose digits
        // beyond 2^53; a long and a double meet as doubles. Equal truth values tie, and so do any
        // two nodes with children.
        return (one?.Leaf, other?.Leaf) switch
        {
            (string a, string b) => string.CompareOrdinal(a, b),
            (long a, long b) => a.CompareTo(b),
            ({ } a, { } b) when a is not bool =>
                Convert.ToDouble(a).CompareTo(Convert.ToDouble(b)),
            _ => 0,
        };
    }

    /// <summary>Nothing comes first, then false, true, numbers, texts, and nodes with children.</summary>
    private static int Kind(DataNode? node) => node switch
    {
        null => 0,
        { Leaf: false } => 1,
        { Leaf: true } => 2,
        { Leaf: long or double } => 3,
        { Leaf: string } => 4,
        _ => 5,
    };

    private static int? ReadLimit(IReadOnlyDictionary<string, string> options, string name)
    {
        if (!options.TryGetValue(name, out var text))
            return null;
        // No sign, space or zero passes, nor a number beyond 32 bits.
        return int.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out var limit) && limit > 0
            ? limit
            : throw new FormatException($"{name} must be a positive integer");
    }

    private static DataNode? ReadValue(string json)
    {
        try
        {
            return DataJson.Parse(System.Text.Encoding.UTF8.GetBytes(json));
        }
        catch (Exception error) when (error is System.Text.Json.JsonException or InvalidOperationException) // the latter: a broken text
        {
            throw new FormatException($"{json} is no JSON value");
        }
    }
}
