/*
 * Holds an affix row as text and reads it on demand. The type text picks the kind, while the value
 * text is read as a whole number for stats or as a call-like pair of keys for the two overrides.
 * Results aren't kept, so each call parses again.
 */
using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Text.RegularExpressions;
using QV.GameActors;
using QV.GameData;

namespace QV.Affixes;

/// <summary>An affix as designers write it.</summary>
public partial class AffixDefinition : IGameData
{
    public virtual int ID { get; init; }
    public virtual string Key { get; init; } = "";
    public string AffixType { get; init; } = "";

    /// <summary>What is granted; for a stat its tag.</summary>
    public string ValueKey { get; init; } = "";

    public string Value { get; init; } = "";

    public virtual CalculationType GetCalculationType() => CalculationType.Additive;

    /// <summary>
    /// Text that matches no name, empty text included, counts as AbilityGrant. Enum.TryParse
    /// accepts numbers too, so "3" gives StatGrant.
    /// </summary>
    public AffixType GetAffixType() =>
        Enum.TryParse<AffixType>(AffixType, ignoreCase: true, out var type) ? type : Affixes.AffixType.AbilityGrant;

    /// <summary>
    /// Tells an empty type from a written AbilityGrant, which GetAffixType can't. A misspelt type
    /// still counts as defined.
    /// </summary>
    public bool HasDefinedAffixType() => !string.IsNullOrWhiteSpace(AffixType);

    /// <summary>Any row with a tag and a whole number will do, whatever its type.</summary>
    public bool TryGetStatGrant([NotNullWhen(true)] out string? statTag, out int statValue)
    {
        statTag = null;
        // "-5" and " 12 " pass; "1.5" and numbers beyond the range of int fail.
        if (!int.TryParse(Value, NumberStyles.Integer, CultureInfo.InvariantCulture, out statValue) || string.IsNullOrWhiteSpace(ValueKey))
        {
            statValue = 0;
            return false;
        }

        statTag = ValueKey;
        return true;
    }

    public bool TryGetAbilityOverride(
        [NotNullWhen(true)] out string? sourceAbilityKey, [NotNullWhen(true)] out string? replacementAbilityKey) =>
        TryReadPair(Affixes.AffixType.AbilityOverride, AbilityOverride, out sourceAbilityKey, out replacementAbilityKey);

    /// <param name="launcherDataKey">The whole value when it names no skill.</param>
    public bool TryGetEquippedSkillBulletLauncherOverride([NotNullWhen(true)] out string? skillKey, out string launcherDataKey)
    {
        var isPair = TryReadPair(Affixes.AffixType.EquippedSkillBulletLauncherDataOverride, LauncherOverride, out skillKey, out var dataKey);
        // An affix of another type also ends up here with its whole value.
        launcherDataKey = dataKey ?? Value;
        return isPair;
    }

    /// <summary>
    /// "BulletLauncherSkill(a, b)" gives "a" and "b"; the name is case-sensitive.
    /// </summary>
    [GeneratedRegex(@"^BulletLauncherSkill\s*\(\s*(?<skillKey>[^,]+)\s*,\s*(?<launcherDataKey>[^\)]+)\s*\)$")]
    private static partial Regex LauncherOverride { get; }

    [GeneratedRegex(@"^ReplaceAbility\s*\(\s*(?<sourceKey>[^,]+)\s*,\s*(?<replacementKey>[^\)]+)\s*\)$")]
    private static partial Regex AbilityOverride { get; }

    private bool TryReadPair(
        AffixType type, Regex pattern, [NotNullWhen(true)] out string? first, [NotNullWhen(true)] out string? second)
    {
        first = null;
        second = null;
        if (GetAffixType() != type || pattern.Match(Value) is not { Success: true } match)
            return false;

        // A key of nothing but spaces still matches the pattern, so emptiness is checked after
        // trimming.
        var (left, right) = (match.Groups[1].Value.Trim(), match.Groups[2].Value.Trim());
        if (left.Length == 0 || right.Length == 0)
            return false;
        (first, second) = (left, right);
        return true;
    }
}
