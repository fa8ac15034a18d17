using QV.GameActors;
using Velmoor.Game.Attacks.Rows;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Data;

/// <summary>The formulas that fights and screens share. All are computed in 32-bit floats, in the order written.</summary>
public static class GameValue
{
    public const int MaxUniqueEquipmentTier = 10;
    public const int UniqueRarity = 3;
    public const float BaseMagicAttack = 10f;

    private static readonly int[] RarityMinLimits = [0, 1, 2, 3, 6, 10];
    private static readonly string[] Rarities = ["Common", "Great", "Rare", "Epic", "Legendary", "Mythic"];
    private static readonly string[] Numerals = ["C", "XC", "L", "XL", "X", "IX", "V", "IV", "I"];
    private static readonly int[] NumeralValues = [100, 90, 50, 40, 10, 9, 5, 4, 1];

    /// <summary>Additive where nothing is said. A name that is none is a mistake in a table and throws.</summary>
    public static CalculationType GetCalculationType(string? text) =>
        string.IsNullOrEmpty(text) ? CalculationType.Additive : Enum.Parse<CalculationType>(text);

    /// <summary>From 0, common, to 5, mythic.</summary>
    public static int ConvertTierToRarityIndex(int tier)
    {
        var rarity = RarityMinLimits.Length - 1;
        while (rarity > 0 && tier < RarityMinLimits[rarity]) // no lambda: cards ask while they scroll
            rarity--;
        return rarity;
    }

    /// <summary>The lowest tier of a rarity, which counts from 0, common, to 5, mythic.</summary>
    public static int GetLowestTier(int rarity) => RarityMinLimits[rarity];

    /// <summary>The lowest tier of the same rarity.</summary>
    public static int GetBaseRarityTier(int tier) => GetLowestTier(ConvertTierToRarityIndex(tier));

    /// <summary>How far a tier lies above the lowest of its rarity.</summary>
    public static int GetSubTier(int tier) => Math.Max(0, tier - GetBaseRarityTier(tier));

    public static string GetRarityTextFromTier(int tier) =>
        $"{Translate.T("EquipmentRarity_" + Rarities[ConvertTierToRarityIndex(tier)])} {ConvertToRomanNumeral(GetSubTier(tier))}";

    /// <summary>Nothing for 0 and less.</summary>
    public static string ConvertToRomanNumeral(int number)
    {
        var text = "";
        for (var i = 0; i < Numerals.Length; i++)
        {
            for (; number >= NumeralValues[i]; number -= NumeralValues[i])
                text += Numerals[i];
        }

        return text;
    }

    public static bool UsesMagicAttack(EquipmentDataBase? equipment) => equipment?.GetEquipmentType() == EquipmentType.Staff;

    public static bool UsesMagicAttack(SkillData? skill) =>
        skill is not null
        && (skill.GetRequiredEquipmentTypes().Contains(EquipmentType.Staff)
            || (GameDataManager.IsInitialized && GameDataManager.Instance.GetGameDataWithKey<AttackData>(skill.AttackData)?.HasTag("MATK") == true));

    /// <summary>The damage range of a skill. Without a unit it is that of its attack.</summary>
    public static (float Min, float Max) GetSkillMinMaxDamage(SkillData skill, CombatUnit? unit)
    {
        var (min, max) = skill.GetDamage();
        if (unit is null)
            return (min, max);

        var tag = UsesMagicAttack(skill) ? "MATK" : "Attack";
        var (attack, skillDamage) = (Final(unit, tag), Final(unit, "SkillDamage"));
        var (attackFactor, skillFactor) = (attack / 100f + 1f, skillDamage / 100f + 1f);
        (min, max) = (min * attackFactor * skillFactor, max * attackFactor * skillFactor);
        if (Log.IsVerbose)
        {
            Log.Info($"[GetSkillMinMaxDamage] {tag}={attack} SkillDamage={skillDamage} Multipliers=({attackFactor},{skillFactor})");
            Log.Info($"[GetSkillMinMaxDamage] After SkillDamage Multiplier: ({min},{max})");
        }

        return (min, max);
    }

