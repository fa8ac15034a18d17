/*
 * Gives each trigger an explicit number, from 0 for none to 25, so reordering the names changes no
 * value; a new one needs an unused number, since the compiler accepts two names with the same
 * value.
 */
namespace QV.ActorEvents;

/// <summary>The moments of an actor's life by number.</summary>
public enum GameActorTrigger
{
    None = 0,
    OnAbilityInit = 1,
    OnDoAbility = 2,
    OnTick = 3,
    OnDamageTaken = 4,
    OnDoAttack = 5,
    OnBeforeAttackMessageCreated = 6,
    OnAttackBeforeHit = 7,
    OnAttackAfterHit = 8,
    OnAttackAfterHitSuccess = 9,
    OnEliteKilled = 10,
    OnKillTarget = 11,
    OnAbilityGiven = 12,
    OnGivenAbilityRemoved = 13,
    OnTeardown = 14,
    OnDurationExpired = 15,
    OnDodged = 16,
    OnConditionPass = 17,
    OnConditionFail = 18,
    OnBlock = 19,
    OnDeath = 20,
    OnHealthReachesZero = 21,
    OnGoldPickUp = 22,
    OnStartMoving = 23,
    OnStartStanding = 24,
    OnAttackPiercedTarget = 25,
}
