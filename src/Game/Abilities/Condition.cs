namespace Velmoor.Game.Abilities;

/// <summary>What must hold for an ability of the older form, or for a skill.</summary>
public enum Condition
{
    None = 0,
    DistanceTraveled = 1,
    DeltaTime = 2,
    OnUpdate = 3,
    GameActorHasAbility = 4,
    GameActorHasAnyAbility = 5,
    GameActorIsElite = 6,
    RollChance = 7,
    AttackHasTag = 8,
    GameActorCountCheck = 9,
    RollAgainstStats = 10,
    ExecutionCheck = 11,
    IsCriticalHit = 12,
    GameActorHealthRatioGreaterThan = 13,
    GameActorHealthRatioLessThan = 14,
    TargetHealthRatioGreaterThan = 15,
}
