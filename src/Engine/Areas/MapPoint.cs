/*
 * Reads a map position from a JSON array of two or three numbers, through a converter tied to the
 * type.
 */
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Velmoor.Engine.Areas;

/// <summary>A place as designers write it: [x, z], or [x, y, z] where its height matters.</summary>
[JsonConverter(typeof(Converter))]
public readonly record struct MapPoint(Vector2 Place, float Height = 0f)
{
    private sealed class Converter : JsonConverter<MapPoint>
    {
        /// <summary>
        /// The middle of three is the height: [3, 1, 5] gives Place (3, 5) and Height 1. Other
        /// lengths throw.
        /// </summary>
        public override MapPoint Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) =>
            JsonSerializer.Deserialize<float[]>(ref reader, options) switch
            {
                [var x, var z] => new MapPoint(new Vector2(x, z)),
                [var x, var y, var z] => new MapPoint(new Vector2(x, z), y),
                _ => throw new JsonException("Expected [x, z] or [x, y, z]"),
            };

        /// <summary>
        /// Points are only read, so serializing one throws.
        /// </summary>
        public override void Write(Utf8JsonWriter writer, MapPoint value, JsonSerializerOptions options) => throw new NotSupportedException();
    }
}
