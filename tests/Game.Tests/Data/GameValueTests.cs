/*
 * Pins the arithmetic behind game values: rarity texts, experience, damage, cooldowns, skill
 * values, cast conditions and debuff durations. Where a test needs the running game it opens a
 * GameHost first, and then the Arena if a hero's stats take part. Stats are added to a bare
 * CombatUnit or set on the hero, and the expected numbers show how the bonuses combine.
 */
using QV.GameActors;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Rows;

namespace Velmoor.Game.Tests.Data;

public class GameValueTests
{
    /// <summary>
    /// A tier without a numeral keeps the space after its rarity, and -1 reads as Common instead of
    /// failing.
    /// </summary>
    [Theory]
    [InlineData(-1, "Common ")]
    [InlineData(2, "Rare ")]
    [InlineData(3, "Epic ")]
    [InlineData(5, "Epic II")]
    [InlineData(9, "Legendary III")]
    [InlineData(14, "Mythic IV")]
    [InlineData(59, "Mythic XLIX")]
    public void A_tier_reads_as_rarity_and_numeral(int tier, string expected)
    {
        using var game = new GameHost();
        Assert.Equal(expected, GameValue.GetRarityTextFromTier(tier));
    }

    /// <summary>
    /// From level 0 to 20 the need grows by 2090, about 105 a level; the single step to 21 adds
    /// 459.
    /// </summary>
    [Theory]
    [InlineData(0, 100)]
    [InlineData(20, 2190)]
    [InlineData(21, 2649)]
    [InlineData(150, 38982)]
    public void The_experience_curve_bends_at_level_20_and_ends_at_100(int level, int expected) =>
        Assert.Equal(expected, GameValue.GetLevelUpExperienceNeed(level));

    /// <summary>
    /// Bonuses of weapon and hero are summed: 50 + 0 and 20 + 30 both give 31 to 61. Even at level
    /// 0 without a bonus, the row's 10 to 20 becomes 11 to 21.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 0, 11, 21)]
    [InlineData(10, 50, 0, 31, 61)]
    [InlineData(10, 20, 30, 31, 61)] // the hero's own bonus counts too
    public void A_weapon_hits_harder_with_level_and_bonuses(int level, int ofWeapon, int ofHero, int min, int max)
    {
        using var game = new GameHost();
        var weapon = new CombatUnit();
        weapon.AddStat("WeaponDamage", ofWeapon);
        Arena.Open();
        var hero = Arena.AddHero();
        hero.GetStat("WeaponDamage").SetBaseValue(ofHero);

        Assert.Equal((min, max), GameValue.GetMinMaxDamage(new EquipmentDataBase { MinValue = 10, MaxValue = 20 }, level, weapon, hero));
    }

    [Theory]
    [InlineData("Staff", 3f)]
    [InlineData("Sword", 1.5f)]
    public void Magic_skills_scale_with_magic_attack(string weapon, float factor)
    {
        using var game = new GameHost();
        var tables = new GameDataManager();
        tables.Initialize();
        tables.LoadAll();
        // Takes the first skill that requires exactly this one weapon type; a row with a second
        // type fails SequenceEqual. First throws if no row fits.
        var skill = tables.GetAllGameData<SkillData>()!.First(row => row.GetRequiredEquipmentTypes().Select(type => $"{type}").SequenceEqual([weapon]));
        var unit = new CombatUnit();
        unit.AddStat("Attack", 50f);
        unit.AddStat("MATK", 200f);

        // Attack 50 gives 1 + 50/100 = 1.5 and MATK 200 gives 1 + 200/100 = 3, so the factor tells
        // which stat was read.
        Assert.Equal(skill.GetDamage().Item2 * factor, GameValue.GetSkillMinMaxDamage(skill, unit).Max);
    }

    [Theory]
    [InlineData("Sword", 1f)] // a second at 50 % more speed, and half as long again with a second and third weapon
    [InlineData("Staff", 1.5f)]
    [InlineData("Bow", 1.5f)]
    public void Swings_follow_the_speed_of_the_leading_hero(string type, float expected)
    {
        using var game = new GameHost();
        var weapon = new EquipmentDataBase { EquipmentType = type, EquipmentCooldown = 2100 };
        // No arena is open yet, so no hero's speed counts and each type takes 1.5 seconds. With
        // AttackSpeed 50 the sword drops to 1.5 / 1.5 = 1, while staff and bow stay as they were.
        Assert.Equal(1.5f, GameValue.GetAttackCooldown(weapon, 2), 1e-5f);

        Arena.Open();
        Arena.AddHero().GetStat("AttackSpeed").SetBaseValue(50f);
        Assert.Equal(expected, GameValue.GetAttackCooldown(weapon, 2), 1e-5f);
    }

