using Velmoor.Game.Data;

namespace Velmoor.Game.Attacks.Damage;

/// <summary>What a hit is worth before bonuses and defences: a plain hit, or the share of one that a skill or a status gets.</summary>
internal static class BaseDamage
{
    private const float BleedShare = 0.1f;
    private const float PoisonShare = 0.2f;
    private const float IgniteBaseTotalMultiplier = 0.24f;
    private const float IgniteFireDamageBonusCap = 33f;

    /// <param name="weaponDamage">What the weapon has rolled; 0 without one.</param>
    public static float Resolve(DamageSource source, int weaponDamage)
    {
        var plainHit = GetPlainHit(source, weaponDamage);
        return source.Row.Key switch
        {
            "Bleed" => MathF.Max(1f, plainHit * BleedShare),
            "Poison" => MathF.Max(1f, plainHit * PoisonShare * Factor(source.CombinedStat("PoisonDamage"))),
            "Ignite" => MathF.Max(1f, plainHit * Factor(source.CombinedStat("IgniteDamage")) * GetIgniteShare(source)),
            _ when source.IsSkill => plainHit * GetSkillShare(source) * GetOriginalElementalSkillMultiplier(source),
            _ => plainHit,
        };
    }

    /// <summary>The least and the most that the weapon rolls.</summary>
    public static (int Min, int Max) GetWeaponDamage(DamageSource source)
    {
        if (source.Weapon is not { } weapon)
            return (0, 0);

        var (a, b) = GameValue.GetMinMaxDamage(weapon.Row, weapon.Level, weapon.Stats, source.OwnerStats);
        var (min, max) = (Math.Min(a, b), Math.Max(a, b));
        return (min, Math.Max(min, max - 1)); // the top of the range is never rolled
    }

    public static int RollWeaponDamage(DamageSource source)
    {
        var (min, max) = GetWeaponDamage(source);
        return max > 0 ? Dice.Range(min, max + 1) : 0;
    }

    private static float Factor(float percent) => 1f + percent / 100f;

    private static float GetPlainHit(DamageSource source, int weaponDamage)
    {
        if (source.Striker != Striker.Fighter)
        {
            var strength = source.OwnerStat(source.UsesMagicAttack ? "MATK" : "Attack");
            return weaponDamage > 0 ? Factor(strength) * weaponDamage : MathF.Max(1f, strength);
        }

        if (source.Stats is null)
            return source.Row.MinDamage;
        var attack = source.OwnStat("Attack");
        return source.Row.MinDamage <= 1f ? attack : source.Row.MinDamage * Factor(attack);
    }

    private static float GetIgniteShare(DamageSource source) =>
        IgniteBaseTotalMultiplier * Factor(Math.Clamp(source.CombinedStat("FireDamage"), 0f, IgniteFireDamageBonusCap));

    private static float GetSkillShare(DamageSource source) => source is { Skill: { } row, SkillLevel: { } level }
        ? row.GetSkillValue(level, source.Stats, source.OwnerStats) / 100f
        : 0f;

    private static float GetOriginalElementalSkillMultiplier(DamageSource source) =>
        source.Striker != Striker.HeroSkill ? 1f : source.Skill?.GetElementalType() switch
        {
            ElementalType.Fire => Factor(source.OwnerStat("FireDamage")),
            ElementalType.Ice => Factor(source.OwnerStat("IceDamage")) * Factor(source.OwnerStat("SpellDamage")),
            ElementalType.Lightning => Factor(source.OwnerStat("LightningDamage")),
            _ => 1f,
        };
}
