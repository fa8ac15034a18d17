/*
 * Lists the support affixes that a core rune can carry: six rows for each family except None, each
 * with a key, a stat, a roll range, a name and a description. Rows is filled by the static
 * initializer, which passes each line through Support; that method builds the key and adds the
 * weights that the rows have in common. The rows change nothing by themselves. CoreRune looks up
 * the key of a stored support through CoreRuneContentCatalog, takes the stat tag from the
 * candidate that it finds and raises that stat on the wearer.
 */
using static Velmoor.Game.CoreRunes.CoreRuneFamily;

namespace Velmoor.Game.CoreRunes.Catalog;

/// <summary>The support affixes: the end of the key, the stat, and the least and the most that they roll. A rune has five.</summary>
internal static class SupportAffixTable
{
    /// <summary>
    /// Suffix and stat tag are separate because they may differ: the Shadow row MagicAttack raises
    /// MATK, and the Fire row DebuffedDamage raises DamageAgainstDebuff. A saved support refers to
    /// its row by key, so a changed suffix leaves saved supports with a key that no row has, while
    /// a name can be reworded freely. The roll is a percentage unless the description has no
    /// percent sign, as with ChainCount, which adds 1 or 2 targets.
    /// </summary>
    public static readonly IReadOnlyList<CoreRuneContentDefinition> Rows =
    [
        Support(Fire, "FireDamage", "FireDamage", 8, 20, "Kindled Force", "+{0}% Fire damage."),
        Support(Fire, "IgniteChance", "IgniteChance", 5, 14, "Sparking Touch", "+{0}% Ignite chance."),
        Support(Fire, "IgniteDamage", "IgniteDamage", 10, 24, "Burning Core", "+{0}% Ignite damage."),
        Support(Fire, "DebuffDuration", "IncreaseDebuffDuration", 8, 18, "Long Flame", "+{0}% status duration."),
        Support(Fire, "DebuffChance", "IncreaseDebuffChance", 6, 16, "Catching Ember", "+{0}% status application chance."),
        Support(Fire, "DebuffedDamage", "DamageAgainstDebuff", 8, 18, "Brand Hunter", "+{0}% damage against debuffed enemies."),

        Support(Ice, "IceDamage", "IceDamage", 8, 20, "Frozen Force", "+{0}% Ice damage."),
        Support(Ice, "FreezeChance", "FreezeChance", 5, 14, "Biting Cold", "+{0}% Freeze chance."),
        Support(Ice, "FreezeDuration", "FreezeDuration", 8, 20, "Deep Winter", "+{0}% Freeze duration."),
        Support(Ice, "StunnedDamage", "DamageAgainstStun", 8, 18, "Shatter Force", "+{0}% damage against stunned or frozen enemies."),
        Support(Ice, "ElementalResistance", "ElementalResistance", 6, 14, "Cold Shell", "+{0}% Elemental Resistance."),
        Support(Ice, "DamageReduction", "DamageReduction", 4, 10, "Hoarfrost Guard", "+{0}% Damage Reduction."),

        Support(Poison, "PoisonChance", "PoisonChance", 5, 14, "Venom Tip", "+{0}% Poison chance."),
        Support(Poison, "PoisonDamage", "PoisonDamage", 10, 24, "Virulent Dose", "+{0}% Poison damage."),
        Support(Poison, "PoisonDuration", "PoisonDuration", 8, 20, "Lingering Toxin", "+{0}% Poison duration."),
        Support(Poison, "LifeLeech", "LifeLeech", 3, 8, "Leeching Venom", "+{0}% Life Leech."),
        Support(Poison, "KillRecovery", "KillRecoverHpPercent", 2, 6, "Carrion Feast", "Recover {0}% health on kill."),
        Support(Poison, "PotionRecovery", "PotionRecovery", 8, 18, "Alchemist Blood", "+{0}% Potion Recovery."),

        Support(Lightning, "LightningDamage", "LightningDamage", 8, 20, "Charged Force", "+{0}% Lightning damage."),
        Support(Lightning, "ChainCount", "ChainLightningCount", 1, 2, "Forked Current", "+{0} Chain Lightning targets."),
        Support(Lightning, "CriticalChance", "CriticalChance", 4, 10, "Flash Point", "+{0}% Critical Chance."),
        Support(Lightning, "CriticalDamage", "CriticalDamage", 10, 25, "Thunder Strike", "+{0}% Critical Damage."),
        Support(Lightning, "AttackSpeed", "AttackSpeed", 6, 15, "Quick Current", "+{0}% Attack Speed."),
        Support(Lightning, "CooldownRecovery", "CooldownRecoveryRate", 5, 12, "Live Circuit", "+{0}% Cooldown Recovery Rate."),

        Support(Physical, "PhysicalDamage", "PhysicalDamage", 8, 20, "Heavy Impact", "+{0}% Physical damage."),
        Support(Physical, "WeaponDamage", "WeaponDamage", 8, 18, "Tempered Edge", "+{0}% Weapon damage."),
        Support(Physical, "MeleeDamage", "MeleeWeaponDamage", 8, 18, "Close Quarters", "+{0}% Melee Weapon damage."),
        Support(Physical, "RangeDamage", "RangeWeaponDamage", 8, 18, "True Flight", "+{0}% Ranged Weapon damage."),
        Support(Physical, "SkillDamage", "SkillDamage", 8, 18, "Practiced Form", "+{0}% Skill damage."),
        Support(Physical, "CrushingBlow", "CrushingBlow", 4, 10, "Bone Breaker", "+{0}% Crushing Blow."),

        Support(Shadow, "SpellDamage", "SpellDamage", 8, 20, "Umbral Art", "+{0}% Spell damage."),
        Support(Shadow, "MagicWeaponDamage", "MagicWeaponDamage", 8, 18, "Night Focus", "+{0}% Magic Weapon damage."),
        Support(Shadow, "MagicAttack", "MATK", 8, 18, "Dark Intellect", "+{0}% Magic Attack."),
        Support(Shadow, "CastSpeed", "CastSpeed", 6, 15, "Whispered Casting", "+{0}% Cast Speed."),
        Support(Shadow, "ExecutionThreshold", "ExecutionThreshold", 3, 8, "Mortal Shade", "+{0}% Execution Threshold."),
        Support(Shadow, "EliteDamage", "EliteDamage", 8, 18, "Night Hunter", "+{0}% damage against Elites."),

        Support(Guardian, "MaxHealth", "MaxHealth", 8, 18, "Deep Foundation", "+{0}% maximum health."),
        Support(Guardian, "Armor", "Armor", 8, 20, "Runic Plate", "+{0}% Armor."),
        Support(Guardian, "BlockChance", "BlockChance", 4, 10, "Steady Guard", "+{0}% Block Chance."),
        Support(Guardian, "DodgeChance", "DodgeChance", 4, 10, "Guarded Step", "+{0}% Dodge Chance."),
        Support(Guardian, "HealthGeneration", "HealthGeneration", 5, 14, "Mending Stone", "+{0} Health Regeneration."),
        Support(Guardian, "CriticalResistance", "CriticalHitResistance", 6, 16, "Defiant Core", "+{0}% Critical Hit Resistance."),

        Support(Summon, "SummonDamage", "SummonDamage", 8, 20, "Pack Ferocity", "+{0}% Summon damage."),
        Support(Summon, "SummonAttackSpeed", "SummonAttackSpeed", 6, 15, "Pack Tempo", "+{0}% Summon Attack Speed."),
        Support(Summon, "SummonHealth", "SummonHealth", 8, 20, "Pack Vitality", "+{0}% Summon maximum health."),
        Support(Summon, "SummonCriticalChance", "SummonCriticalChance", 4, 10, "Pack Precision", "+{0}% Summon Critical Chance."),
        Support(Summon, "SummonCooldown", "SummonCooldownRecovery", 5, 12, "Pack Readiness", "+{0}% Summon Cooldown Recovery."),
        Support(Summon, "SummonDamageReduction", "SummonDamageReduction", 8, 20, "Lasting Bond", "+{0}% Summon Damage Reduction."),
    ];

