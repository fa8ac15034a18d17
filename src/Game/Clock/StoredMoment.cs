using System.Collections;
using System.Collections.Concurrent;
using System.Globalization;
using System.Reflection;
using Velmoor.Game.Save;

namespace Velmoor.Game.Clock;

/// <summary>One field of the account that is marked with <see cref="MomentAttribute"/>.</summary>
internal sealed record StoredMoment(ISaveDataInstance Record, object Part, FieldInfo Field)
{
    // Larger numbers are counted in the next smaller unit
    private const long MostDays = 1_000_000;
    private const long MostSeconds = 100_000_000_000;

    private const string DateKey = "yyyyMMdd";

    [SharedByAllGames]
    private static readonly ConcurrentDictionary<Type, FieldInfo[]> Fields = new();

    /// <summary>In Unix milliseconds, whatever is stored.</summary>
    public long Time
    {
        get => Field.GetValue(Part) switch
        {
            long time => time * UnitOf(time),
            int day when DateTime.TryParseExact($"{day}", DateKey, CultureInfo.InvariantCulture, DateTimeStyles.None, out var date) => GameTimeUtlity.ToTimeStamp(date),
            _ => 0,
        };
        set => Field.SetValue(Part, Field.GetValue(Part) switch
        {
            long time => value / UnitOf(time),
            _ => (object)int.Parse(GameTimeUtlity.ToDateTime(value).ToString(DateKey, CultureInfo.InvariantCulture), CultureInfo.InvariantCulture),
        });
    }

    public static IEnumerable<StoredMoment> FindAll() => SaveHandler.GetAllRecords().SelectMany(static record => FindIn(record, record));

    /// <summary>In milliseconds.</summary>
    private static long UnitOf(long time) => time switch { < MostDays => TimeSpan.MillisecondsPerDay, < MostSeconds => 1000, _ => 1 };

    private static IEnumerable<StoredMoment> FindIn(ISaveDataInstance record, object part)
    {
        foreach (var field in Fields.GetOrAdd(part.GetType(), static type => [.. type.GetFields().Where(static field => field.IsDefined(typeof(MomentAttribute)))]))
        {
            if (field.GetValue(part) is not IList parts)
                yield return new StoredMoment(record, part, field);
            else
                foreach (var moment in parts.OfType<object>().SelectMany(inner => FindIn(record, inner)))
                    yield return moment;
        }
    }
}
