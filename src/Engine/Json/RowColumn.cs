/*
 * Fills one property of a table row from the JSON token under the reader, without going through
 * the serializer. AllOf builds the columns of a row type by property name, and the constructor
 * settles type, setter and list converter once, so that Read only has to convert and store. The
 * caller puts the reader on the cell's value first. Nulls that the serializer would handle for
 * optional members are handled here.
 */
using System.Reflection;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Velmoor.Engine.Json;

/// <summary>A column of a table: a property of its rows.</summary>
internal sealed class RowColumn
{
    /// <summary>
    /// A converter used here must not touch its options.
    /// </summary>
    private static readonly JsonSerializerOptions None = null!; // the converters of cells ask for none

    private static readonly TextConverter Text = new();
    private static readonly FlagConverter Flag = new();
    private static readonly NumberConverter<int> Whole = new();
    private static readonly NumberConverter<long> LongWhole = new();
    private static readonly NumberConverter<float> Number = new();
    private static readonly NumberConverter<double> LongNumber = new();

    /// <summary>
    /// For an optional column this is the type inside: int for int?.
    /// </summary>
    private readonly Type _type;
    private readonly bool _isOptional;
    private readonly Action<object, object?> _set;
    private readonly ListOrTextConverter? _list;

    /// <summary>What its author should write there.</summary>
    public string Expected => _type switch
    {
        { IsEnum: true } => $"one of {string.Join(", ", Enum.GetNames(_type))}",
        _ when _type == typeof(bool) => "true or false",
        _ when _type == typeof(int) || _type == typeof(long) => "a whole number",
        { IsPrimitive: true } => "a number",
        _ => "a text",
    };

    private RowColumn(PropertyInfo property)
    {
        var optional = Nullable.GetUnderlyingType(property.PropertyType);
        _isOptional = optional is not null;
        _type = optional ?? property.PropertyType;
        _set = JsonFormat.SetterOf(property);
        // A list column must carry a JsonConverter attribute that names ListOrTextConverter or a
        // subclass; otherwise building the columns fails.
        if (_type == typeof(List<string>))
            _list = (ListOrTextConverter)Activator.CreateInstance(property.GetCustomAttribute<JsonConverterAttribute>()!.ConverterType!)!;
    }

    public static Dictionary<string, RowColumn> AllOf(Type rowType) => rowType.GetProperties()
        .Where(property => property.SetMethod is not null)
        .ToDictionary(property => property.Name, property => new RowColumn(property));

    public void Read(ref Utf8JsonReader reader, object row)
    {
        var value = ReadCell(ref reader);
        // An optional column is set to null even if a new row has a value there.
        if (value is not null || _isOptional) // a text that is null leaves what a new row has
            _set(row, value);
    }

    private object? ReadCell(ref Utf8JsonReader reader)
    {
        // Looks at the raw bytes, so the reader must run over one unbroken buffer: for a segmented
        // value ValueSpan is empty and would pass as blank.
        var isBlank = reader.TokenType == JsonTokenType.String && !reader.ValueSpan.ContainsAnyExcept((byte)' ');
        // Comes before the converters, since those for numbers and flags throw on null and on
        // blank text.
        if (_isOptional && (reader.TokenType == JsonTokenType.Null || isBlank))
            return null;
        if (_list is not null)
            return _list.Read(ref reader, _type, None);
        // Must precede the type codes: an enumeration reports the code of its underlying number,
        // so its names would go to a number converter.
        if (_type.IsEnum)
            return ReadName(ref reader);
        // A type without an arm, such as decimal, throws only when a cell is read, not in AllOf.
        return Type.GetTypeCode(_type) switch
        {
            TypeCode.String => Text.Read(ref reader, _type, None),
            TypeCode.Boolean => Flag.Read(ref reader, _type, None),
            TypeCode.Int32 => Whole.Read(ref reader, _type, None),
            TypeCode.Int64 => LongWhole.Read(ref reader, _type, None),
            TypeCode.Single => Number.Read(ref reader, _type, None),
            TypeCode.Double => LongNumber.Read(ref reader, _type, None),
            _ => throw new NotSupportedException($"No table has a column of {_type.Name}"),
        };
    }

    private object ReadName(ref Utf8JsonReader reader)
    {
        var text = Text.Read(ref reader, _type, None);
        // A null cell gives no text, so TryParse fails and the cell is refused.
        return Enum.TryParse(_type, text, ignoreCase: true, out var member) ? member : throw new JsonException($"'{text}' is no {_type.Name}.");
    }
}
