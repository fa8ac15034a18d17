using System.Text;
using System.Text.Json;
using System.Text.RegularExpressions;
using Velmoor.Engine.Json;
using Velmoor.Game.Data.Sources;

namespace Velmoor.Game.Data;

/// <summary>Reads the text of a table: a JSON array of rows, with a member for each column.</summary>
internal static partial class TableText
{
    /// <summary>The text of a table, with what spreadsheets do to the names of columns mended; null when there is none.</summary>
    public static string? Find(IGameDataSource source, string tableKey)
    {
        if (!source.TryGetText(tableKey, out var json))
            return null;
        if (HasUntidyNames(json))
        {
            json = AnyString.Replace(json, static found =>
                found.Groups["colon"].Success && found.Groups["text"].Value is var name && name.Trim() is var trimmed && trimmed != name
                    ? $"\"{trimmed}\":"
                    : found.Value);
        }

        return tableKey.Equals("IAPData", StringComparison.OrdinalIgnoreCase)
            ? json.Replace("\"ProductType\"", "\"StoreProductType\"")
            : json;
    }

    public static string Decode(byte[] bytes) => Encoding.UTF8.GetString(bytes).TrimStart('\uFEFF');

    /// <summary>Why a text can't be read as rows of a published table, or null.</summary>
    public static string? FindFault(string tableKey, string text)
    {
        if (string.IsNullOrWhiteSpace(text))
            return "JSON is empty.";
        if (!GameDataTableRegistry.TryGetRowType(tableKey, out var rowType))
            return $"No runtime row type is registered for table '{tableKey}'.";
        try
        {
            return JsonFormat.Rows.Read(text, rowType.MakeArrayType()) is null ? $"JSON did not deserialize to {rowType.Name}[]." : null;
        }
        catch (JsonException exception)
        {
            return exception.Message;
        }
    }

    private static bool HasUntidyNames(string json)
    {
        var reader = new Utf8JsonReader(Encoding.UTF8.GetBytes(json), new JsonReaderOptions { AllowTrailingCommas = true, CommentHandling = JsonCommentHandling.Skip });
        try
        {
            while (reader.Read())
            {
                if (reader is { TokenType: JsonTokenType.PropertyName, ValueSpan: [(byte)' ' or (byte)'\t', ..] or [.., (byte)' ' or (byte)'\t'] })
                    return true;
            }
        }
        catch (JsonException)
        {
            // whoever reads the rows says what is wrong
        }

        return false;
    }

    /// <summary>Values match too, so that a colon inside of one is never taken for the end of a name.</summary>
    [GeneratedRegex("""
        "(?<text>(?:\\.|[^"\\])*)"(?<colon>\s*:)?
        """)]
    private static partial Regex AnyString { get; }
}
