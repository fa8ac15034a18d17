using System.Collections;
using System.Text;
using System.Text.Json;

namespace Velmoor.Engine.Json;

/// <summary>A cell that its column can't hold, or one of a column that the table does not have.</summary>
public sealed record WrongCell(object Row, string Column, string Found, string Expected);

/// <summary>
/// Reads a table: a list of rows with a member for each column, by the rules of <see cref="JsonFormat.Rows"/>. A game has
/// hundreds of columns and reads each once, so cells go straight from the text into the row: the general reader takes
/// longer to prepare itself than to read.
/// </summary>
public sealed class RowReader
{
    private readonly Type _rowType;
    private readonly Dictionary<string, RowColumn> _columns;
    private readonly ICollection<WrongCell>? _wrong;
    private readonly List<object?> _rows = [];

    private RowReader(Type rowType, ICollection<WrongCell>? wrong)
    {
        _rowType = rowType;
        _wrong = wrong;
        _columns = RowColumn.AllOf(rowType);
    }

    public static T[]? Read<T>(string json) => (T[]?)Read(json, typeof(T));

    /// <summary>Null only for the text "null". Blanks around the name of a column don't count: spreadsheets leave them there.</summary>
    /// <param name="wrong">Gets all cells that don't fit, and their rows go without them. Where nobody asks for it, the first such cell throws.</param>
    public static Array? Read(string json, Type rowType, ICollection<WrongCell>? wrong = null)
    {
        var options = new JsonReaderOptions { AllowTrailingCommas = true, CommentHandling = JsonCommentHandling.Skip };
        var reader = new Utf8JsonReader(Encoding.UTF8.GetBytes(json), options);
        reader.Read();
        return reader.TokenType == JsonTokenType.Null ? null : new RowReader(rowType, wrong).ReadTable(ref reader);
    }

    private Array ReadTable(ref Utf8JsonReader reader)
    {
        Expect(JsonTokenType.StartArray, ref reader);
        while (reader.Read() && reader.TokenType != JsonTokenType.EndArray)
            _rows.Add(reader.TokenType == JsonTokenType.Null ? null : ReadRow(ref reader));
        reader.Read(); // throws when something follows

        var table = Array.CreateInstance(_rowType, _rows.Count);
        ((ICollection)_rows).CopyTo(table, 0);
        return table;
    }

    private object ReadRow(ref Utf8JsonReader reader)
    {
        Expect(JsonTokenType.StartObject, ref reader);
        var row = Activator.CreateInstance(_rowType)!;
        while (reader.Read() && reader.TokenType == JsonTokenType.PropertyName)
        {
            var name = reader.GetString()!.Trim();
            reader.Read();
            var cell = reader; // a copy, to come back to
            if (!_columns.TryGetValue(name, out var column))
            {
                _wrong?.Add(new WrongCell(row, name, TextOf(cell), "a column of this table"));
                reader.Skip();
                continue;
            }

            try
            {
                column.Read(ref reader, row);
            }
            catch (JsonException mistake)
            {
                if (_wrong is null)
                    throw new JsonException(mistake.Message, $"$[{_rows.Count}].{name}", lineNumber: null, bytePositionInLine: null, mistake);
                _wrong.Add(new WrongCell(row, name, TextOf(cell), column.Expected));
                reader = cell;
                reader.Skip();
            }
        }

        return row;
    }

    private static string TextOf(Utf8JsonReader cell)
    {
        using var value = JsonDocument.ParseValue(ref cell);
        return value.RootElement.GetRawText();
    }

    private static void Expect(JsonTokenType expected, ref Utf8JsonReader reader)
    {
        if (reader.TokenType != expected)
            throw new JsonException($"Expected a list of rows, found {reader.TokenType}.");
    }
}
