using Velmoor.Engine.Assets;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Levels;

/// <summary>What foes pay by their rank, and what request boards may ask of their materials.</summary>
public sealed record EnemyRewardBalanceSettings
{
    /// <summary>The game's settings; the values below when it ships none.</summary>
    public static EnemyRewardBalanceSettings Instance => Assets.Load<EnemyRewardBalanceSettings>("EnemyRewardBalanceSettings") ?? new();

    public float NormalGoldMultiplier { get; init; } = 1f;
    public float EliteGoldMultiplier { get; init; } = 2f;
    public float BossGoldMultiplier { get; init; } = 4f;

    // Percent that a material drops twice, by tier and then by rank. Elites and bosses are special.
    public float NormalNormalDoubleChance { get; init; }
    public float NightmareNormalDoubleChance { get; init; } = 7f;
    public float HellNormalDoubleChance { get; init; } = 15f;
    public float NormalSpecialDoubleChance { get; init; }
    public float NightmareSpecialDoubleChance { get; init; } = 30f;
    public float HellSpecialDoubleChance { get; init; } = 60f;

    public bool ExcludeBossMaterialCosts { get; init; } = true;
    public int MaxEliteMaterialCost { get; init => field = Math.Max(1, value); } = 1;
    public int MinimumRegularMaterialRequests { get; init => field = Math.Clamp(value, 0, 4); } = 3;

    public int GetGoldAmount(int baseGold, EnemyType type)
    {
        var multiplier = type switch
        {
            EnemyType.Boss => BossGoldMultiplier,
            EnemyType.MidBoss => EliteGoldMultiplier,
            _ => NormalGoldMultiplier,
        };
        var gold = (double)MathF.Max(0f, multiplier) * Math.Max(0, baseGold); // a float would lose whole coins of large amounts
        return (int)Math.Min(int.MaxValue, Math.Round(gold, MidpointRounding.ToEven));
    }

    /// <summary>From 0 to 1.</summary>
    public float GetDoubleMaterialChance(int tier, EnemyType type)
    {
        var isSpecial = type is EnemyType.Boss or EnemyType.MidBoss;
        var percent = tier switch
        {
            1 => isSpecial ? NightmareSpecialDoubleChance : NightmareNormalDoubleChance,
            2 => isSpecial ? HellSpecialDoubleChance : HellNormalDoubleChance,
            _ => isSpecial ? NormalSpecialDoubleChance : NormalNormalDoubleChance,
        };
        return Math.Clamp(percent / 100f, 0f, 1f);
    }

    /// <param name="unitRoll">From 0 to 1.</param>
    public int GetMaterialDropAmount(int tier, EnemyType type, float unitRoll)
    {
        var chance = GetDoubleMaterialChance(tier, type);
        return chance > 0f && (unitRoll < chance || chance >= 1f) ? 2 : 1;
    }
}
