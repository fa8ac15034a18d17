/*
 * Turns the text of a skill's cell into a whole number. Resolve tries a product first, then a
 * plain number, then a placeholder, which GameDataValue looks up. What is looked up may be a
 * placeholder again, so Resolve calls itself one level deeper, as Multiply does for its factors.
 * Failures end in Report, so a caller can't tell them from a real 0.
 */
using System.Globalization;
using QV.GameActors;
using Velmoor.Game.Data;
using Velmoor.Game.Heroes.Rows;

namespace Velmoor.Game.Heroes;

/// <summary>Reads the cells of skills that hold a number, a product of numbers, or a placeholder for one.</summary>
internal static class SkillValue
{
    /// <summary>
    /// Placeholders are looked up at depths 0, 1 and 2, and one met at depth 3 is reported, which
    /// also ends a circle of placeholders. Factors start one level deeper, so they have one lookup
    /// less.
    /// </summary>
    private const int MaxDepth = 3;

    /// <summary>What can't be read is reported and counts 0.</summary>
    public static int Resolve(SkillData skill, string raw, CombatUnit? unit, CombatUnit? owner, int depth = 0)
    {
        raw = raw.Trim();
        if (raw.Length == 0)
            return 0;
        // Must come before the placeholder test: "{A}*{B}" also begins and ends with braces and
        // would be looked up as one name.
        if (raw.Contains('*'))
            return Multiply(skill, raw, unit, owner, depth);
        if (TryRead(raw, out var value))
            return value;
        if (!IsPlaceholder(raw))
            return Report($"SkillData: Value '{raw}' is not numeric or in GameDataValue format for skill {skill.Key}.");
        if (depth >= MaxDepth)
            return Report($"SkillData: Value '{raw}' exceeded resolve depth for skill {skill.Key}.");

        try
        {
            var found = GameDataValue.GetAnyDataValue(raw, unit, owner).Raw;
            if (TryRead(found, out value))
                return value;
            return IsPlaceholder(found)
                ? Resolve(skill, found, unit, owner, depth + 1)
                : Report($"SkillData: Value '{raw}' resolved to non-numeric '{found}' for skill {skill.Key}.");
        }
        catch (Exception exception) when (exception is ArgumentException or InvalidOperationException)
        {
            return Report($"SkillData: Failed to parse value '{raw}' for skill {skill.Key}. Error: {exception.Message}");
        }
    }

    private static int Multiply(SkillData skill, string raw, CombatUnit? unit, CombatUnit? owner, int depth)
    {
        var factors = raw.Split('*', StringSplitOptions.TrimEntries);
        // Resolve would take an empty factor, as in "2**3", for 0 without a word.
        if (factors.Contains(""))
            return Report($"SkillData: Invalid multiplication value '{raw}' for skill {skill.Key}.");
        // Each factor is rounded up before it is multiplied: "1.5*3" gives 2 * 3 = 6. One
        // unreadable factor makes the product 0.
        return factors.Aggregate(1, (product, factor) => product * Resolve(skill, factor, unit, owner, depth + 1));
    }

    private static bool IsPlaceholder(string text) => text.Length > 2 && text.StartsWith('{') && text.EndsWith('}');

    private static bool TryRead(string text, out int value)
    {
        // Whole numbers are read as int first, because a float would turn 16777217 into 16777216.
        if (int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out value))
            return true;
        var isNumber = float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var number);
        // Rounds toward the larger number: 1.2 becomes 2, and -1.5 becomes -1.
        value = (int)MathF.Ceiling(number);
        return isNumber;
    }

    private static int Report(string text)
    {
        Log.Error(text);
        return 0;
    }
}
