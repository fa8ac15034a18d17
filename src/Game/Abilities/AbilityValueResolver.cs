/*
 * Turns the text of a table cell into a number for one actor and one affix save. ResolveInt tries
 * a whole number, then a fraction, then splits a product and calls itself for each factor; a lone
 * placeholder goes to the Placeholder struct, which reads a stat, a save or a table. CheckForm and
 * IsValue look at the writing only and need no actor. A placeholder of an unknown source counts as
 * 0, and so makes its whole product 0.
 */
using System.Globalization;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Actors;
using Velmoor.Game.Data;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Rows;

namespace Velmoor.Game.Abilities;

/// <summary>Works out a value that a table writes as a number, a product or a placeholder, such as <c>2*{CombatUnit(Attack:Value)}</c>.</summary>
public static class AbilityValueResolver
{
    /// <summary>Rounded up. What is too large stops at the end of the range.</summary>
    /// <param name="key">The ability or affix on whose behalf the value is read.</param>
    public static int ResolveInt(string? expression, GameActor? gameActor, AffixSave? affixSave, string key)
    {
        if (string.IsNullOrWhiteSpace(expression))
            return 0;
        // Tried before the float, which cannot hold every large whole number: 16777217 would come
        // back as 16777216.
        if (TryParseInt(expression, out var whole))
            return whole;
        // Rounding up goes towards positive infinity: 2.1 becomes 3, but -1.5 becomes -1.
        if (QvBuffData.TryParseFloat(expression, out var number))
            return (int)MathF.Ceiling(number);
        if (!expression.Contains('*'))
            return new Placeholder(expression, key).Resolve(gameActor.OrNull(), affixSave);

        // Each factor is rounded up before it is multiplied, so 1.5*3 gives 2 * 3 = 6 and not 5.
        // Clamping after each step keeps the next product of two int-sized numbers within a long.
        var product = 1L;
        foreach (var factor in Factors(expression))
            product = Math.Clamp(product * ResolveInt(factor, gameActor, affixSave, key), int.MinValue, int.MaxValue);
        return (int)product;
    }

    /// <summary>As <see cref="ResolveInt"/>, but a plain number keeps its fraction.</summary>
    public static float ResolveNumber(string? expression, GameActor? gameActor, AffixSave? affixSave, string key) =>
        QvBuffData.TryParseFloat(expression, out var number) ? number : ResolveInt(expression, gameActor, affixSave, key);

    /// <summary>Throws what a fight would throw for a value that is not written as one.</summary>
    public static void CheckForm(string expression)
    {
        // Plain numbers pass. The rest are parsed only for the exception that a malformed one
        // raises, and the result is dropped.
        foreach (var factor in Factors(expression).Where(factor => !QvBuffData.TryParseFloat(factor, out _)))
            GameDataValue.ParseInput(factor);
    }

    /// <summary>
    /// Answers with a bool where CheckForm answers with an exception.
    /// </summary>
    public static bool IsValue(string expression) => expression.Split('*', StringSplitOptions.TrimEntries)
        .All(factor => QvBuffData.TryParseFloat(factor, out _) || GameDataValue.Placeholder.IsMatch(factor));

    /// <summary>Whether placeholders may begin with this. Any other counts as 0.</summary>
    public static bool IsSource(string name) =>
        name is "SkillSaveData" or "GameSpecialValue" or "CombatUnit" or "CombatUnitOwner" or "AffixSaveData" or "EquipmentAffixData" or "MissingHealthRatio";

    internal static bool TryParseInt(string? text, out int value) =>
        int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out value);

    private static string[] Factors(string expression)
    {
        // A text such as 2**3 leaves an empty factor. ResolveInt would read that as 0 and silently
        // wipe out the product, so it throws here instead.
        var factors = expression.Split('*', StringSplitOptions.TrimEntries);
        return factors.Contains("") ? throw new ArgumentException("Empty ability value factor: " + expression) : factors;
    }

    /// <summary>
    /// One placeholder, taken apart when it is constructed, so malformed text fails before anything
    /// is looked up. The ability key picks the affix for AffixSaveData and otherwise serves the
    /// log.
    /// </summary>
    private readonly struct Placeholder(string text, string abilityKey)
    {
        private readonly (string Source, string Key, string Property) _parts = GameDataValue.ParseInput(text);

        public int Resolve(GameActor? actor, AffixSave? save) => _parts.Source switch
        {
            "SkillSaveData" => Parse(
                GameDataValue.GetSkillSaveDataValue(_parts.Key, _parts.Property, actor?.CombatUnit, actor?.owner?.CombatUnit),
                "GetAbilityValue: invalid SkillSaveDataEntry int."),
            "GameSpecialValue" => Parse(
                GameDataValue.GetGameSpecialValue(_parts.Key, _parts.Property), "GetAbilityValue: invalid GameSpecialValue int."),
            "CombatUnit" => (int)MathF.Ceiling(actor.OwnStat(_parts.Key)),
            "CombatUnitOwner" => (int)MathF.Ceiling((actor?.owner).OwnStat(_parts.Key)),
            "AffixSaveData" when save is not null => AffixData.GetAffixDataWithFallback(abilityKey, log: true)?.GetRolledMinMaxValue(save) ?? 0,
            "EquipmentAffixData" => ReadAffixLimit(),
            "MissingHealthRatio" => (int)MathF.Ceiling(100f * (actor?.GetHealthRatio() ?? 0f)), // the share that is left, despite its name
            _ => 0,
        };

        private int Parse(string raw, string fault) => TryParseInt(raw, out var value) ? value : Report(fault, $", RawValue={raw}");

        /// <summary>
        /// The missing affix is matched first, so the arms below can read its limits. Value means
        /// the lower limit.
        /// </summary>
        private int ReadAffixLimit() => (FindAffix(), _parts.Property) switch
        {
            (null, _) => Report("GetAbilityValue: EquipmentAffixData not found."),
            ({ } affix, "MinValue" or "Value") => affix.MinValue,
            ({ } affix, "MaxValue") => affix.MaxValue,
            _ => Report("GetAbilityValue: unsupported EquipmentAffixData property."),
        };

        private AffixData? FindAffix()
        {
            var key = _parts.Key;
            // Not logged, because a miss is not final here: the search by family follows.
            if (AffixData.GetAffixDataWithFallback(key, log: false) is { } affix)
                return affix;

            // Several rows may share an AffixKey; the first in table order wins, and the warning
            // names the row that was used.
            var ofFamily = CombatRows.All<AffixData>().FirstOrDefault(row => row.AffixKey == key);
            if (ofFamily is not null)
            {
                Log.Warning("GetAbilityValue: EquipmentAffixData key fallback by AffixKey. "
                    + $"AbilityKey={abilityKey}, Value={text}, ParsedKey={key}, ResolvedKey={ofFamily.Key}");
            }

            return ofFamily;
        }

        /// <summary>
        /// Returns 0 so that a caller can pass it on as the value: a bad cell costs its effect and
        /// a log entry, not the fight.
        /// </summary>
        private int Report(string fault, string more = "")
        {
            Log.Error($"{fault} AbilityKey={abilityKey}, Value={text}, ParsedData={_parts.Source}, Key={_parts.Key}, Property={_parts.Property}{more}");
            return 0;
        }
    }
}
