using System.Text.Json;
using System.Text.Json.Serialization;

namespace Velmoor.Engine.Animation;

/// <summary>A clip as its designer writes it.</summary>
/// <remarks>
/// A pose names bones and says how they differ from their rest: "chest": [10, 30, 0] turns it in degrees, "hips.shift"
/// moves it in the body's written size, "chest.scale" stretches it. A single number leans it forward, lifts it or
/// enlarges it on all sides. What hangs down, such as an arm, swings forward with a negative number. One of a pair
/// without its side, such as "leg", means both, the left one as in a mirror. A bone flows through the poses that name it.
/// </remarks>
internal sealed record ClipData
{
    /// <summary>Another clip of the same file to begin with. Poses written here are added.</summary>
    public string? From { get; init; }

    /// <summary>Exchanges left and right of the clip it begins with.</summary>
    public bool Mirrored { get; init; }

    public float? Seconds { get; init; }
    public bool? Loops { get; init; }

    /// <summary>For walking: pairs are written for the right side, the left one does the same half a loop later.</summary>
    public bool? Alternates { get; init; }

    /// <summary>Methods that are called by name, by the time at which that happens.</summary>
    public Dictionary<float, string> Calls { get; init; } = [];

    public Dictionary<float, Dictionary<string, PoseValue>> Poses { get; init; } = [];
}

/// <summary>Three numbers, or a single one whose meaning depends on what it is for.</summary>
[JsonConverter(typeof(Converter))]
internal readonly record struct PoseValue(Vector3 Value, bool IsSingle)
{
    public Vector3 Turn => IsSingle ? new Vector3(Value.X, 0f, 0f) : Value;
    public Vector3 Shift => IsSingle ? new Vector3(0f, Value.X, 0f) : Value;
    public Vector3 Scale => Value;

    private sealed class Converter : JsonConverter<PoseValue>
    {
        public override PoseValue Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options)
        {
            if (reader.TokenType == JsonTokenType.Number)
                return new PoseValue(new Vector3(reader.GetSingle()), IsSingle: true);
            return JsonSerializer.Deserialize<float[]>(ref reader, options) is [var x, var y, var z]
                ? new PoseValue(new Vector3(x, y, z), IsSingle: false)
                : throw new JsonException("Expected one number or three");
        }

        public override void Write(Utf8JsonWriter writer, PoseValue value, JsonSerializerOptions options) =>
            throw new NotSupportedException();
    }
}
