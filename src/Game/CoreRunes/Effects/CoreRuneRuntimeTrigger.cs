namespace Velmoor.Game.CoreRunes.Effects;

/// <summary>The moments of a fight that a core can wait for.</summary>
public enum CoreRuneRuntimeTrigger
{
    None = 0,
    AttackBeforeHit = 1,
    AttackHit = 2,
    EliteHit = 3,
    DamageTaken = 4,
    Kill = 5,
    EliteKill = 6,
    Block = 7,
    Dodge = 8,
    Heal = 9,
    ManaGenerated = 10,
    StartMoving = 11,
    StopMoving = 12,
    Dash = 13,
    Warp = 14,
    HealthReachesZero = 15,
    SkillUsed = 16,
    StatusStackChanged = 17,
    StatusTick = 18,
    SummonSpawned = 19,
    SummonHit = 20,
    SummonDied = 21,
}
