using System.Buffers;
using System.Globalization;
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;

namespace Velmoor.Services.Database;

/// <summary>The JSON form of database values, for both ends of the line.</summary>
internal static class DataJson
{
    public static readonly JsonWriterOptions Compact = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    /// <exception cref="JsonException">The text is not JSON.</exception>
    public static DataNode? Parse(ReadOnlySpan<byte> json)
    {
        var reader = new Utf8JsonReader(json);
        reader.Read();
        var node = ReadNode(ref reader);
        reader.Read(); // nothing may follow
        return node;
    }

    public static string Write(DataNode? node) => Encoding.UTF8.GetString(WriteBytes(node).Span);

    public static ReadOnlyMemory<byte> WriteBytes(DataNode? node, bool isPretty = false)
    {
        var buffer = new ArrayBufferWriter<byte>();
        using (var writer = new Utf8JsonWriter(buffer, Compact with { Indented = isPretty }))
            WriteNode(writer, node);
        return buffer.WrittenMemory;
    }

    public static void WriteNode(Utf8JsonWriter writer, DataNode? node)
    {
        switch (node?.Leaf)
        {
            case string text:
                writer.WriteStringValue(text);
                return;
            case bool truth:
                writer.WriteBooleanValue(truth);
                return;
            case long whole:
                writer.WriteNumberValue(whole);
                return;
            case double number:
                writer.WriteNumberValue(number);
                return;
        }

        if (node is null)
            writer.WriteNullValue();
        else if (IsList(node))
            WriteList(writer, node);
        else
            WriteObject(writer, node);
    }

    private static DataNode? ReadNode(ref Utf8JsonReader reader) => reader.TokenType switch
    {
        JsonTokenType.String => new DataNode(reader.GetString()!),
        JsonTokenType.True => new DataNode(true),
        JsonTokenType.False => new DataNode(false),
        JsonTokenType.Number => new DataNode(ReadNumber(ref reader)),
        JsonTokenType.StartArray => ReadArray(ref reader),
        JsonTokenType.StartObject => ReadObject(ref reader),
        _ => null,
    };

    // Whole numbers stay exact and are written without a point, so that any reader can take them for integers.
    private static object ReadNumber(ref Utf8JsonReader reader)
    {
        if (reader.TryGetInt64(out var whole))
            return whole;
        var number = reader.GetDouble();
        return Math.Abs(number) < 1L << 53 && number == Math.Truncate(number) ? (long)number : Finite(number);
    }

    /// <summary>A number that is too large becomes a text, for JSON has no such number.</summary>
    public static object Finite(double number) => double.IsFinite(number) ? number : number > 0 ? "Infinity" : "-Infinity";

    private static DataNode? ReadArray(ref Utf8JsonReader reader)
    {
        var children = new List<KeyValuePair<string, DataNode>>();
        for (var i = 0; reader.Read() && reader.TokenType != JsonTokenType.EndArray; i++)
        {
            if (ReadNode(ref reader) is { } child)
                children.Add(new(i.ToString(), child));
        }

        return DataNode.Of(children);
    }

    private static DataNode? ReadObject(ref Utf8JsonReader reader)
    {
        var children = new Dictionary<string, DataNode>();
        while (reader.Read() && reader.TokenType != JsonTokenType.EndObject)
        {
            var key = reader.GetString()!;
            reader.Read();
            if (ReadNode(ref reader) is { } child)
                children[key] = child;
            else
                children.Remove(key); // the last of two equal names counts
        }

        return DataNode.Of(children);
    }

    /// <summary>Keys that are mostly 0, 1, 2 and so on read as a list. Sorted keys make the last one the largest.</summary>
    public static bool IsList(DataNode node)
    {
        var children = node.Children;
        if (!IsIndex(children[^1].Key, out var largest) || largest >= 2L * children.Count)
            return false;
        for (var i = 0; i < children.Count - 1; i++)
        {
            if (!IsIndex(children[i].Key, out _))
                return false;
        }

        return true;
    }

    private static bool IsIndex(string key, out int index)
    {
        index = 0;
        return (key == "0" || key is [>= '1' and <= '9', ..])
            && int.TryParse(key, NumberStyles.None, CultureInfo.InvariantCulture, out index);
    }

    private static void WriteList(Utf8JsonWriter writer, DataNode node)
    {
        writer.WriteStartArray();
        var next = 0;
        foreach (var (key, child) in node.Children)
        {
            for (var index = int.Parse(key); next < index; next++)
                writer.WriteNullValue();
            WriteNode(writer, child);
            next++;
        }

        writer.WriteEndArray();
    }

    private static void WriteObject(Utf8JsonWriter writer, DataNode node)
    {
        writer.WriteStartObject();
        foreach (var (key, child) in node.Children)
        {
            writer.WritePropertyName(key);
            WriteNode(writer, child);
        }

        writer.WriteEndObject();
    }
}
