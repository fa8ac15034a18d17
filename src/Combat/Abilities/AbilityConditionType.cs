namespace QV.Abilities;

/// <summary>The conditions that the framework knows by name.</summary>
public enum AbilityConditionType
{
    None = 0,
    DistanceTraveled = 1,
    HPBelowThreshold = 2,
    HPEqualOrAboveThreshold = 3,
    HasStatusEffect = 4,
    DoesNotHaveStatusEffect = 5,
    RandomChance = 6,
    RollAgainstStats = 7,
    AttackHasTag = 8,
    ConsiderAttackHit = 9,
}
