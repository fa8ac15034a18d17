/*
 * Turns each braced part of a text into a value from the game tables, the player's skill levels or
 * a unit's stats. Both text methods find the parts with AnyBraces and hand them to
 * GetAnyDataValue, which splits them with ParseInput, picks a getter by the data name and passes
 * the string through GetStylizedGameValue. A getter answers with an empty string for a property it
 * doesn't know. Nothing is cached here, so the same text can read differently later.
 */
using System.Globalization;
using System.Text.RegularExpressions;
using QV.GameActors;
using Velmoor.Game.Abilities;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Data;

/// <summary>What a placeholder stands for: as text to compute with, and as the player sees it.</summary>
public readonly record struct DataValue(string Data, string Key, string Property, string Raw, string Display);

/// <summary>Fills placeholders such as {SkillSaveData(Stomp:Damage)} in texts with what holds right now.</summary>
public static partial class GameDataValue
{
    /// <summary>
    /// Divides the mana in GetGameSpecialValue and is also given to texts as ManaDivision, so
    /// wording and formula stay in step.
    /// </summary>
    public const int SimplicityPerMana = 10;

    private const int ValueSize = 40;

    /// <summary>A malformed placeholder throws.</summary>
    /// <param name="unit">The stats that the text is about.</param>
    /// <param name="owner">The stats of whom they belong to.</param>
    public static string GetFullTranslatedGameDataValue(string text, CombatUnit? unit = null, CombatUnit? owner = null) =>
        AnyBraces.Replace(text, found => GetAnyDataValue(found.Value, unit, owner).Display);

    /// <summary>As <see cref="GetFullTranslatedGameDataValue"/>, for cards: a malformed placeholder is logged and stays in the text.</summary>
    public static string FillForDisplay(string text, string about, CombatUnit? unit = null, CombatUnit? owner = null)
    {
        return AnyBraces.Replace(text, Fill);

        string Fill(Match placeholder)
        {
            // Caught per placeholder, so one malformed entry leaves the others filled. Exceptions
            // of other kinds still reach the caller.
            try
            {
                return GetAnyDataValue(placeholder.Value, unit, owner).Display;
            }
            catch (Exception exception) when (exception is ArgumentException or InvalidOperationException)
            {
                Log.Error($"{about}: {exception.Message}");
                return placeholder.Value;
            }
        }
    }

    /// <summary>
    /// Throws for a malformed shape, but an unknown data name or property merely gives an empty raw
    /// value. Raw is kept as the getter returned it; Display alone gets the styling of
    /// GetStylizedGameValue.
    /// </summary>
    public static DataValue GetAnyDataValue(string input, CombatUnit? unit, CombatUnit? owner)
    {
        var (data, key, property) = ParseInput(input);
        // Names are matched case-sensitively. For the two unit entries the key is the stat's tag,
        // and the property only affects styling and logs. Without an owner, CombatUnitOwner reads
        // the unit itself.
        var raw = data switch
        {
            "SkillData" => GetSkillDataValue(key, property),
            "SkillSaveData" => GetSkillSaveDataValue(key, property, unit, owner),
            "AbilityData" => GetAbilityDataValue(key, property),
            "AffixSaveData" => GetAffixSaveDataValue(key),
            "EquipmentAffixData" => GetEquipmentAffixDataValue(key, property),
            "EquipmentSetAffixData" => GetSetAffixValue(key, property),
            "BuffData" => property == "DurationSeconds" && Find<KivBuffData>(key) is { } buff ? FormatSeconds(buff.Duration) : "",
            "CombatUnit" => GetStat(unit, key, "CombatUnit", input),
            "CombatUnitOwner" => GetStat(owner ?? unit, key, "CombatUnitOwner", input),
            "GameSpecialValue" => GetGameSpecialValue(key, property),
            _ => "",
        };
        if (Log.IsVerbose)
            Trace(data, key, property, raw, input);

        // What code computes with is the same everywhere; what a player reads follows the player's own way of writing numbers.
        var shown = data is "CombatUnit" or "CombatUnitOwner" or "GameSpecialValue" && raw.Length > 0
            ? PlayerCulture.Write($"{Number(raw):0.##}")
            : raw;
        return new DataValue(data, key, property, raw, GetStylizedGameValue(data, key, property, shown));
    }

    /// <summary>
    /// Spaces around the parts are dropped: "{SkillSaveData( Stomp : Damage )}" gives
    /// SkillSaveData, Stomp and Damage.
    /// </summary>
    public static (string Data, string Key, string Property) ParseInput(string? input)
    {
        // Blank input is only logged here; it cannot match the pattern, so the exception below
        // follows.
        if (string.IsNullOrWhiteSpace(input))
            Log.Error("Input Is Null");
        var match = Placeholder.Match(input ?? "");
        if (!match.Success)
            throw new ArgumentException($"Input is:{input}must be in the format of {{Data(Key:Property)}}");
        // The pattern wants at least one character per part, but a space counts, so "{BuffData(
        // :Value)}" matches and is refused only after trimming.
        var (data, key, property) = (match.Groups[1].Value.Trim(), match.Groups[2].Value.Trim(), match.Groups[3].Value.Trim());
        return data.Length > 0 && key.Length > 0 && property.Length > 0
            ? (data, key, property)
            : throw new ArgumentException("Data, Key, or Property cannot be empty");
    }

