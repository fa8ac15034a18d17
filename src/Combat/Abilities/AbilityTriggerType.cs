namespace QV.Abilities;

/// <summary>The triggers that the framework knows by name.</summary>
public enum AbilityTriggerType
{
    OnAbilityInit = 0,
    OnUpdate = 1,
    OnHit = 2,
    OnAttackAfterHitSuccess = 3,
    OnBeingHit = 4,
    OnKill = 5,
    OnDeath = 6,
    OnSkillUse = 7,
}
