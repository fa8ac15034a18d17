using System.Collections;
using System.Collections.Concurrent;
using System.Globalization;
using System.Reflection;
using Velmoor.Game.Save;

namespace Velmoor.Game.Clock;

/// <summary>One field of the account that is marked with <see cref="MomentAttribute"/>.</summary>
/// <param name="Part">The record, or the thing in one of its lists, or in a list of theirs, that has the field.</param>
/// <param name="Way">From the record to that thing.</param>
/// <param name="Unit">What it counts, in milliseconds.</param>
internal sealed record StoredMoment(ISaveDataInstance Record, object Part, string Way, FieldInfo Field, long Unit)
{
    private const string DateKey = "yyyyMMdd";

    [SharedByAllGames]
    private static readonly ConcurrentDictionary<Type, (FieldInfo Field, long Unit)[]> Fields = new();

    /// <summary>Tells it from every other field of the account.</summary>
    public string Place => $"{Record.GetSavePath()}/{Way}/{Field.Name}";

    /// <summary>In Unix milliseconds, whatever is stored. Read again what was set: many fields only know the second or the day.</summary>
    public long Time
    {
        get => Field.GetValue(Part) switch
        {
            long time => time * Unit,
            int day when DateTime.TryParseExact($"{day}", DateKey, CultureInfo.InvariantCulture, DateTimeStyles.None, out var date) => GameTimeUtlity.ToTimeStamp(date),
            _ => 0,
        };
        set => Field.SetValue(Part, Field.FieldType == typeof(long)
            ? value / Unit
            : (object)int.Parse(GameTimeUtlity.ToDateTime(value).ToString(DateKey)));
    }

    public static IEnumerable<StoredMoment> FindAll() => SaveHandler.GetAllRecords().SelectMany(static record => FindIn(record, record));

    public static IEnumerable<StoredMoment> FindIn(ISaveDataInstance record, object part, string way = "0")
    {
        foreach (var (field, unit) in Fields.GetOrAdd(part.GetType(), FindMarked))
        {
            if (unit > 0)
                yield return new StoredMoment(record, part, way, field, unit);
            else if (field.GetValue(part) is IList parts)
                foreach (var moment in parts.OfType<object>().SelectMany((inner, i) => FindIn(record, inner, $"{way}/{field.Name}/{i}")))
                    yield return moment;
        }
    }

    /// <returns>Also the lists of things that have such fields, with 0 as their unit.</returns>
    private static (FieldInfo Field, long Unit)[] FindMarked(Type type) =>
    [
        .. from field in type.GetFields()
           let mark = field.GetCustomAttribute<MomentAttribute>()
           where mark is not null || (field.FieldType is { IsGenericType: true } list && Fields.GetOrAdd(list.GetGenericArguments()[0], FindMarked).Length > 0)
           select (field, (long)(mark?.Unit ?? 0)),
    ];
}