    /// <summary>The value of a skill at the level that the player has it, or will have it once it is found.</summary>
    public static string GetSkillSaveDataValue(string key, string property, CombatUnit? unit, CombatUnit? owner)
    {
        if (FindSkill(key) is not { } skill)
            return "";
        var level = SkillSaveData.GetLevel(skill);
        // The number comes without the skill's suffix being added here; StyleSkillValue does that
        // for display.
        return property switch
        {
            "Value" or "Damage" => skill.GetSkillValue(level, unit, owner ?? unit).ToString(),
            "SpecialValue" => skill.GetSpecialValue(level).ToString(),
            _ => "",
        };
    }

    public static string GetGameSpecialValue(string key, string property)
    {
        if (key != "Simplicity")
            return "";
        if (property == "ManaDivision")
            return SimplicityPerMana.ToString();
        if (property != "Value")
            return "";
        // Reads the leading hero, not the unit that the text is about, and gives "0" while there
        // is none.
        if (PartyManager.Instance?.LeaderHeroPlayer.OrNull()?.CombatUnit is not { } hero)
            return "0";
        var mana = hero.GetStatByTag("Mana").GetFinalValueFloat();
        // Mana is not rounded to whole steps: with Simplicity 3 and 25 mana the result is 3 * 2.5
        // = 7.5.
        var value = hero.GetStatByTag("Simplicity").GetFinalValueFloat() * (mana / SimplicityPerMana);
        return value.ToString("0.##");
    }

    /// <summary>
    /// At most two decimals, without trailing zeros: 2 stays "2" and 0.126 becomes "0.13".
    /// </summary>
    public static string FormatSeconds(float seconds) => seconds.ToString("0.##");

    /// <summary>Only the values that change in play.</summary>
    private static void Trace(string data, string key, string property, string raw, string input)
    {
        switch (data)
        {
            case "CombatUnit":
                Log.Info($"GETTING COMBAT UNIT VALUE FOR PROPERTY: {property}");
                break;
            case "CombatUnitOwner":
                Log.Info($"GETTING COMBAT UNIT OWNER VALUE FOR PROPERTY: {property}");
                Log.Info($"[GameDataValue] CombatUnitOwner Key='{key}' Property='{property}' Value={raw} Input='{input}'");
                break;
            case "GameSpecialValue":
                Log.Info($"GAME SPECIAL VALUE{key}:{property}");
                break;
        }
    }

    /// <summary>
    /// Uses level 0 and no unit, so unlike GetSkillSaveDataValue it doesn't depend on the player's
    /// progress. Name and Damage are styled here already, since GetStylizedGameValue leaves them as
    /// they are for SkillData.
    /// </summary>
    private static string GetSkillDataValue(string key, string property)
    {
        if (FindSkill(key) is not { } skill)
            return "";
        return property switch
        {
            "CooldownSeconds" => FormatSeconds(skill.GetCooldown()),
            "Name" => $"[{GetSkillName(key)}]".SizeChange(ValueSize).ColorChange(TextColors.Highlight),
            "Damage" => skill.GetElementValueString(skill.GetSkillValue(0) + skill.BaseValueSuffix).ColorChange(TextColors.Value),
            _ => "",
        };
    }

    private static string GetSkillName(string key) => Terms.Find($"Skills/{key}_Name") ?? $"MISSING TRANSLATION AT SKILLS/{key}_NAME";

    private static string GetAbilityDataValue(string key, string property)
    {
        // AbilityPresentation goes first; the legacy row is asked only for what it cannot answer.
        if (AbilityPresentation.TryGetValue(key, property, out var value))
            return value;
        if (AbilityPresentation.LegacyRow(key) is not { } step)
            return "";
        // Durations lose their fraction, so 2.9 becomes "2". Distances are divided by 1000 and
        // rounded up: 4500 becomes "5", which GetStylizedGameValue halves to 2.5 metres if the key
        // has a distance condition.
        return property switch
        {
            "Duration" => ((int)step.GetDuration(owner: null)).ToString(),
            "MaxStack" => step.MaxStack.ToString(),
            "Value" => step.Value,
            "Key" => step.Key,
            "ConditionValue" when AbilityData.GetCondition(step.Condition) == Condition.DistanceTraveled =>
                MathF.Ceiling(Number(step.ConditionValue) / 1000f).ToString(),
            _ => "",
        };
    }

    /// <summary>
    /// Gives the whole range whatever the property is, such as "[3-7]".
    /// </summary>
    private static string GetAffixSaveDataValue(string key) =>
        FindAffix("AffixData", key) is { } affix ? $"[{affix.MinValue}-{affix.MaxValue}]" : "";

