using System.Globalization;
using QV.Buffs;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Actors;
using Velmoor.Game.Gear;

namespace Velmoor.Game.Abilities;

/// <summary>Turns the table's rows of a buff into those of one grant, with the numbers that hold for its receiver and source.</summary>
public static class BuffDefinitionResolver
{
    /// <summary>The last rows that were made for each key, for as long as further grants have the same numbers.</summary>
    [field: ThreadStatic]
    private static Dictionary<(IReadOnlyList<KivBuffData> Table, string Key), KivBuffData[]> ResolvedTemplate => field ??= [];

    /// <summary>A copy of each row of the key; none for a key without rows. Equal grants share copies that hold no state.</summary>
    /// <param name="source">Whose stats lengthen the buff.</param>
    public static IReadOnlyList<KivBuffData> Resolve(
        IReadOnlyList<KivBuffData> definitions, string key, GameActor? receiver, GameActor? source, AffixSave? save)
    {
        var grant = new Grant(receiver, source, save);
        if (!ResolvedTemplate.TryGetValue((definitions, key), out var rows) || !grant.Matches(rows))
            ResolvedTemplate[(definitions, key)] = rows = CopyRows(definitions, key, grant);

        return Array.Exists(rows, static row => row.HoldsState)
            ? Array.ConvertAll(rows, static row => row.CopyForGrant(row.AuthoredDefinition!, row.GrantSave))
            : rows;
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

    private static KivBuffData[] CopyRows(IReadOnlyList<KivBuffData> definitions, string key, Grant grant)
    {
        var rows = new List<KivBuffData>();
        foreach (var row in definitions.Where(row => row.Key == key))
        {
            if (rows.Count > 0)
                CheckSamePolicies(rows[0], row);
            rows.Add(row.CopyForGrant(row, grant.Save, grant.ValuesOf(row)));
        }

        return [.. rows];
    }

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

    /// <summary>All that the numbers of a buff depend on.</summary>
    private readonly record struct Grant(GameActor? Receiver, GameActor? Source, AffixSave? Save)
    {
        public BuffValues ValuesOf(KivBuffData row)
        {
            var key = Save?.Key ?? row.Key;
            return new BuffValues(
                ResolveDuration(row, Source),
                ResolveInt(row.Value, key),
                ResolveNumber(row.AnimationSpeedPercent, key),
                ResolveNumber(row.TickValue, key),
                ResolveNumber(row.SecondaryValue, key));
        }

        public bool Matches(KivBuffData[] copies)
        {
            foreach (var copy in copies)
            {
                if (copy.GrantSave != Save || copy.Values != ValuesOf(copy.AuthoredDefinition!))
                    return false;
            }

            return true;
        }

        /// <summary>Empty, or a plain whole number: the same for every receiver.</summary>
        private static bool IsSettled(string cell) =>
            string.IsNullOrWhiteSpace(cell) || int.TryParse(cell, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out _);

        private string ResolveInt(string cell, string key) =>
            IsSettled(cell) ? cell : AbilityValueResolver.ResolveInt(cell, Receiver, Save, key).ToString();

        private string ResolveNumber(string cell, string key) =>
            IsSettled(cell) ? cell : AbilityValueResolver.ResolveNumber(cell, Receiver, Save, key).ToString();
    }
}
