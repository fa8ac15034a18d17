using Velmoor.Game.Abilities.Tables;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks.Damage;
using Velmoor.Game.Attacks.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Gear;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Skills.Weaving;

namespace Velmoor.Game.Attacks;

/// <summary>The one damage formula. It is computed in 32-bit floats, in the order written.</summary>
public static class AttackCalculation_ProjectBase
{
    private const int LastChainId = int.MaxValue - 1;
    private const int LevelsThatCount = 10;
    private const float DamagePerLevel = 0.02f;

    [ThreadStatic] private static int _lastCombatMessageChainId;

    /// <summary>A new number to tie together all hits of one cast or one swing.</summary>
    public static int GetNextCombatMessageChainId() => _lastCombatMessageChainId = _lastCombatMessageChainId % LastChainId + 1;

    /// <summary>The record of a hit with its damage; null when the attacker, the defender or the row is missing.</summary>
    /// <param name="attackPoint">Where the hit lands. The record's own point is where it comes from, which knockback needs.</param>
    public static AttackMessage? GetAttackMessage(
        GameActor? attacker, GameActor? defender, AttackData? attackData, Vector3 attackPoint, Bullet? bullet, int contextChainId)
    {
        if (!attacker.Exists() || !defender.Exists() || attackData is null)
            return null;

        var source = DamageSource.Of(attacker, attackData);
        var message = new AttackMessage
        {
            attackData = attackData,
            elementalType = source.ResolveElementalType(),
            combatMessageGroupKey = ResolveCombatMessageGroupKey(attacker, attackData, bullet),
            combatMessageChainId = contextChainId > 0 ? contextChainId : ResolveCombatMessageChainId(attacker, bullet),
            attacker = attacker,
            defender = defender,
            defenderPosition = defender.Transform.Position,
            attackPoint = attacker.Transform.Position,
        };

        var damage = BaseDamage.Resolve(source, BaseDamage.RollWeaponDamage(source));
        damage *= SpellweaverRuntime.DamageMultiplier(attacker, message.combatMessageChainId);
        damage *= Attack.ApplyMutiplier(attackData.DamageMultiplier, attacker);
        message.isCritical = !attackData.CannotCritical && Attack.RollCriticalChance(attacker);
        if (message.isCritical)
            damage *= GetCriticalDamageMultiplier(attacker, defender);
        damage *= 1f + attacker.CombinedStat("Damage") / 100f;
        damage *= GetContextualDamageMultiplier(source, defender, message.elementalType);
        damage *= GetLevelMultiplier(attacker, defender);
        damage *= 1f - defender.OwnStat("DamageReduction") / 100f;
        if (source is { Striker: Striker.HeroSkill, HasIgniteEmpowerBuff: true })
            damage *= 1f + attacker.CombinedStat("FireDamage") / 100f;
        damage *= GetElementalResistanceMultiplier(defender, message.elementalType);
        damage -= defender.OwnStat("Armor");
        damage = damage >= 1f ? damage : 1f; // this way round, not-a-number ends at the floor too
        damage *= GetEliteMultiplier(attacker, defender);
        message.damage = (int)MathF.Ceiling(damage); // the cast saturates
        return message;
    }

    public static bool IsPhysicalDamageAttack(GameActor attacker, ElementalType elementalType, AttackData attackData) =>
        DamageSource.Of(attacker, attackData).IsPhysical(elementalType);

    /// <summary>What a hit deals at least and at most to a foe of the same level who has no defences. Critical hits deal more.</summary>
    internal static (int Min, int Max) GetDamageRange(DamageSource source)
    {
        var element = source.ResolveElementalType();
        var (min, max) = BaseDamage.GetWeaponDamage(source);
        return (Deal(min), Deal(max));

        int Deal(int weaponDamage)
        {
            var damage = BaseDamage.Resolve(source, weaponDamage);
            damage *= Attack.ApplyMutiplier(source.Row.DamageMultiplier, source.Stats, source.OwnerStats);
            damage *= 1f + source.CombinedStat("Damage") / 100f;
            damage *= GetContextualDamageMultiplier(source, defender: null, element);
            return (int)MathF.Ceiling(MathF.Max(1f, damage));
        }
    }

