namespace Velmoor.Game.Shop;

/// <summary>What a show can give for a while.</summary>
public enum TimeLimitedBuffEffect
{
    None = 0,
    AttackAndMagicAttackBonus = 1,
    AttackSpeedBonus = 2,
    GoldBonus = 3,
    EnemyRespawnTimeReduction = 4,
}
