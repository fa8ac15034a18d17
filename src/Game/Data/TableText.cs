using System.Text.Json;
using System.Text.RegularExpressions;
using Velmoor.Engine.Json;

namespace Velmoor.Game.Data;

/// <summary>Reads the text of a table: a JSON array of rows, with a member for each column.</summary>
internal static partial class TableText
{
    /// <summary>Mends what spreadsheets do to the names of columns.</summary>
    public static string Normalize(string tableKey, string json)
    {
        json = AnyString.Replace(json, static found =>
            found.Groups["colon"].Success && found.Groups["text"].Value is var name && name.Trim() is var trimmed && trimmed != name
                ? $"\"{trimmed}\":"
                : found.Value);
        return tableKey.Equals("IAPData", StringComparison.OrdinalIgnoreCase)
            ? json.Replace("\"ProductType\"", "\"StoreProductType\"")
            : json;
    }

    /// <summary>Null for the text "null".</summary>
    public static T?[]? Read<T>(string json) => JsonFormat.Rows.Read<T?[]>(json);

    /// <param name="fault">Null when there was nothing wrong to read, but no rows.</param>
    public static bool TryRead(string json, Type rowType, out string? fault)
    {
        fault = null;
        try
        {
            return JsonFormat.Rows.Read(json, rowType.MakeArrayType()) is not null;
        }
        catch (JsonException exception)
        {
            fault = exception.Message;
            return false;
        }
    }

    /// <summary>Values match too, so that a colon inside of one is never taken for the end of a name.</summary>
    [GeneratedRegex("""
        "(?<text>(?:\\.|[^"\\])*)"(?<colon>\s*:)?
        """)]
    private static partial Regex AnyString { get; }
}
