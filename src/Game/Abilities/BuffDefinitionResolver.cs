using System.Globalization;
using QV.Buffs;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Actors;
using Velmoor.Game.Gear;

namespace Velmoor.Game.Abilities;

/// <summary>Turns the table's rows of a buff into those of one grant, with the numbers that hold for its receiver and source.</summary>
public static class BuffDefinitionResolver
{
    /// <summary>A copy of each row of the key; none for a key without rows.</summary>
    /// <param name="source">Whose stats lengthen the buff.</param>
    public static IReadOnlyList<KivBuffData> Resolve(
        IReadOnlyList<KivBuffData> definitions, string key, GameActor? receiver, GameActor? source, AffixSave? save)
    {
        var valueKey = save?.Key ?? key;
        var rows = new List<KivBuffData>(capacity: 1);
        for (var i = 0; i < definitions.Count; i++)
        {
            var row = definitions[i];
            if (row.Key != key)
                continue;
            if (rows.Count > 0)
                CheckSamePolicies(rows[0], row);

            var values = new BuffValues(
                ResolveDuration(row, source), Whole(row.Value), Number(row.AnimationSpeedPercent), Number(row.TickValue), Number(row.SecondaryValue));
            rows.Add(row.CopyForGrant(row, save, values));
        }

        return rows;

        string Whole(string cell) => IsSettled(cell)
            ? cell
            : AbilityValueResolver.ResolveInt(cell, receiver, save, valueKey).ToString(CultureInfo.InvariantCulture);

        string Number(string cell) => IsSettled(cell)
            ? cell
            : AbilityValueResolver.ResolveNumber(cell, receiver, save, valueKey).ToString(CultureInfo.InvariantCulture);
    }

    /// <summary>Seconds. It always starts from the table's row, so bonuses never count twice.</summary>
    public static float ResolveDuration(KivBuffData definition, GameActor? source)
    {
        var row = definition.AuthoredDefinition ?? definition;
        var duration = row.Duration;
        if (row.DurationBonusStatTag.Length > 0)
            duration += source.CombinedStat(row.DurationBonusStatTag) / 1000f;
        if (!row.ScaleDebuffDuration)
            return duration;

        var percent = source.CombinedStat("IncreaseDebuffDuration") + AbilityData.GetStatusDurationBonus(source, row.GetRuntimeEffectType());
        return duration * (1f + percent / 100f);
    }

    /// <summary>Empty, or a plain whole number: the same for every receiver.</summary>
    private static bool IsSettled(string cell) =>
        string.IsNullOrWhiteSpace(cell) || int.TryParse(cell, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out _);

    private static void CheckSamePolicies(KivBuffData first, KivBuffData row)
    {
        var fault =
            row.RefreshesOnReapply != first.RefreshesOnReapply ? "Grouped BuffData must share reapplication refresh policy: "
            : row.StackBuffKey != first.StackBuffKey ? "Grouped BuffData must share its stack group: "
            : (row.ReapplyStackKey, row.QueryStacksOnTick) != (first.ReapplyStackKey, first.QueryStacksOnTick)
                ? "Grouped BuffData must share its periodic stack policy: "
            : (row.OnDurationExpired, row.IndependentStackTimers) != (first.OnDurationExpired, first.IndependentStackTimers)
                ? "Grouped BuffData must share expiration policy: "
            : null;
        if (fault is not null)
            throw new InvalidOperationException(fault + row.Key);
    }
}
