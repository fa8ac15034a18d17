/*
 * Gathers a hero's fighting figures into one immutable value, so that two moments can be compared.
 * Of reads them from the hero and his weapon, and Towards blends two snapshots for an animation.
 */
using Velmoor.Game.Actors;
using Velmoor.Game.Data;

namespace Velmoor.Game.Heroes.Views.Upgrades;

/// <summary>The figures that a hero fights with. Chance and damage of critical hits are percentages.</summary>
public readonly record struct StatsSnapshot(
    int AttackMin, int AttackMax, float MagicAttack, float CriticalChance, float CriticalDamage,
    int Health, float Armor, float Recovery, float MovementSpeed)
{
    /// <summary>Without a weapon he deals 0 to 0.</summary>
    public static StatsSnapshot Of(HeroBase hero)
    {
        // The pattern needs the weapon, its row, its save and its unit together; if one is null,
        // the damage is 0 to 0.
        var (min, max) = hero.uniqueWeapon is { EquipmentData: { } row, SaveDataBase: { } save, CombatUnit: { } unit }
            ? GameValue.GetMinMaxDamage(row, save.Level, unit, hero)
            : (0, 0);
        // The two bonuses multiply: Attack 50 and Damage 50 give 1.5 × 1.5 = 2.25, so a weapon of
        // 10 to 15 shows 23 to 34 after rounding up.
        var factor = (1f + Final("Attack") / 100f) * (1f + Final("Damage") / 100f);
        return new StatsSnapshot(
            (int)MathF.Ceiling(min * factor), (int)MathF.Ceiling(max * factor), Final("MATK"), Final("CriticalChance") / 10f,
            GameValue.CriticalDamage(hero.CombatUnit!) * 100f, hero.GetMaxHealth(), Final("Armor"), Final("HealthRecovery"),
            CharacterActor.GetMovementSpeed(hero.CombatUnit));

        float Final(string tag) => hero.GetStat(tag).GetFinalValueFloat();
    }

    /// <summary>The figures a part of the way to others.</summary>
    public StatsSnapshot Towards(StatsSnapshot to, float part)
    {
        return new StatsSnapshot(
            Whole(AttackMin, to.AttackMin), Whole(AttackMax, to.AttackMax), Mix(MagicAttack, to.MagicAttack), Mix(CriticalChance, to.CriticalChance),
            Mix(CriticalDamage, to.CriticalDamage), Whole(Health, to.Health), Mix(Armor, to.Armor),
            Mix(Recovery, to.Recovery), Mix(MovementSpeed, to.MovementSpeed));

        float Mix(float from, float end) => float.Lerp(from, end, part);
        // Whole figures stay whole on the way. Round takes halves to the even number, so halfway
        // from 100 to 101 shows 100.
        int Whole(int from, int end) => (int)MathF.Round(Mix(from, end));
    }
}