    /// <summary>
    /// Takes min and max in the unit that the player reads, before they are scaled for the stat:
    /// CriticalChance is entered as 4 to 10, and CoreRune.GetStatValue makes 40 to 100 of it. A row
    /// entered in thousandths would be scaled twice. Both are plain ints, min first, so the
    /// compiler does not notice when they are swapped.
    /// </summary>
    private static CoreRuneContentDefinition Support(
        CoreRuneFamily family, string suffix, string statTag, int min, int max, string name, string description)
    {
        // The family goes in by its enum name, so the first row's key is the prefix followed by
        // Fire_FireDamage. A suffix must be unique within its family, or two rows would share one
        // key and a lookup could not tell them apart.
        var key = $"{CoreRuneContentCatalog.SupportPrefix}{family}_{suffix}";
        // Both weights are the same for all rows, 120 for a rune of the same family against 20 for
        // another, which is six to one. To favour a single row, they would have to become
        // parameters.
        var candidate = new CoreRuneAffixCandidate
        {
            Key = key,
            Family = family,
            AffixKey = key,
            StatTag = statTag,
            SameFamilyWeight = 120,
            CrossFamilyWeight = 20,
            MinRollPercent = min,
            MaxRollPercent = max,
        };
        // The description keeps its {0} unfilled, since the number is known only once a rune has
        // rolled it.
        return new(candidate, name, description);
    }
}
