/*
 * Reads a list column into separate texts, from a JSON array entry by entry or from one string cut
 * at its semicolons. RowColumn creates the converter named on the property and calls Read with
 * null options, so reading must not depend on them. Subclasses can replace the error text.
 */
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Velmoor.Engine.Json;

/// <summary>
/// For list columns that designers may write as a list or as one text, "Heal(5); Grant(Haste; 3)". Put it on the column
/// with [JsonConverter(typeof(...))].
/// </summary>
public class ListOrTextConverter : JsonConverter<List<string>>
{
    private static readonly TextConverter Entry = new();

    /// <summary>
    /// Lets null reach Read and Write, which both make an empty list of it.
    /// </summary>
    public override bool HandleNull => true;

    protected virtual string ErrorText => "Expected a list or a text.";

    public override List<string> Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) => reader.TokenType switch
    {
        JsonTokenType.Null => [],
        JsonTokenType.String => SplitEntries(reader.GetString()!),
        JsonTokenType.StartArray => ReadList(ref reader, options),
        _ => throw new JsonException(ErrorText),
    };

    public override void Write(Utf8JsonWriter writer, List<string> value, JsonSerializerOptions options) =>
        JsonSerializer.Serialize(writer, value?.ToArray() ?? [], options);

    private static List<string> ReadList(ref Utf8JsonReader reader, JsonSerializerOptions options)
    {
        var entries = new List<string>();
        // Stops on the closing bracket, where the caller expects the reader. A null entry stays as
        // "", whereas SplitEntries drops blanks.
        while (reader.Read() && reader.TokenType != JsonTokenType.EndArray)
            entries.Add(Entry.Read(ref reader, typeof(string), options) ?? "");
        return entries;
    }

    /// <summary>Splits at each ";" outside of brackets; blank entries are dropped.</summary>
    public static List<string> SplitEntries(string text)
    {
        var entries = new List<string>();
        var depth = 0;
        var start = 0;
        // Runs one step past the end so that the last entry is closed without a ";". In "Heal(5);
        // Grant(Haste; 3)" the cut falls at index 7; the later ";" has depth 1 and stays inside
        // its entry.
        for (var i = 0; i <= text.Length; i++)
        {
            if (i == text.Length || (text[i] == ';' && depth == 0))
            {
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
                // A stray ")" must not take the depth below 0, or no later ";" would split.
                depth = Math.Max(0, depth - 1);
            }
        }

        return entries;
    }
}
