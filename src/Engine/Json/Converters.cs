/*
 * Turns single JSON values into .NET values and back, accepting cells whose token is of another
 * kind than the member asks for. Read takes strings through GetString and other tokens through
 * Cells.RawText, and answers what does not fit with a JsonException. JsonFormat registers the
 * converters for the serializer, while RowColumn calls some directly with null options, so those
 * may not use that parameter.
 */
using System.Buffers;
using System.Globalization;
using System.Numerics;
using System.Text;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Velmoor.Engine.Json;

// Tables come out of spreadsheets, where any cell may have turned into text or a number.

/// <summary>Reads a number, also from text.</summary>
internal sealed class NumberConverter<T> : JsonConverter<T> where T : struct, INumber<T>
{
    private const NumberStyles Styles = NumberStyles.Float | NumberStyles.AllowThousands;

    public override bool HandleNull => true;

    public override T Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options)
    {
        if (reader.TokenType == JsonTokenType.Null)
            throw new JsonException($"Cannot convert null value to {typeof(T).Name}.");

        var text = reader.TokenType == JsonTokenType.String ? reader.GetString()! : Cells.RawText(ref reader);
        if (string.IsNullOrWhiteSpace(text))
            throw new JsonException($"Cannot convert empty string to {typeof(T).Name}.");

        // Flags, lists and objects are refused here even though they have raw text, which then
        // serves the message below.
        if (reader.TokenType is JsonTokenType.String or JsonTokenType.Number && TryParse(text, reader.TokenType, out var value))
            return value;

        throw new JsonException($"Cannot convert token {reader.TokenType} with value '{text}' to {typeof(T).Name}.");
    }

    public override void Write(Utf8JsonWriter writer, T value, JsonSerializerOptions options)
    {
        // A decimal needs at most 31 bytes. A type with longer text needs more room, since a
        // failed TryFormat leaves a length of 0.
        Span<byte> text = stackalloc byte[64];
        value.TryFormat(text, out var length, default, CultureInfo.InvariantCulture);
        if (T.IsFinite(value))
            writer.WriteRawValue(text[..length], skipInputValidation: true);
        else
            writer.WriteStringValue(text[..length]); // JSON has no such numbers, and one of them must not stop a save
    }

    /// <summary>
    /// A comma first counts as a thousands sign, so "1,200" gives 1200. Only a text refused that
    /// way is tried again with the comma as decimal point: ",5" becomes ".5" and gives 0.5. The
    /// failed try leaves zero in value, so the pattern asks only for the type; whole numbers get no
    /// second try.
    /// </summary>
    private static bool TryParse(string text, JsonTokenType token, out T value) =>
        T.TryParse(text, Styles, CultureInfo.InvariantCulture, out value)
        || (token == JsonTokenType.String && value is float or double or decimal && !text.Contains('.')
            && T.TryParse(text.Replace(',', '.'), Styles, CultureInfo.InvariantCulture, out value)); // ",5" comes from a sheet with its author's own commas
}

/// <summary>As <see cref="NumberConverter{T}"/>; null and an empty cell mean that there is none.</summary>
internal sealed class OptionalNumberConverter<T> : JsonConverter<T?> where T : struct, INumber<T>
{
    private static readonly NumberConverter<T> Number = new();

    /// <summary>
    /// The serializer answers a null token itself, because HandleNull is not overridden. Whoever
    /// calls this directly must sort out null first, as Number.Read throws on it.
    /// </summary>
    public override T? Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) =>
        reader.TokenType == JsonTokenType.String && string.IsNullOrWhiteSpace(reader.GetString())
            ? null
            : Number.Read(ref reader, typeof(T), options);

    /// <summary>
    /// The serializer writes null itself, so a value is present here.
    /// </summary>
    public override void Write(Utf8JsonWriter writer, T? value, JsonSerializerOptions options) => Number.Write(writer, value!.Value, options);
}

/// <summary>Reads a text, also from a number or a flag, and writes an unset one as empty.</summary>
internal sealed class TextConverter : JsonConverter<string?>
{
    /// <summary>
    /// Without this the serializer would write null for an unset text and never call Write.
    /// </summary>
    public override bool HandleNull => true;

    /// <summary>
    /// A number keeps its spelling: 1.50 becomes "1.50".
    /// </summary>
    public override string? Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) => reader.TokenType switch
    {
        JsonTokenType.Null => null,
        JsonTokenType.String => reader.GetString(),
        JsonTokenType.Number or JsonTokenType.True or JsonTokenType.False => Cells.RawText(ref reader),
        _ => throw new JsonException($"Expected a text, found {reader.TokenType}."),
    };

    public override void Write(Utf8JsonWriter writer, string? value, JsonSerializerOptions options) => writer.WriteStringValue(value ?? "");
}

/// <summary>Reads true and false, also from 1 and 0 and from text.</summary>
internal sealed class FlagConverter : JsonConverter<bool>
{
    public override bool Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options)
    {
        var text = reader.TokenType == JsonTokenType.String ? reader.GetString()!.Trim() : Cells.RawText(ref reader);
        // Numbers are compared by spelling, so 1 is true but 1.0 throws, as does null.
        return text.ToLowerInvariant() switch
        {
            "true" or "1" => true,
            "false" or "0" => false,
            _ => throw new JsonException($"Expected true or false, found '{text}'."),
        };
    }

    public override void Write(Utf8JsonWriter writer, bool value, JsonSerializerOptions options) => writer.WriteBooleanValue(value);
}

/// <summary>Reads enumerations by name or number and writes the number; as the key of a map they go by name.</summary>
internal sealed class EnumConverters : JsonConverterFactory
{
    public override bool CanConvert(Type type) => type.IsEnum;

    public override JsonConverter CreateConverter(Type type, JsonSerializerOptions options) =>
        (JsonConverter)Activator.CreateInstance(typeof(EnumConverter<>).MakeGenericType(type))!;

    private sealed class EnumConverter<T> : JsonConverter<T> where T : struct, Enum
    {
        public override T Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options)
        {
            var text = reader.TokenType is JsonTokenType.String or JsonTokenType.PropertyName ? reader.GetString()! : Cells.RawText(ref reader);
            // TryParse takes digits as well as names, so 2 and "2" both work, also when no member
            // has that number.
            return Enum.TryParse<T>(text, ignoreCase: true, out var value)
                ? value
                : throw new JsonException($"'{text}' is no {typeof(T).Name}.");
        }

        /// <summary>
        /// Stored values hang on the numbers: renaming a member keeps them readable, renumbering
        /// changes their meaning.
        /// </summary>
        public override void Write(Utf8JsonWriter writer, T value, JsonSerializerOptions options) => writer.WriteRawValue(value.ToString("D"));

        public override T ReadAsPropertyName(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) => Read(ref reader, type, options);

        /// <summary>
        /// A value without a name gives its digits here, which Read accepts too.
        /// </summary>
        public override void WriteAsPropertyName(Utf8JsonWriter writer, T value, JsonSerializerOptions options) =>
            writer.WritePropertyName(value.ToString());
    }
}

internal static class Cells
{
    /// <summary>
    /// A token that spans several buffer segments is only in ValueSequence. The bytes are not
    /// unescaped, which is why strings go through GetString instead.
    /// </summary>
    public static string RawText(ref Utf8JsonReader reader) =>
        Encoding.UTF8.GetString(reader.HasValueSequence ? reader.ValueSequence.ToArray() : reader.ValueSpan);
}