    private static string? ResolveCombatMessageGroupKey(GameActor attacker, AttackData attackData, Bullet? bullet)
    {
        var skill = attacker as SkillControllerBase;
        return NotBlank(bullet?.CombatMessageGroupKey) ?? NotBlank(skill?.SkillData?.Key) ?? NotBlank(skill?.sourceKey) ?? NotBlank(attackData.Key);

        static string? NotBlank(string? text) => string.IsNullOrWhiteSpace(text) ? null : text;
    }

    private static int ResolveCombatMessageChainId(GameActor attacker, Bullet? bullet) =>
        bullet is { CombatMessageChainId: > 0 } ? bullet.CombatMessageChainId
        : attacker is SkillControllerBase { ActiveCombatMessageChainId: > 0 } skill ? skill.ActiveCombatMessageChainId
        : attacker is UniqueWeapon { ActiveBasicAttackChainId: > 0 } weapon ? weapon.ActiveBasicAttackChainId
        : GetNextCombatMessageChainId();

    private static float GetCriticalDamageMultiplier(GameActor attacker, GameActor defender)
    {
        var multiplier = GameValue.CriticalDamage(attacker.CombatUnit ?? new()) + attacker.owner.OwnStat("CriticalDamage") / 100f;
        return defender.CombatUnit is null ? multiplier : MathF.Max(1f, multiplier - defender.OwnStat("CriticalHitResistance") / 100f);
    }

    /// <param name="defender">Null for an ordinary foe in good health.</param>
    private static float GetContextualDamageMultiplier(DamageSource source, GameActor? defender, ElementalType element)
    {
        var sum = 0f;
        if (defender is not null)
        {
            var isStunnedOrCold = defender.HasStatus("Stun") || defender.HasStatus("Freeze") || defender.HasStatus("Frost");
            AddIf(isStunnedOrCold || HasAnyDebuff(defender), "DamageAgainstDebuff");
            AddIf(isStunnedOrCold, "DamageAgainstStun");
        }

        AddIf(source.IsPhysical(element), "PhysicalDamage");
        if (!source.IsDamageOverTime && source.Striker != Striker.HeroSkill) // those have their element in the base damage
        {
            AddIf(element == ElementalType.Lightning, "LightningDamage");
            AddIf(element == ElementalType.Ice, "IceDamage");
            AddIf(element == ElementalType.Fire, "FireDamage");
        }

        AddIf(source.Striker == Striker.EnemySkill, "SkillDamage");
        AddIf(source.HasMeleeWeapon, "MeleeWeaponDamage");
        AddIf(source.HasRangedWeapon, "RangeWeaponDamage");
        return MathF.Max(0f, 1f + sum / 100f);

        void AddIf(bool applies, string stat) => sum += applies ? source.CombinedStat(stat) : 0f;
    }

    private static bool HasAnyDebuff(GameActor actor)
    {
        foreach (var status in BuffTable.Statuses)
        {
            if (actor.HasStatus(status))
                return true;
        }

        return false;
    }

    /// <summary>Being lower divides, so that the two sides of a gap cancel out.</summary>
    private static float GetLevelMultiplier(GameActor attacker, GameActor defender)
    {
        var fighter = attacker.owner.OrNull() ?? attacker;
        var level = fighter is HeroBase ? PartySaveData.PlayerLevel : fighter.level;
        var lead = Math.Clamp(level - defender.level, -LevelsThatCount, LevelsThatCount) * DamagePerLevel;
        return lead >= 0f ? 1f + lead : 1f / (1f - lead);
    }

    private static float GetElementalResistanceMultiplier(GameActor defender, ElementalType element)
    {
        if (element is ElementalType.None or ElementalType.Physical)
            return 1f;

        var resistance = defender.OwnStat("ElementalResistance") + (element == ElementalType.Fire ? defender.OwnStat("FireResistance") : 0f);
        return MathF.Max(0f, 1f - resistance / 100f);
    }

    private static float GetEliteMultiplier(GameActor attacker, GameActor defender)
    {
        if (!defender.IsEliteOrBoss)
            return 1f;

        var bonus = MathF.Max(attacker.OwnStat("EliteDamage"), attacker.owner.OwnStat("EliteDamage"));
        return bonus > 0f ? 1f + bonus / 100f : 1f;
    }
}
