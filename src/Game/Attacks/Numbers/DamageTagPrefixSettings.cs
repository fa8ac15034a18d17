using Velmoor.Engine.Assets;
using Velmoor.Game.Attacks.Rows;
using Velmoor.Game.Heroes.Rows;

namespace Velmoor.Game.Attacks.Numbers;

/// <summary>Whose damage a text is about.</summary>
public enum DamageTagAffixTarget
{
    Any = 0,
    Hero = 1,
    Enemy = 2,
}

/// <summary>What stands around the damage of a tag.</summary>
public sealed record DamageTagPrefixEntry
{
    public string DamageTag { get; init; } = "";
    public string Prefix { get; init; } = "";
    public string Suffix { get; init; } = "";
    public DamageTagAffixTarget Target { get; init; }
}

/// <summary>Puts signs around damage numbers and skill texts, by what the damage is made of. The first entry that fits counts.</summary>
public sealed record DamageTagPrefixSettings
{
    private const string ResourcePath = "DamageTagPrefixSettings";
    private const int EnemyCamp = 1;

    public List<DamageTagPrefixEntry> Entries { get; init; } = [];

    /// <summary>The game's settings; null when it has none, and then texts stay as they are.</summary>
    public static DamageTagPrefixSettings? Current => Assets.Load<DamageTagPrefixSettings>(ResourcePath);

    public static string ApplyConfiguredPrefix(AttackData? attack, string text) => Current?.ApplyPrefix(attack, text) ?? text;

    public static string ApplyConfiguredPrefix(ElementalType element, string text) =>
        Current?.ApplyPrefix(element, text, DamageTagAffixTarget.Hero) ?? text;

    /// <summary>For the texts of a hero's skill.</summary>
    public static string ApplyConfiguredPrefix(SkillData? skill, AttackData? attack, string text) =>
        Current?.ApplyPrefix(text, ElementalType.None, skill, attack, DamageTagAffixTarget.Hero) ?? text;

    /// <summary>For the number of a hit. The target is whoever takes it.</summary>
    public static string ApplyConfiguredPrefix(AttackMessage hit, SkillData? skill, AttackData? attack, string text) =>
        Current is { Entries.Count: > 0 } settings ? settings.ApplyPrefix(text, hit.elementalType, skill, attack, ResolveTarget(hit)) : text;

    /// <summary>By the element of a hit, else by that of the skill, else by the tags of the attack.</summary>
    /// <param name="hit">None when the text is not about a hit.</param>
    public string ApplyPrefix(string text, ElementalType hit, SkillData? skill, AttackData? attack, DamageTagAffixTarget target)
    {
        if (hit != ElementalType.None)
            return ApplyPrefix(hit, text, target);
        var bySkill = skill?.GetElementalType() is { } element and not ElementalType.None ? FindEntry(element.ToString(), target) : null;
        return ApplyAffixText(bySkill ?? FindEntry(attack, target), text);
    }

    public string ApplyPrefix(AttackData? attack, string text) => ApplyAffixText(FindEntry(attack), text);

    public string ApplyPrefix(ElementalType element, string text, DamageTagAffixTarget target = DamageTagAffixTarget.Any) =>
        ApplyPrefix(element.ToString(), text, target);

    public string ApplyPrefix(string damageTag, string text, DamageTagAffixTarget target = DamageTagAffixTarget.Any) =>
        ApplyAffixText(FindEntry(damageTag, target), text);

    /// <summary>The prefix and suffix for one of the attack's tags, or null.</summary>
    public DamageTagPrefixEntry? FindEntry(AttackData? attack, DamageTagAffixTarget target = DamageTagAffixTarget.Any) =>
        Entries.Find(entry => IsEntryValid(entry, target) && attack?.HasTag(entry.DamageTag.Trim()) == true);

    /// <summary>The prefix and suffix for a tag, or null.</summary>
    public DamageTagPrefixEntry? FindEntry(string damageTag, DamageTagAffixTarget target = DamageTagAffixTarget.Any) => Entries.Find(entry =>
        IsEntryValid(entry, target) && entry.DamageTag.Trim().Equals(damageTag.Trim(), StringComparison.OrdinalIgnoreCase));

    private static DamageTagAffixTarget ResolveTarget(AttackMessage hit) => hit.defender switch
    {
        null => DamageTagAffixTarget.Any,
        { CampID: EnemyCamp } => DamageTagAffixTarget.Enemy,
        _ => DamageTagAffixTarget.Hero,
    };

    private static bool IsEntryValid(DamageTagPrefixEntry entry, DamageTagAffixTarget target) =>
        !string.IsNullOrWhiteSpace(entry.DamageTag)
        && (entry.Target == DamageTagAffixTarget.Any || entry.Target == target)
        && (entry.Prefix.Length > 0 || entry.Suffix.Length > 0);

    /// <summary>Doing it twice changes nothing.</summary>
    private static string ApplyAffixText(DamageTagPrefixEntry? entry, string text)
    {
        if (entry is null)
            return text;
        if (!text.StartsWith(entry.Prefix, StringComparison.Ordinal))
            text = entry.Prefix + text;
        return text.EndsWith(entry.Suffix, StringComparison.Ordinal) ? text : text + entry.Suffix;
    }
}
