using System.Collections;
using System.Collections.Concurrent;
using System.Globalization;
using System.Reflection;
using Velmoor.Game.Save;

namespace Velmoor.Game.Clock;

/// <summary>One field of the account that is marked with <see cref="MomentAttribute"/>.</summary>
/// <param name="Part">The record, or the thing in one of its lists that has the field.</param>
/// <param name="Index">The place in that list.</param>
/// <param name="Unit">What it counts, in milliseconds.</param>
internal sealed record StoredMoment(ISaveDataInstance Record, object Part, int Index, FieldInfo Field, long Unit)
{
    private const string DateKey = "yyyyMMdd";

    [SharedByAllGames]
    private static readonly ConcurrentDictionary<Type, (FieldInfo Field, long Unit)[]> Fields = new();

    /// <summary>Tells it from every other field of the account.</summary>
    public string Place => $"{Record.GetSavePath()}/{Index}/{Field.Name}";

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

    public static IEnumerable<StoredMoment> FindAll() => SaveHandler.GetAllRecords().SelectMany(static record => FindIn(record, record, index: 0));

    private static IEnumerable<StoredMoment> FindIn(ISaveDataInstance record, object part, int index)
    {
        foreach (var (field, unit) in Fields.GetOrAdd(part.GetType(), FindMarked))
        {
            if (field.GetValue(part) is not IList parts)
                yield return new StoredMoment(record, part, index, field, unit);
            else
                foreach (var moment in parts.OfType<object>().SelectMany((inner, i) => FindIn(record, inner, i)))
                    yield return moment;
        }
    }

    private static (FieldInfo Field, long Unit)[] FindMarked(Type type) =>
    [
        .. from field in type.GetFields()
           let mark = field.GetCustomAttribute<MomentAttribute>()
           where mark is not null
           select (field, (long)mark.Unit),
    ];
}
