using System.Buffers;
using System.Runtime.InteropServices;
using System.Text;
using System.Text.Json;

namespace Velmoor.Services.Database.Server;

/// <summary>Reads what a request wants to write, and refuses what the database can't hold.</summary>
/// <param name="before">What server values add to; null where there is nothing yet.</param>
internal sealed class IncomingData(IDataState? before, long now)
{
    private const int LongestPath = 768;

    /// <summary>A hosted project takes more, but no game needs as much.</summary>
    private const int DeepestLevel = 16, LongestText = 64 << 10;

    private const string ServerValue = ".sv";

    private static readonly SearchValues<char> ForbiddenInPaths =
        SearchValues.Create([.. ".$#[]", .. Enumerable.Range(0, 256).Select(static code => (char)code).Where(char.IsControl)]);

    public static void CheckPath(string path)
    {
        if (path.Length == 0)
            return;
        if (Encoding.UTF8.GetByteCount(path) > LongestPath || path.AsSpan().Count('/') >= DeepestLevel)
            throw RefusalException.Bad($"Invalid path {path}: it is too long or too deep");
        if (path.AsSpan().IndexOfAny(ForbiddenInPaths) >= 0 || path.Contains("//", StringComparison.Ordinal))
            throw RefusalException.Bad($"Invalid path {path}: keys must be non-empty and can't contain \".\", \"#\", \"$\", \"/\", \"[\", or \"]\"");
    }

    /// <summary>The places that a PATCH names; none where it is no JSON object.</summary>
    public static List<string> ReadNames(byte[] json)
    {
        try
        {
            using var document = JsonDocument.Parse(json);
            return document.RootElement.ValueKind == JsonValueKind.Object ? [.. document.RootElement.EnumerateObject().Select(entry => entry.Name.Trim('/'))] : [];
        }
        catch (Exception error) when (error is JsonException or InvalidOperationException) // the latter: a broken text
        {
            return [];
        }
    }

    /// <summary>The one change of a PUT or POST.</summary>
    public Change Read(string path, ReadOnlySpan<byte> json) => new(path, Accept(path, Parse(json)));

    /// <summary>The changes of a PATCH, each relative to the path.</summary>
    public List<Change> ReadMany(string path, byte[] json)
    {
        Parse(json); // refuses what is no JSON
        using var document = JsonDocument.Parse(json);
        if (document.RootElement.ValueKind != JsonValueKind.Object)
            throw RefusalException.Bad("Invalid data; couldn't parse JSON object. Are you sending a JSON object with valid key names?");

        var changes = new List<Change>();
        var places = new HashSet<string>();
        foreach (var entry in document.RootElement.EnumerateObject())
        {
            var place = DataPath.Join(path, entry.Name.Trim('/'));
            CheckPath(place);
            if (entry.Name.Trim('/').Length == 0 || !places.Add(place))
                throw Overlapping(entry.Name);
            changes.Add(Read(place, JsonMarshal.GetRawUtf8Value(entry.Value)));
        }

        var byText = places.GetAlternateLookup<ReadOnlySpan<char>>();
        foreach (var place in places)
        {
            for (var slash = place.IndexOf('/'); slash >= 0; slash = place.IndexOf('/', slash + 1))
            {
                if (byText.Contains(place.AsSpan(0, slash)))
                    throw Overlapping(place);
            }
        }

        return changes;
    }

    private static RefusalException Overlapping(string path) =>
        RefusalException.Bad($"Invalid data; path {path} is empty, or above or below another one");

    private static DataNode? Parse(ReadOnlySpan<byte> json)
    {
        if (json.IsEmpty)
            throw RefusalException.Bad("No data supplied.");
        try
        {
            return DataJson.Parse(json);
        }
        catch (Exception error) when (error is JsonException or InvalidOperationException) // the latter: a broken text
        {
            throw RefusalException.Bad("Invalid data; couldn't parse JSON object, array, or value.");
        }
    }

    /// <summary>The value as it will be stored: with what only the server knows filled in.</summary>
    private DataNode? Accept(string path, DataNode? node)
    {
        if (node?.Leaf is string text && Encoding.UTF8.GetByteCount(text) > LongestText)
            throw RefusalException.Bad($"Invalid data; the text of {path} is longer than {LongestText} bytes");
        if (node is not { Leaf: null })
            return node;
        if (node.At(ServerValue) is { } serverValue)
            return new DataNode(Resolve(path, serverValue));

        var children = node.Children.ToArray();
        for (var i = 0; i < children.Length; i++)
        {
            var (key, child) = children[i];
            var place = DataPath.Join(path, key);
            if (key.Length == 0 || key.Contains('/'))
                throw RefusalException.Bad($"Invalid data; keys must be non-empty and can't contain \"/\", as in {place}");
            CheckPath(place);
            children[i] = new(key, Accept(place, child)!);
        }

        return DataNode.Of(children);
    }

    private object Resolve(string path, DataNode serverValue)
    {
        if (serverValue.Leaf is "timestamp")
            return now;
        return (before?.Leaf(path), serverValue.At("increment")?.Leaf) switch
        {
            (long stored, long more) when stored + (Int128)more is var sum =>
                sum >= long.MinValue && sum <= long.MaxValue ? (object)(long)sum : (double)sum, // without "object" both would be doubles
            (double stored, long or double) => DataJson.Finite(stored + Number(serverValue)),
            (long stored, double more) => DataJson.Finite(stored + more),
            (_, (long or double) and var more) => more, // anything but a number counts as 0
            _ => throw RefusalException.Bad("Invalid data; unknown server value"),
        };

        static double Number(DataNode value) =>
            Convert.ToDouble(value.At("increment")!.Leaf);
    }
}
