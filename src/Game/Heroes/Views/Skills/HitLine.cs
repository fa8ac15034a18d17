using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Damage;
using Velmoor.Game.Attacks.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Heroes.Views.Skills;

/// <summary>Says what one hit of a skill deals in the leader's hands, and which upgrade makes it stronger: not always that of his weapon.</summary>
internal static class HitLine
{
    /// <summary>The stat that makes its hits stronger; null for a skill that hits nobody.</summary>
    public static string? GetStrength(SkillData skill) =>
        GetAttack(skill) is null ? null : GameValue.UsesMagicAttack(skill) ? "MATK" : "Attack";

    /// <summary>Empty for a skill that hits nobody.</summary>
    public static string Describe(SkillData skill)
    {
        if (GetAttack(skill) is not { } attack)
            return "";

        var growth = Translate.T("SkillView/GrowsWith", HeroFigure.Of(GetStrength(skill)!).Name);
        if (PartyManager.Instance?.LeaderHeroPlayer is not { CombatUnit: { } hero } leader
            || HeldWeapon.Of(leader.uniqueWeapon) is not { } weapon || !skill.EquipmentTypeCanCastThisSkill(weapon.Row))
            return growth;

        var source = new DamageSource(attack, Striker.HeroSkill, SkillData.GetSkillControllerDummyCombatUnit(skill), hero)
        {
            Weapon = weapon,
            Skill = skill,
            SkillLevel = SkillSaveData.GetLevel(skill),
        };
        var (min, max) = AttackCalculation_ProjectBase.GetDamageRange(source);
        return $"{Translate.T("SkillView/PerHit", min == max ? $"{min}" : $"{min}-{max}")} {growth}";
    }

    private static AttackData? GetAttack(SkillData skill) => GameDataManager.Instance.GetGameDataWithKey<AttackData>(skill.AttackData);
}
