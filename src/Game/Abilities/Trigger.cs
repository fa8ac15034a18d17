/*
 * Numbers game events from 0 to 25 without gaps. They aren't bit flags, so one value names one
 * event, and anything that stores the number depends on it staying the same.
 */
namespace Velmoor.Game.Abilities;

/// <summary>What starts or ends an ability of the older form.</summary>
public enum Trigger
{
    /// <summary>
    /// Also what an unset field holds, since enums start at 0.
    /// </summary>
    None = 0,
    OnAbilityInit = 1,
    OnDoAbility = 2,
    OnTick = 3,
    OnDamageTaken = 4,
    OnDoAttack = 5,
    OnBeforeAttackMessageCreated = 6,
    OnAttackBeforeHit = 7,
    OnAttackAfterHit = 8,
    OnEliteKilled = 9,
    OnKillTarget = 10,
    OnAbilityGiven = 11,
    OnGivenAbilityRemoved = 12,
    OnDestroy = 13,
    OnDurationExpired = 14,
    OnDodged = 15,
    OnConditionPass = 16,
    OnConditionFail = 17,
    OnBlock = 18,
    OnDeath = 19,
    OnHealthReachesZero = 20,
    OnHealExcludeLifeLeech = 21,
    OnGoldPickUp = 22,
    OnStartMoving = 23,
    OnStartStanding = 24,
    OnAttackPiercedTarget = 25,
}
