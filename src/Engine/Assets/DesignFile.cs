/*
 * Turns JSON text into objects, and what the serializer refuses into an InvalidDataException that
 * names the place. Read fetches the text through Content and hands it to Parse, which deserializes
 * with the shared Options; a JsonException on the way goes through Mistake. Whoever calls Parse
 * directly gets the bare JsonException and can pass it to Mistake with a path. The private
 * converters are reached only through Options.
 */
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Velmoor.Engine.Assets;

/// <summary>
/// Reads what designers write by hand: recipes, clips, lands, areas. A misspelt word is told to its author with file and
/// line, not skipped.
/// </summary>
public static class DesignFile
{
    /// <summary>
    /// One instance serves both Read and Parse, and the serializer locks it at its first use, so a
    /// new converter must be added here. Disallow makes a misspelt property fail.
    /// </summary>
    public static JsonSerializerOptions Options { get; } = new()
    {
        PropertyNamingPolicy = JsonNamingPolicy.CamelCase,
        ReadCommentHandling = JsonCommentHandling.Skip,
        AllowTrailingCommas = true,
        UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow,
        Converters = { new JsonStringEnumConverter(), new VectorConverter(), new PairConverter(), new ColorConverter() },
    };

    /// <summary>Reads a file of the content, which must be there.</summary>
    public static T Read<T>(string path)
    {
        try
        {
            // A missing file throws InvalidDataException, which passes the catch below untouched:
            // it has no line to tell.
            return Parse<T>(Content.Text(path) ?? throw new InvalidDataException($"There is no {path}"));
        }
        catch (JsonException mistake)
        {
            throw Mistake(path, mistake);
        }
    }

    /// <summary>
    /// A text that is just null deserializes to null without an exception, so it is refused here.
    /// </summary>
    public static T Parse<T>(string text) => JsonSerializer.Deserialize<T>(text, Options) ?? throw new JsonException("The file is empty");

    /// <summary>What its author reads: "lands/Meadow.json, line 12, $.mood.sun: Expected a colour".</summary>
    public static InvalidDataException Mistake(string path, JsonException mistake)
    {
        var line = mistake.LineNumber is { } number ? $", line {number + 1}" : "";
        // A path of one character is "$", the whole document, and helps nobody to find the place.
        var field = mistake.Path is { Length: > 1 } place ? $", {place}" : "";
        // The serializer may append path and line to its message; that tail is cut, as both
        // already stand in front.
        return new InvalidDataException($"{path}{line}{field}: {mistake.Message.Split([" Path: $", " LineNumber: "], StringSplitOptions.None)[0]}", mistake);
    }

    /// <summary>Three numbers, or one for all three.</summary>
    private sealed class VectorConverter : JsonConverter<Vector3>
    {
        public override Vector3 Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options)
        {
            // A single 2 becomes (2, 2, 2).
            if (reader.TokenType == JsonTokenType.Number)
                return new Vector3(reader.GetSingle());
            var numbers = JsonSerializer.Deserialize<float[]>(ref reader, options);
            // The pattern wants exactly three: [1, 2] fails, and so does null.
            return numbers is [var x, var y, var z] ? new Vector3(x, y, z) : throw new JsonException("Expected three numbers");
        }

        public override void Write(Utf8JsonWriter writer, Vector3 value, JsonSerializerOptions options) =>
            JsonSerializer.Serialize(writer, new[] { value.X, value.Y, value.Z }, options);
    }

    /// <summary>Two numbers, or one for both.</summary>
    private sealed class PairConverter : JsonConverter<Vector2>
    {
        public override Vector2 Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options)
        {
            if (reader.TokenType == JsonTokenType.Number)
                return new Vector2(reader.GetSingle());
            return JsonSerializer.Deserialize<float[]>(ref reader, options) is [var x, var y]
                ? new Vector2(x, y)
                : throw new JsonException("Expected two numbers");
        }

        public override void Write(Utf8JsonWriter writer, Vector2 value, JsonSerializerOptions options) =>
            JsonSerializer.Serialize(writer, new[] { value.X, value.Y }, options);
    }

    /// <summary>
    /// Colours stand as one string; what Color.TryParse refuses becomes a mistake that Mistake can
    /// place.
    /// </summary>
    private sealed class ColorConverter : JsonConverter<Color>
    {
        public override Color Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) =>
            Color.TryParse(reader.GetString(), out var color) ? color : throw new JsonException("Expected a colour such as \"#9CC65A\"");

        public override void Write(Utf8JsonWriter writer, Color value, JsonSerializerOptions options) => writer.WriteStringValue(value.ToString());
    }
}