    /// <summary>
    /// The name is looked up by the found row's own AffixKey, not by the key that was asked for.
    /// </summary>
    private static string GetEquipmentAffixDataValue(string key, string property) => FindAffix("EquipmentAffixData", key) switch
    {
        { } affix when property == "Name" =>
            StringConst.GetDisplayAffixName($"Affixes/{affix.AffixKey}_Desc".GetTranslation(), affix).SizeChange(ValueSize),
        { } affix when property == "MinValue" => affix.MinValue.ToString(),
        _ => "",
    };

    /// <summary>
    /// The grant is in milliseconds, so 1500 reads "1.5". A missing row, or one without a stat
    /// grant, gives an empty string.
    /// </summary>
    private static string GetSetAffixValue(string key, string property) =>
        property == "ValueSeconds" && Find<EquipmentSetAffixData>(key) is { } bonus && bonus.TryGetStatGrant(out _, out var milliseconds)
            ? FormatSeconds(milliseconds / 1000f)
            : "";

    private static string GetStat(CombatUnit? unit, string tag, string data, string input)
    {
        // A missing unit is logged and counts as "0" instead of throwing, so the rest of the text
        // is still filled.
        if (unit is not null)
            return unit.GetStatByTag(tag).GetFinalValueFloat().ToString("0.##");
        Log.Error($"GameDataValue: {data} is null for input {input}");
        return "0";
    }

    /// <summary>
    /// The first matching arm wins, so order matters. An ability's Duration must meet the general
    /// Duration arm before the AbilityData catch-all to get its "s", and SkillSaveData must precede
    /// the general Value arm to get its suffix.
    /// </summary>
    private static string GetStylizedGameValue(string data, string key, string property, string value) => (data, property) switch
    {
        ("AbilityData", "ConditionValue") => AbilityPresentation.IsDistanceCondition(key)
            ? PlayerCulture.Write($"{Number(value) * 0.5f:F1}m").ColorChange(TextColors.Highlight).SizeChange(ValueSize)
            : value,
        ("AbilityData", "Value") => AbilityPresentation.GetStatTag(key) is { Length: > 0 } tag && TryNumber(value, out var number)
            ? StringConst.GetDisplayStatTag(tag, number).ColorChange(TextColors.Value)
            : value,
        ("SkillSaveData", _) => StyleSkillValue(key, property, value),
        (_, "Duration") => $"{value}s".ColorChange(TextColors.Highlight).SizeChange(ValueSize),
        ("AbilityData", _) => value,
        (_, "Value" or "TraitValue") => value.ColorChange(TextColors.Value).SizeChange(ValueSize),
        _ => value,
    };

    private static string StyleSkillValue(string key, string property, string value)
    {
        // Uses Find, not FindSkill, because GetSkillSaveDataValue has already logged a missing
        // key.
        if (property is not ("Value" or "Damage") || Find<SkillData>(key) is not { } skill)
            return value;
        // Prevents a doubled suffix: with "%", both "120" and "120%" end as "120%".
        if (!value.EndsWith(skill.BaseValueSuffix, StringComparison.Ordinal))
            value += skill.BaseValueSuffix;
        return property == "Damage" ? skill.GetElementValueString(value).ColorChange(TextColors.Value) : value;
    }

    private static T? Find<T>(string key) where T : class, IGameData => GameDataManager.Instance.GetGameDataWithKey<T>(key);

    /// <summary>
    /// Logs a missing key and returns null, which callers turn into an empty value.
    /// </summary>
    private static SkillData? FindSkill(string key)
    {
        var skill = Find<SkillData>(key);
        if (skill is null)
            Log.Error($"SkillData: {key}No Longer Exits.");
        return skill;
    }

    /// <summary>
    /// The data name serves only the log message; both kinds of affix placeholder search the same
    /// rows.
    /// </summary>
    private static AffixData? FindAffix(string data, string key)
    {
        var affix = AffixData.GetAffixDataWithFallback(key, log: true);
        if (affix is null)
            Log.Error($"{data}: {key}No Longer Exits.");
        return affix;
    }

    /// <summary>
    /// Text that is no number counts as 0; use TryNumber where that must be told apart from a real
    /// zero.
    /// </summary>
    private static float Number(string text) => TryNumber(text, out var value) ? value : 0f;
    /// <summary>
    /// Expects a point as decimal separator and no thousands separators, so pass raw values, not
    /// text written for the player's culture.
    /// </summary>
    private static bool TryNumber(string text, out float value) => float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out value);

    /// <summary>
    /// The lazy match keeps "{a} and {b}" as two finds. It also takes malformed contents, so that
    /// ParseInput can report them.
    /// </summary>
    [GeneratedRegex(@"\{.*?\}")]
    internal static partial Regex AnyBraces { get; }

    /// <summary>
    /// Must span the whole input, with one colon and no inner braces or parentheses, so a key
    /// cannot contain any of these.
    /// </summary>
    [GeneratedRegex(@"^\{([^{}()]+)\(([^:()]+):([^:()]+)\)\}$")]
    internal static partial Regex Placeholder { get; }
}
