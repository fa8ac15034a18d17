/*
 * Turns stat tags and affix names into the coloured text that the player reads. A number passes
 * through up to three steps: tenths are divided out, the percent sign is added for the tags that
 * need it, and the value colour is wrapped around the whole. Affix names take another path, where
 * the affix type and then its key choose brackets and a colour. Nothing here keeps state, so the
 * methods can be called in any order.
 */
using System.Collections.Frozen;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Gear;

/// <summary>How stats and affixes are written for the player.</summary>
public static class StringConst
{
    /// <summary>
    /// Compared letter by letter and case by case, so a tag must be spelled exactly as in the data,
    /// "IncreaseCritialChanceOnTargetDebuff" included. A tag that is missing here is shown without
    /// a percent sign.
    /// </summary>
    private static readonly FrozenSet<string> Percents = FrozenSet.Create(
        StringComparer.Ordinal,
        "DodgeChance", "MovementSpeed", "DeathDefiance", "WeaponDamage", "GunslingerUltimate", "PierceChance", "KillRecoverHpPercent", "Damage",
        "DamageReduction", "PhysicalDamage", "Duelist", "CriticalChance", "CriticalDamage", "MinDamage", "SkillDamage", "DamageAgainstDebuff",
        "IncreaseCritialChanceOnTargetDebuff", "IgniteChance", "FireDamage", "MaxHealth", "PickPocket", "IncreaseCritialDamageOnTargetDebuff",
        "Simplicity", "BlockChance", "PotionFind", "CrushingBlow", "Brawler", "IncreaseDebuffDuration", "LightningDamage", "MaxDamage", "Attack",
        "DruidUltimate", "MovementSpeedBoost", "GoldFind", "IceDamage", "ExpGain", "MATK", "BleedChance", "IncreaseDebuffChance", "Acrobat",
        "IceMageUltimate", "BerserkerUltimate", "ExecutionThreshold", "KillingSpree", "EliteDamage", "LifeLeech", "CooldownRecoveryRate",
        "MeleeWeaponDamage", "DamageAgainstStun", "MagicWeaponDamage", "PoisonChance", "BattleStance", "RangeWeaponDamage", "SpellDamage",
        "UltimateDamage");

    public static bool ShouldDisplayAsPercent(string tag) => Percents.Contains(tag);

    /// <summary>Some chances are kept in tenths of a percent.</summary>
    public static bool IsInTenths(string tag) => tag is "CriticalChance" or "DodgeChance" or "IncreaseCritialChanceOnTargetDebuff";

    /// <summary>A value as the player counts it, in the player's own way of writing numbers.</summary>
    public static string GetDisplayNumber(string tag, float value) =>
        PlayerCulture.Write($"{(IsInTenths(tag) ? value / 10f : value):0.#}");

    /// <summary>
    /// CriticalChance 125 is in tenths, so it becomes 12.5 and reads "12.5%". Other values skip the
    /// rounding to one decimal that GetDisplayNumber does: 2.26 stays 2.26 here but is 2.3 there.
    /// </summary>
    public static string GetDisplayStatTag(string tag, float value)
    {
        var number = IsInTenths(tag) ? GetDisplayNumber(tag, value) : PlayerCulture.Write($"{value}");
        return (ShouldDisplayAsPercent(tag) ? number + "%" : number).ColorChange(TextColors.Value);
    }

    /// <summary>
    /// A stat whose key has no colour fails the pattern in the second arm and falls through to the
    /// plain name.
    /// </summary>
    public static string GetDisplayAffixName(string name, AffixData affix) => affix.GetAffixType() switch
    {
        AffixType.Spell => $"[{name}]".ColorChange(TextColors.Highlight),
        AffixType.Stat when ColorOf(affix.AffixKey) is { } color => name.ColorChange(color),
        _ => name,
    };

    private static string? ColorOf(string affixKey) => affixKey switch
    {
        "GunslingerUltimate" or "DruidUltimate" or "IceMageUltimate" or "BerserkerUltimate" => "#FF9C00",
        "PhysicalDamage" => "#acacacff",
        "SkillDamage" or "SpellDamage" => "#49BBFF",
        "FireDamage" => "#c93c00ff",
        "CrushingBlow" => "#C94600",
        "LightningDamage" => "#dedb00ff",
        "IceDamage" => "#00d5ffff",
        "EliteDamage" => "#754f84ff",
        _ => null,
    };
}
