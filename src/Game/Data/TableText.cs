using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;
using Velmoor.Engine.Json;
using Velmoor.Game.Data.Sources;

namespace Velmoor.Game.Data;

/// <summary>The text of a table: a JSON array of rows, with a member for each column.</summary>
internal static class TableText
{
    public static readonly JsonDocumentOptions Leniency = new() { AllowTrailingCommas = true, CommentHandling = JsonCommentHandling.Skip };

    /// <summary>Null when there is none.</summary>
    public static string? Find(IGameDataSource source, string tableKey) =>
        source.TryGetText(tableKey, out var json) ? NormalizeKnownGameDataJson(tableKey, json) : null;

    public static string Decode(byte[] bytes) => Encoding.UTF8.GetString(bytes).TrimStart('\uFEFF');

    /// <summary>The line on which each row begins, counted from 1.</summary>
    public static List<int> FindLinesOfRows(string json)
    {
        var bytes = Encoding.UTF8.GetBytes(json);
        var reader = new Utf8JsonReader(bytes, new JsonReaderOptions { AllowTrailingCommas = true, CommentHandling = JsonCommentHandling.Skip });
        var lines = new List<int>();
        while (reader.Read())
        {
            if (reader.CurrentDepth != 1)
                continue;

            lines.Add(1 + bytes.AsSpan(0, (int)reader.TokenStartIndex).Count((byte)'\n'));
            reader.Skip();
        }

        return lines;
    }

    /// <summary>The cells as they are written, for tables whose rows are made from them. Null when the text is no list.</summary>
    public static JsonArray? ReadCells(string json)
    {
        var rows = JsonNode.Parse(json, documentOptions: Leniency) as JsonArray;
        foreach (var row in rows?.OfType<JsonObject>() ?? [])
            NormalizeJsonFieldNames(row);
        return rows;
    }

    /// <summary>Why a text can't be read as rows of a published table, or null.</summary>
    public static string? ValidateTableJson(string tableKey, string text)
    {
        if (string.IsNullOrWhiteSpace(text))
            return "JSON is empty.";
        if (!GameDataTableRegistry.TryGetRowType(tableKey, out var rowType))
            return $"No runtime row type is registered for table '{tableKey}'.";
        try
        {
            return RowReader.Read(text, rowType) is null ? $"JSON did not deserialize to {rowType.Name}[]." : null;
        }
        catch (JsonException exception)
        {
            return exception.Message;
        }
    }

    /// <summary>Older sheets have other names for two columns.</summary>
    private static string NormalizeKnownGameDataJson(string tableKey, string json) => tableKey.ToUpperInvariant() switch
    {
        "IAPDATA" => Regex.Replace(json, "\" *ProductType *\"", "\"StoreProductType\""),
        "SKILLDATA" => Regex.Replace(json, "\" *PrefabPath *\"", "\"TemplatePath\""),
        _ => json,
    };

    /// <summary>Drops the blanks that spreadsheets leave around the names of columns, as <see cref="RowReader"/> does.</summary>
    private static void NormalizeJsonFieldNames(JsonObject row)
    {
        foreach (var (name, cell) in row.Where(cell => cell.Key != cell.Key.Trim()).ToList())
        {
            row.Remove(name);
            row[name.Trim()] = cell;
        }
    }
}
