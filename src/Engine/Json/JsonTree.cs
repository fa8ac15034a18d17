using System.Globalization;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Velmoor.Engine.Json;

public enum JsonKind
{
    Object,
    Array,
    String,
    Integer,
    Float,
    Boolean,
    Null,
}

/// <summary>What <see cref="JsonNode"/> lacks. Its ToString() gives the plain text of any scalar, and objects keep the order of their keys.</summary>
public static class JsonTree
{
    private static readonly JsonDocumentOptions Strict = new() { AllowDuplicateProperties = false };

    /// <summary>Null for the text "null". A key that stands twice is an error here, not at the first look into the object.</summary>
    public static JsonNode? Parse(string text) => JsonNode.Parse(text, documentOptions: Strict);

    public static JsonKind Kind(this JsonNode? node) => node?.GetValueKind() switch
    {
        null or JsonValueKind.Null or JsonValueKind.Undefined => JsonKind.Null,
        JsonValueKind.Object => JsonKind.Object,
        JsonValueKind.Array => JsonKind.Array,
        JsonValueKind.String => JsonKind.String,
        JsonValueKind.Number => node.ToJsonString().AsSpan().ContainsAny(".eE") ? JsonKind.Float : JsonKind.Integer,
        _ => JsonKind.Boolean,
    };

    /// <summary>
    /// The whole number that a number or a decimal text holds. Throws a <see cref="FormatException"/>, an
    /// <see cref="OverflowException"/> or, for a value of another kind, an <see cref="ArgumentException"/>.
    /// </summary>
    public static long ToInt64(this JsonNode? node) => node.Kind() switch
    {
        JsonKind.Integer or JsonKind.String => long.Parse(node!.ToString(), NumberStyles.Integer, CultureInfo.InvariantCulture),
        JsonKind.Float => Convert.ToInt64(double.Parse(node!.ToString())),
        var kind => throw new ArgumentException($"{kind} is no number."),
    };

    /// <summary>Copies the members of another object onto this one, replacing those of the same name.</summary>
    public static void Merge(this JsonObject target, JsonObject other)
    {
        foreach (var (name, value) in other)
            target[name] = value?.DeepClone(); // a node has one parent
    }
}
