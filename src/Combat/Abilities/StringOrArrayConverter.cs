/*
 * Turns JSON into the list of texts that AbilityData later parses into calls. Read chooses by
 * token: null gives an empty list, a text is split at its outer semicolons, an array is taken
 * entry by entry, and anything else throws. Write knows only the array form, so a text comes back
 * as an array.
 */
using System.Text.Json;
using System.Text.Json.Serialization;

namespace QV.Abilities;

public partial class AbilityData
{
    /// <summary>Reads a list of calls that is written as an array or as one text with ; between the calls.</summary>
    public sealed class StringOrArrayConverter : JsonConverter<List<string>>
    {
        /// <summary>
        /// Without this the serializer would set null itself and not call Read.
        /// </summary>
        public override bool HandleNull => true;

        public override List<string> Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options) =>
            reader.TokenType switch
            {
                JsonTokenType.Null => [],
                JsonTokenType.String => SplitTopLevelEntries(reader.GetString()!),
                JsonTokenType.StartArray => ReadArray(ref reader),
                _ => throw new JsonException("AbilityData string-or-array field must be a string or array."),
            };

        public override void Write(Utf8JsonWriter writer, List<string> value, JsonSerializerOptions options)
        {
            writer.WriteStartArray();
            foreach (var entry in value)
                writer.WriteStringValue(entry);
            writer.WriteEndArray();
        }

        private static List<string> ReadArray(ref Utf8JsonReader reader)
        {
            var entries = new List<string>();
            // Parsing the value leaves the reader on the closing bracket, where a converter has to
            // stop.
            using var array = JsonDocument.ParseValue(ref reader);
            // Entries are neither split nor trimmed here, unlike those of a single text.
            foreach (var entry in array.RootElement.EnumerateArray())
                entries.Add(entry.ToString()); // a number as it is written
            return entries;
        }

        /// <summary>Brackets protect a ; so that calls keep theirs.</summary>
        private static List<string> SplitTopLevelEntries(string text)
        {
            var entries = new List<string>();
            var depth = 0;
            var start = 0;
            // Runs one step past the end, so the last entry is closed without a semicolon: "A(1;
            // 2); B" gives "A(1; 2)" and "B".
            for (var i = 0; i <= text.Length; i++)
            {
                var isEnd = i == text.Length || (text[i] == ';' && depth == 0);
                if (isEnd)
                {
                    // Blank pieces are dropped, as after a trailing semicolon.
                    if (text[start..i].Trim() is { Length: > 0 } entry)
                        entries.Add(entry);
                    start = i + 1;
                }
                else if (text[i] == '(')
                {
                    depth++;
                }
                else if (text[i] == ')')
                {
                    // A stray closing bracket must not push the depth below 0, or later semicolons
                    // would no longer separate.
                    depth = Math.Max(depth - 1, 0);
                }
            }

            return entries;
        }
    }
}
