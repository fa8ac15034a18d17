using System.Text.Json;
using System.Text.Json.Serialization;

namespace Velmoor.Engine.Json;

/// <summary>
/// Reads a list of a record though entries are missing: a damaged or half stored one has gaps, or has become an object with
/// numbers for keys. What is left closes up.
/// </summary>
internal sealed class LossyListConverter : JsonConverterFactory
{
    public override bool CanConvert(Type type) => type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>);

    public override JsonConverter CreateConverter(Type type, JsonSerializerOptions options) =>
        (JsonConverter)Activator.CreateInstance(typeof(Of<>).MakeGenericType(type.GetGenericArguments()))!;

    private sealed class Of<T> : JsonConverter<List<T>>
    {
        public override List<T> Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options)
        {
            var hasKeys = reader.TokenType == JsonTokenType.StartObject;
            if (!hasKeys && reader.TokenType != JsonTokenType.StartArray)
                throw new JsonException("Expected a list.");

            var list = new List<T>();
            while (reader.Read() && reader.TokenType is not (JsonTokenType.EndArray or JsonTokenType.EndObject))
            {
                if (hasKeys)
                    reader.Read();
                if (reader.TokenType != JsonTokenType.Null)
                    list.Add(JsonSerializer.Deserialize<T>(ref reader, options)!);
            }

            return list;
        }

        public override void Write(Utf8JsonWriter writer, List<T> value, JsonSerializerOptions options)
        {
            writer.WriteStartArray();
            foreach (var entry in value)
                JsonSerializer.Serialize(writer, entry, options);
            writer.WriteEndArray();
        }
    }
}
