/*
 * Freezes a hero's levels, stats and weapon figures into plain fields, and estimates damage per
 * second from them. CaptureCurrent always takes the levels, and the rest only from a hero with a
 * combat unit. The stats are read first, because the weapon step computes with the attack, damage
 * and critical percentages they leave in the fields.
 */
using QV.GameActors;
using Velmoor.Game.Actors;
using Velmoor.Game.Data;
using Velmoor.Game.Gear;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;

namespace Velmoor.Game.EndlessDungeon.Loadouts;

/// <summary>A hero's levels and numbers at the end of a run.</summary>
public sealed class LeaderboardCombatSnapshot
{
    public int PlayerLevel;
    public int HeroLevel;
    public float EstimatedDps;
    public int WeaponMinDamage;
    public int WeaponMaxDamage;
    public float AttacksPerSecond;
    public float CriticalChancePercent;
    public float CriticalDamagePercent;
    public float AttackPercent;
    public float DamagePercent;
    public float MagicAttack;
    public int MaxHealth;
    public float Armor;
    public float Recovery;
    public float MovementSpeed;

    /// <param name="hero">Without one only the levels are known.</param>
    public static LeaderboardCombatSnapshot CaptureCurrent(HeroPlayer? hero, PartySaveData party, HeroSaveData record)
    {
        var snapshot = new LeaderboardCombatSnapshot { PlayerLevel = party.currentLevel, HeroLevel = record.currentLevel };
        if (hero?.CombatUnit is not null)
        {
            snapshot.CaptureStats(hero);
            snapshot.CaptureWeapon(hero);
        }

        return snapshot;
    }

    private void CaptureStats(HeroPlayer hero)
    {
        (MaxHealth, Armor, Recovery) = (hero.GetMaxHealth(), Final("Armor"), Final("HealthRecovery"));
        MovementSpeed = CharacterActor.GetMovementSpeed(hero.CombatUnit);
        (AttackPercent, DamagePercent, MagicAttack) = (Final("Attack"), Final("Damage"), Final("MATK"));
        // The stat counts tenths of a percent: 250 becomes 25, and a negative one becomes 0.
        CriticalChancePercent = MathF.Max(0f, Final("CriticalChance") / 10f);
        CriticalDamagePercent = GameValue.CriticalDamage(hero.CombatUnit!) * 100f;

        float Final(string tag) => hero.GetStat(tag).GetFinalValueFloat();
    }

    private void CaptureWeapon(HeroPlayer hero)
    {
        // Without a complete weapon its damage, speed and the estimate stay 0, while the stats are
        // kept.
        if (hero.uniqueWeapon is not { EquipmentData: { } row, SaveDataBase: { } piece, CombatUnit: { } stats })
            return;

        var (min, max) = GameValue.GetMinMaxDamage(row, piece.Level, stats, hero);
        (WeaponMinDamage, WeaponMaxDamage) = (Raise(min), Raise(max));
        var cooldown = GameValue.GetAttackCooldown(row, weaponsCount: 1);
        if (row.GetEquipmentType() == EquipmentType.Bow) // it leaves out an archer's speed
            cooldown /= GameValue.AttackSpeed(hero.CombatUnit!);
        // A cooldown of 0 gives 0 attacks, not an infinite rate.
        AttacksPerSecond = cooldown > 0f ? 1f / cooldown : 0f;
        // The average gain per hit: 150% critical damage at 25% chance gives 0.5 * 0.25 = 0.125.
        // The chance is capped at 100% here only, not in its field.
        var criticalBonus = (MathF.Max(1f, CriticalDamagePercent / 100f) - 1f) * Math.Clamp(CriticalChancePercent / 100f, 0f, 1f);
        EstimatedDps = (WeaponMinDamage + WeaponMaxDamage) / 2f * AttacksPerSecond * (1f + criticalBonus);

        // The two bonuses multiply, and fractions round up: 10 damage with 50% and 50% is 22.5, so
        // 23.
        int Raise(int damage) => (int)MathF.Ceiling(damage * (1f + AttackPercent / 100f) * (1f + DamagePercent / 100f));
    }
}
