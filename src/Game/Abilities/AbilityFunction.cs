/*
 * Gives each action of an older ability a fixed number, so a new one can be added at the end
 * without shifting the others.
 */
namespace Velmoor.Game.Abilities;

/// <summary>What an ability of the older form does.</summary>
public enum AbilityFunction
{
    /// <summary>
    /// The default of the type: a field that nobody sets means no action.
    /// </summary>
    None = 0,
    SetStatModifier = 1,
    SetAnimSpeed = 2,
    SpawnBullet = 3,
    TakeDamage = 4,
    Flee = 5,
    GiveAbility = 6,
    Revive = 7,
    ApplyStatusEffect = 8,
    RestoreHealthByRatio = 9,
    RecoverMana = 10,
    Heal = 11,
    ReduceCooldown = 12,
    EquipmentAction = 13,
    KillGameActor = 14,
    RemoveStatModifier = 15,
    RemoveAnimationSpeedModifier = 16,
    RemoveAbility = 17,
    DestroySpawnedBullet = 18,
    TakeAOEDamageByPercent = 19,
    ApplyStatusEffectNearbyTargets = 20,
    DebugMessage = 21,
    RemoveAbilityFromTarget = 22,
    GrantBuff = 23,
}
