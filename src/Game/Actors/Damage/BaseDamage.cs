using Velmoor.Game.Attacks;
using Velmoor.Game.Data;
using Velmoor.Game.Gear;
using Velmoor.Game.Heroes;

namespace Velmoor.Game.Actors.Damage;

/// <summary>What a hit is worth before bonuses and defences: a plain hit, or the share of one that a skill or a status gets.</summary>
internal static class BaseDamage
{
    private const float BleedShare = 0.1f;
    private const float PoisonShare = 0.2f;
    private const float IgniteBaseTotalMultiplier = 0.24f;
    private const float IgniteFireDamageBonusCap = 33f;

    public static float Resolve(DamageSource source)
    {
        var plainHit = RollPlainHit(source);
        var attacker = source.Attacker;
        return source.Row.Key switch
        {
            "Bleed" => MathF.Max(1f, plainHit * BleedShare),
            "Poison" => MathF.Max(1f, plainHit * PoisonShare * Factor(attacker.CombinedStat("PoisonDamage"))),
            "Ignite" => MathF.Max(1f, plainHit * Factor(attacker.CombinedStat("IgniteDamage")) * GetIgniteShare(attacker)),
            _ when source.Skill is { } skill => plainHit * GetSkillShare(skill) * GetOriginalElementalSkillMultiplier(skill),
            _ => plainHit,
        };
    }

    private static float Factor(float percent) => 1f + percent / 100f;

    private static float RollPlainHit(DamageSource source)
    {
        if (source.Attacker is UniqueWeapon or SkillControllerBase)
        {
            var strength = source.Attacker.owner.OwnStat(source.UsesMagicAttack ? "MATK" : "Attack");
            var roll = RollWeaponDamage(source.Weapon);
            return roll > 0 ? Factor(strength) * roll : MathF.Max(1f, strength);
        }

        if (source.Attacker.CombatUnit is null)
            return source.Row.MinDamage;
        var attack = source.Attacker.OwnStat("Attack");
        return source.Row.MinDamage <= 1f ? attack : source.Row.MinDamage * Factor(attack);
    }

    /// <summary>The top of the range is never rolled.</summary>
    private static int RollWeaponDamage(UniqueWeapon? weapon)
    {
        if (weapon is not { EquipmentData: { } row, SaveDataBase: { } save, CombatUnit: { } stats })
            return 0;

        var (min, max) = GameValue.GetMinMaxDamage(row, save.Level, stats, weapon.owner.OrNull() ?? weapon);
        return Dice.Range(Math.Min(min, max), Math.Max(min, max));
    }

    private static float GetIgniteShare(GameActor attacker) =>
        IgniteBaseTotalMultiplier * Factor(Math.Clamp(attacker.CombinedStat("FireDamage"), 0f, IgniteFireDamageBonusCap));

    private static float GetSkillShare(SkillControllerBase skill) =>
        skill is { SkillData: { } row, SkillSave: { } save }
            ? row.GetSkillValue(save.Level, skill.CombatUnit, skill.owner.OrNull()?.CombatUnit) / 100f
            : 0f;

    private static float GetOriginalElementalSkillMultiplier(SkillControllerBase skill) =>
        !skill.IsHeroSkill() ? 1f : skill.SkillData?.GetElementalType() switch
        {
            ElementalType.Fire => Factor(skill.owner.OwnStat("FireDamage")),
            ElementalType.Ice => Factor(skill.owner.OwnStat("IceDamage")) * Factor(skill.owner.OwnStat("SpellDamage")),
            ElementalType.Lightning => Factor(skill.owner.OwnStat("LightningDamage")),
            _ => 1f,
        };
}
