using Velmoor.Game.Actors;
using Velmoor.Game.Attacks.Rows;

namespace Velmoor.Game.Attacks;

/// <summary>The record of one hit. It is passed on, never copied: whoever holds it may keep it and change it.</summary>
public sealed class AttackMessage
{
    private const float ZeroSquared = 1e-10f;

    /// <summary>After all multipliers.</summary>
    public int damage;

    public bool isDodge;
    public bool isCritical;
    public bool isPoison;
    public bool isDamageOverTime;

    /// <summary>Runes and songs ignore such hits, so that none sets itself off.</summary>
    public bool isCoreRuneProc;

    public bool showDamageText = true;
    public bool isCrushingBlow;

    /// <summary>Who is credited with the hit. It may be gone by the time a late projectile lands.</summary>
    public GameActor? attacker;

    public GameActor? defender;
    public GameActor? weapon;

    // Zero means "not recorded"
    public Vector3 defenderPosition;
    public Vector3 attackerPosition;

    /// <summary>Where the hit comes from: the attacker, or the center of a blast.</summary>
    public Vector3 attackPoint;

    /// <summary>Null for the damage of effects, and of some skills and traps.</summary>
    public AttackData? attackData;

    public ElementalType elementalType;

    /// <summary>The projectile that carried the hit, where its maker names one.</summary>
    public Bullet? bullet;

    /// <summary>Damage numbers of one key are added up.</summary>
    public string? combatMessageGroupKey;

    /// <summary>Ties together the hits of one cast or combo; 0 for none.</summary>
    public int combatMessageChainId;

    /// <summary>For the damage of a buff: its status, or else its key.</summary>
    public string? statusEffectKey;

    public static bool IsDamageOverTimeKey(string? key) => key is "Bleed" or "Poison" or "Ignite" or "IgniteDamage";

    public bool UsesDamageOverTimeCombatMessage() => isDamageOverTime || IsDamageOverTimeKey(attackData?.Key);

    /// <summary>Where effects of the hit show: the first position that was recorded.</summary>
    public Vector3 GetImpactPosition(Vector3 receiverPosition) =>
        attackPoint.LengthSquared() >= ZeroSquared ? attackPoint
        : defenderPosition.LengthSquared() >= ZeroSquared ? defenderPosition
        : receiverPosition;
}