    /// <summary>
    /// Each level adds a percentage of the base: 150 + 150 x 10 % x 3 = 195. Fractions are rounded
    /// up, so 12.2 gives 13 and a Mana of 250.5 gives 251.
    /// </summary>
    [Theory]
    [InlineData("100", "10", 3, 131)] // 32-bit floats: 0.1 x 3 x 100 lies just above 30
    [InlineData("150", "10", 3, 195)]
    [InlineData("2*3 * 5", "0", 9, 30)]
    [InlineData("12.2", "", 1, 13)]
    [InlineData("{CombatUnit(Mana:Value)}", "", 1, 251)]
    [InlineData("2**3", "", 1, 0, "Invalid multiplication value '2**3'")]
    [InlineData("many", "", 1, 0, "Value 'many' is not numeric")]
    [InlineData("{CombatUnit(Mana)}", "", 1, 0, "Failed to parse value '{CombatUnit(Mana)}'")]
    public void A_skill_grows_with_its_level(string baseValue, string valuePerLevel, int level, int expected, string? error = null)
    {
        using var game = new GameHost();
        // German writes a decimal comma, yet the table's 12.2 must still be read with a point, or
        // the result would not be 13.
        PlayerCulture.Current = new("de-DE");
        // A broken value is reported and not thrown: the call still returns 0, and the host is
        // told beforehand which message to expect.
        if (error is not null)
            game.Expect(error);
        var unit = new CombatUnit();
        unit.AddStat("Mana", 250.5f);

        Assert.Equal(expected, new SkillData { Key = "Test", BaseValue = baseValue, ValuePerLevel = valuePerLevel }.GetSkillValue(level, unit));
    }

    /// <summary>
    /// The comparisons are strict, and a leading "!" turns them round: 55 is not less than 55, so
    /// "!55" holds. It does not rescue a condition on a missing target, nor "RollChance" with "!0";
    /// both stay false.
    /// </summary>
    [Theory]
    [InlineData("", "", 1, true)]
    [InlineData("GameActorHealthRatioLessThan", "55", 54, true)]
    [InlineData("GameActorHealthRatioLessThan", "55", 55, false)]
    [InlineData("GameActorHealthRatioLessThan", "!55", 55, true)]
    [InlineData("GameActorHealthRatioGreaterThan", "12.5", 13, true)]
    [InlineData("TargetHealthRatioGreaterThan", "!12.5", 13, false)] // nobody there
    [InlineData("RollChance", "!0", 13, false)]
    public void Health_decides_whether_a_skill_is_cast(string condition, string value, int percent, bool expected)
    {
        Assert.Equal(expected, new SkillData { InitCondition = condition, InitConditionValue = value }.ConditionCheck((percent, 100), target: null));
    }

    /// <summary>
    /// Durations are in milliseconds and bonuses are summed: 1.5 s x (1 + 0.20 + 0.30) = 2.25.
    /// Naming Patience adds a tenth of that stat, 20 % here, for 1.5 x 1.7 = 2.55. Rage gets no
    /// bonus at all.
    /// </summary>
    [Theory]
    [InlineData("Poison", "1500", 2.25f)]
    [InlineData("Poison", "1500;Patience", 2.55f)]
    [InlineData("Rage", "1500", 1.5f)]
    [InlineData("Rage", "", 0f)]
    public void Debuffs_last_longer_with_the_stats_of_who_applies_them(string key, string duration, float seconds)
    {
        using var game = new GameHost();
        Arena.Open();
        var hero = Arena.AddHero(isUnlocked: true);
        hero.GetStat("IncreaseDebuffDuration").SetBaseValue(20f);
        hero.GetStat("Patience").SetBaseValue(200f);
        var weapon = hero.uniqueWeapon!;
        weapon.GetStat("PoisonDuration").SetBaseValue(30f);
        var ability = new AbilityData { Key = key, Duration = duration };

        Assert.Equal(seconds, ability.GetDuration(weapon), 1e-5f);
        // Without a unit no stat applies, so the plain 1500 ms remain, or 0 for an empty duration.
        Assert.Equal(duration.Length == 0 ? 0f : 1.5f, ability.GetDuration(null));
    }
}
