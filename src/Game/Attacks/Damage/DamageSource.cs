using QV.GameActors;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Gear;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Rows;

namespace Velmoor.Game.Attacks.Damage;

/// <summary>Who strikes. All but a fighter strike with the strength of their owner.</summary>
internal enum Striker
{
    Fighter,
    Weapon,
    HeroSkill,
    EnemySkill,
}

/// <summary>What a hit comes from, in plain values, so that screens can reckon as fights do.</summary>
/// <param name="Stats">Those of the striker.</param>
/// <param name="OwnerStats">Those of whom it belongs to.</param>
internal readonly record struct DamageSource(AttackData Row, Striker Striker, CombatUnit? Stats, CombatUnit? OwnerStats)
{
    /// <summary>What strikes, or what is in the hand of a skill's hero.</summary>
    public HeldWeapon? Weapon { get; init; }

    public SkillData? Skill { get; init; }

    /// <summary>Null for a skill that nobody has learnt: it deals nothing.</summary>
    public int? SkillLevel { get; init; }

    public bool HasIgniteEmpowerBuff { get; init; }

    public bool IsDamageOverTime => AttackMessage.IsDamageOverTimeKey(Row.Key);
    public bool HasRangedWeapon => WeaponType == EquipmentType.Bow;
    public bool HasMeleeWeapon => WeaponType is EquipmentType.Sword or EquipmentType.Hammer or EquipmentType.Mace or EquipmentType.GreatSword;
    public bool IsSkill => Striker is Striker.HeroSkill or Striker.EnemySkill;
    public bool UsesMagicAttack => IsSkill ? GameValue.UsesMagicAttack(Skill) : WeaponType == EquipmentType.Staff;

    private EquipmentType? WeaponType => Weapon?.Row.GetEquipmentType();

    public static DamageSource Of(GameActor attacker, AttackData row)
    {
        // A status that a hero has caused hurts as the weapon in his hand does.
        if (attacker is HeroBase { uniqueWeapon: { } inHand } && AttackMessage.IsDamageOverTimeKey(row.Key))
            attacker = inHand;

        var (owner, skill) = (attacker.owner.OrNull(), attacker as SkillControllerBase);
        var striker = attacker switch
        {
            UniqueWeapon => Striker.Weapon,
            SkillControllerBase => attacker.IsHeroSkill() ? Striker.HeroSkill : Striker.EnemySkill,
            _ => Striker.Fighter,
        };
        return new DamageSource(row, striker, attacker.CombatUnit, owner?.CombatUnit)
        {
            Weapon = HeldWeapon.Of(attacker as UniqueWeapon ?? (skill is null ? null : (owner as HeroBase)?.uniqueWeapon)),
            Skill = skill?.SkillData,
            SkillLevel = skill?.SkillSave is null ? null : skill.Level,
            HasIgniteEmpowerBuff = attacker.HasStatus("OnHit_IgniteEmpowerBuff") || owner?.HasStatus("OnHit_IgniteEmpowerBuff") == true,
        };
    }

    /// <summary>The plain blow of a hero.</summary>
    public static DamageSource Of(HeldWeapon weapon, AttackData row, CombatUnit hero) =>
        new(row, Striker.Weapon, weapon.Stats, hero) { Weapon = weapon };

    public float OwnStat(string tag) => Stats?.GetStatByTag(tag).GetFinalValueFloat() ?? 0f;
    public float OwnerStat(string tag) => OwnerStats?.GetStatByTag(tag).GetFinalValueFloat() ?? 0f;
    public float CombinedStat(string tag) => OwnStat(tag) + OwnerStat(tag);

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

        return Skill?.GetElementalType() ?? ElementalType.None;
    }
}
