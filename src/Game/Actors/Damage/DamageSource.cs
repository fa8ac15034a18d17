using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Gear;
using Velmoor.Game.Heroes;

namespace Velmoor.Game.Actors.Damage;

/// <summary>What a hit comes from: who deals it, by which attack row, and the weapon or skill behind it.</summary>
internal readonly record struct DamageSource(GameActor Attacker, AttackData Row)
{
    public SkillControllerBase? Skill => Attacker as SkillControllerBase;

    /// <summary>The attacker itself, or the weapon of a skill's hero.</summary>
    public UniqueWeapon? Weapon => Attacker as UniqueWeapon ?? (Skill?.owner as HeroBase)?.uniqueWeapon;

    public bool IsHeroSkill => Attacker.IsHeroSkill();
    public bool IsEnemySkill => Skill is not null && !IsHeroSkill;
    public bool IsDamageOverTime => AttackMessage.IsDamageOverTimeKey(Row.Key);
    public bool HasRangedWeapon => WeaponType == EquipmentType.Bow;
    public bool HasMeleeWeapon => WeaponType is EquipmentType.Sword or EquipmentType.Hammer or EquipmentType.Mace or EquipmentType.GreatSword;
    public bool UsesMagicAttack => Skill is { } skill ? GameValue.UsesMagicAttack(skill.SkillData) : WeaponType == EquipmentType.Staff;

    public bool HasIgniteEmpowerBuff =>
        Attacker.HasStatus("OnHit_IgniteEmpowerBuff") || Attacker.owner.OrNull()?.HasStatus("OnHit_IgniteEmpowerBuff") == true;

    private EquipmentType? WeaponType => Weapon?.EquipmentData?.GetEquipmentType();

    public bool IsPhysical(ElementalType element) =>
        element == ElementalType.Physical
        || (element == ElementalType.None && !IsDamageOverTime && !Row.HasTag("MATK") && !UsesMagicAttack && WeaponType != EquipmentType.Staff);

    public ElementalType ResolveElementalType()
    {
        if (Row.Key == "Ignite" || HasIgniteEmpowerBuff)
            return ElementalType.Fire;

        foreach (var element in (ReadOnlySpan<ElementalType>)
                 [ElementalType.Physical, ElementalType.Fire, ElementalType.Ice, ElementalType.Lightning, ElementalType.Arcane])
        {
            if (Row.HasTag(Enum.GetName(element)))
                return element;
        }

        return Skill?.SkillData?.GetElementalType() ?? ElementalType.None;
    }

    public string? ResolveCombatMessageGroupKey(Bullet? bullet) =>
        NotBlank(bullet?.CombatMessageGroupKey) ?? NotBlank(Skill?.SkillData?.Key) ?? NotBlank(Skill?.sourceKey) ?? NotBlank(Row.Key);

    public int ResolveCombatMessageChainId(Bullet? bullet) =>
        bullet is { CombatMessageChainId: > 0 } ? bullet.CombatMessageChainId
        : Skill is { ActiveCombatMessageChainId: > 0 } skill ? skill.ActiveCombatMessageChainId
        : Attacker is UniqueWeapon { ActiveBasicAttackChainId: > 0 } weapon ? weapon.ActiveBasicAttackChainId
        : AttackCalculation_ProjectBase.GetNextCombatMessageChainId();

    private static string? NotBlank(string? text) => string.IsNullOrWhiteSpace(text) ? null : text;
}
