using System.Reflection;
using System.Runtime.CompilerServices;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;

namespace Velmoor.Engine.Json;

/// <summary>
/// The two forms in which the game keeps its data as JSON: rows of the designers' tables and records of a player.
/// Members missing from a text keep the value that a new object has, unknown ones are skipped, and a null changes
/// nothing where the member may not be null.
/// </summary>
public sealed class JsonFormat
{
    /// <summary>Public properties by name, with private or init setters too, and public fields.</summary>
    public static JsonFormat Rows { get; } = new(KeepWhatCanBeSet);

    /// <summary>Public fields only, so a record's KEY, a property, is not stored. The same record always gives the same text.</summary>
    public static JsonFormat Records { get; } = new(KeepFields, new LossyListConverter());

    public JsonSerializerOptions Options { get; }

    private JsonFormat(Action<JsonTypeInfo> chooseMembers, params JsonConverter[] converters)
    {
        Options = new JsonSerializerOptions
        {
            IncludeFields = true,
            AllowTrailingCommas = true, // tables are written by hand
            ReadCommentHandling = JsonCommentHandling.Skip,
            Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping, // names of players stay readable; nothing ends up in a web page
            TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { chooseMembers, SortMembers, KeepDefaultsForNull } },
            Converters =
            {
                new TextConverter(), new FlagConverter(), new EnumConverters(),
                new NumberConverter<int>(), new NumberConverter<long>(),
                new NumberConverter<float>(), new NumberConverter<double>(), new NumberConverter<decimal>(),
                new OptionalNumberConverter<int>(), new OptionalNumberConverter<long>(),
                new OptionalNumberConverter<float>(), new OptionalNumberConverter<double>(), new OptionalNumberConverter<decimal>(),
            },
        };
        foreach (var converter in converters)
            Options.Converters.Add(converter);
        Options.MakeReadOnly();
    }

    /// <summary>Null only for the text "null". A text that does not fit throws a <see cref="JsonException"/> that says where.</summary>
    public T? Read<T>(string text) => JsonSerializer.Deserialize<T>(text, Options);

    public T? Read<T>(JsonNode? node) => node.Deserialize<T>(Options);

    public object? Read(string text, Type type) => JsonSerializer.Deserialize(text, type, Options);

    public string Write(object? value) => JsonSerializer.Serialize(value, value?.GetType() ?? typeof(object), Options);

    public JsonNode? ToNode(object? value) => JsonSerializer.SerializeToNode(value, value?.GetType() ?? typeof(object), Options);

    /// <summary>Gives the members named in the text their new values, lists and maps whole. A text that does not fit changes nothing.</summary>
    public void Overwrite(object target, string text)
    {
        var values = JsonTree.Parse(text) as JsonObject ?? throw new JsonException("Expected an object.");
        var changes = Options.GetTypeInfo(target.GetType()).Properties
            .Where(member => values.ContainsKey(member.Name))
            .Select(member => (member.Set, Value: values[member.Name].Deserialize(member.PropertyType, Options)))
            .ToList();
        foreach (var (set, value) in changes)
            set!(target, value);
    }

    /// <summary>
    /// Where the compiler wrote the setter, it goes straight to the field: to compile a call for each of hundreds of columns
    /// takes longer than to read them.
    /// </summary>
    internal static Action<object, object?> SetterOf(PropertyInfo property) => property.SetMethod!.IsDefined(typeof(CompilerGeneratedAttribute))
        ? property.DeclaringType!.GetField($"<{property.Name}>k__BackingField", BindingFlags.NonPublic | BindingFlags.Instance)!.SetValue
        : property.SetValue;

    private static void KeepFields(JsonTypeInfo type) => Keep(type, member => member is { AttributeProvider: FieldInfo, Set: not null });

    private static void KeepWhatCanBeSet(JsonTypeInfo type)
    {
        foreach (var member in type.Properties)
        {
            if (member.AttributeProvider is PropertyInfo { SetMethod: not null } property)
                member.Set = SetterOf(property);
        }

        Keep(type, member => member.Set is not null);
    }

    private static void Keep(JsonTypeInfo type, Func<JsonPropertyInfo, bool> isStored)
    {
        foreach (var member in type.Properties.Where(member => !isStored(member)).ToList())
            type.Properties.Remove(member);
    }

    /// <summary>Base classes first, then as declared: reflection alone starts with the derived class.</summary>
    private static void SortMembers(JsonTypeInfo type)
    {
        var order = 0;
        var sorted = type.Properties
            .OrderBy(member => Depth(member.DeclaringType))
            .ThenBy(member => ((MemberInfo)member.AttributeProvider!).MetadataToken);
        foreach (var member in sorted)
            member.Order = order++;
    }

    private static int Depth(Type? type) => type is null ? 0 : 1 + Depth(type.BaseType);

    private static void KeepDefaultsForNull(JsonTypeInfo type)
    {
        foreach (var member in type.Properties.Where(member => !member.IsSetNullable && !member.PropertyType.IsValueType))
        {
            var set = member.Set!;
            member.Set = (target, value) =>
            {
                if (value is not null)
                    set(target, value);
            };
        }
    }
}