    /// <summary>The damage range of a weapon as its card shows it.</summary>
    /// <param name="equipmentUnit">The weapon's own stats.</param>
    public static (int Min, int Max) GetMinMaxDamage(EquipmentDataBase weapon, int level, CombatUnit equipmentUnit, GameActorBase? owner) =>
        GetMinMaxDamage(weapon, level, equipmentUnit, owner.OrNull()?.CombatUnit);

    /// <inheritdoc cref="GetMinMaxDamage(EquipmentDataBase, int, CombatUnit, GameActorBase?)"/>
    public static (int Min, int Max) GetMinMaxDamage(EquipmentDataBase weapon, int level, CombatUnit equipmentUnit, CombatUnit? ownerUnit)
    {
        var weaponDamage = Final(equipmentUnit, "WeaponDamage");
        if (ownerUnit is not null && ownerUnit != equipmentUnit)
            weaponDamage += Final(ownerUnit, "WeaponDamage");
        var levelFactor = 1f + 0.1f * level;
        var damageFactor = 1f + weaponDamage / 100f;
        return (Raise(weapon.MinValue, "MinDamage"), Raise(weapon.MaxValue, "MaxDamage"));

        // The last term is added, not multiplied: one percent more is a hundredth of a point.
        int Raise(int damage, string bonus) =>
            (int)MathF.Ceiling(damage * damageFactor * levelFactor + (1f + Final(equipmentUnit, bonus) / 100f));
    }

    public static int GetUniqueEquipmentHealthBoost(int level) => level + 10;

    /// <summary>Seconds between two swings. Each further weapon shortens them.</summary>
    public static float GetAttackCooldown(EquipmentDataBase weapon, int weaponsCount) =>
        weapon.GetEquipmentCooldown() / GetAttactSpeedBoost(weapon) * 1f / (1f + weaponsCount * 20f / 100f);

    /// <summary>How much faster the leading hero swings this weapon.</summary>
    public static float GetAttactSpeedBoost(EquipmentDataBase weapon)
    {
        if (LeaderUnit is not { } unit)
            return 1f;
        return weapon.GetEquipmentType() switch
        {
            EquipmentType.Sword or EquipmentType.Hammer or EquipmentType.Mace or EquipmentType.GreatSword => AttackSpeed(unit),
            EquipmentType.Wand or EquipmentType.Staff => CastSpeed(unit),
            _ => 1f,
        };
    }

    /// <summary>How much faster its blows come: attack speed is promised to archers, too.</summary>
    public static float GetBlowSpeed(EquipmentDataBase weapon) =>
        weapon.GetEquipmentType() == EquipmentType.Bow && LeaderUnit is { } unit ? AttackSpeed(unit) : GetAttactSpeedBoost(weapon);

    public static float AttackSpeed(CombatUnit unit) => Final(unit, "AttackSpeed") / 100f + 1f;
    public static float CastSpeed(CombatUnit unit) => Final(unit, "CastSpeed") / 100f + 1f;

    /// <summary>What a critical hit multiplies by.</summary>
    public static float CriticalDamage(CombatUnit unit) => Final(unit, "CriticalDamage") / 100f + 1.35f;

    public static bool CheckAttributeRequirement(GameActorBase actor, string attribute, float required) =>
        (actor.CombatUnit is { } unit ? Final(unit, attribute) : 0f) >= required;

    /// <summary>A curve up to level 100, the one formula in doubles. The player's own level does not follow it.</summary>
    public static int GetLevelUpExperienceNeed(int level)
    {
        level = Math.Clamp(level, 1, 100);
        return level <= 20 ? (int)((level * 100 - 100) * 1.1 + 100) : (int)((level - 20) * 438 * 1.05) + 2190;
    }

    public static float CalculateMagicAttack(float spellDamage, float magicWeaponDamage, float baseMagicAttack = BaseMagicAttack) =>
        MathF.Max(0f, baseMagicAttack) * (MathF.Max(0f, spellDamage + magicWeaponDamage) / 100f + 1f);

    private static CombatUnit? LeaderUnit => PartyManager.Instance?.LeaderHeroPlayer.OrNull()?.CombatUnit;

    private static float Final(CombatUnit unit, string tag) => unit.GetStatByTag(tag).GetFinalValueFloat();
}
