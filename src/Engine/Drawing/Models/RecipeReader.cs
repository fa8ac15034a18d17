using System.Text.Json;
using System.Text.Json.Serialization;

namespace Velmoor.Engine.Drawing.Models;

/// <summary>Reads recipes strictly: a misspelt word is the author's mistake, not something to skip.</summary>
internal static class RecipeReader
{
    private static readonly JsonSerializerOptions Options = new()
    {
        PropertyNamingPolicy = JsonNamingPolicy.CamelCase,
        ReadCommentHandling = JsonCommentHandling.Skip,
        AllowTrailingCommas = true,
        UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow,
        Converters = { new JsonStringEnumConverter(), new VectorConverter() },
    };

    public static Recipe Read(string text) =>
        JsonSerializer.Deserialize<Recipe>(text, Options) ?? throw new JsonException("The file holds no recipe");

    /// <summary>Three numbers, or one for all three.</summary>
    private sealed class VectorConverter : JsonConverter<Vector3>
    {
        public override Vector3 Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options)
        {
            if (reader.TokenType == JsonTokenType.Number)
                return new Vector3(reader.GetSingle());
            var numbers = JsonSerializer.Deserialize<float[]>(ref reader, options);
            return numbers is [var x, var y, var z] ? new Vector3(x, y, z) : throw new JsonException("Expected three numbers");
        }

        public override void Write(Utf8JsonWriter writer, Vector3 value, JsonSerializerOptions options) =>
            JsonSerializer.Serialize(writer, new[] { value.X, value.Y, value.Z }, options);
    }
}
