/*
 * Turns the chances of a row into probabilities from 0 to 1, after the multipliers of the caller.
 */
using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;

namespace Velmoor.Game.Items.Rows;

/// <summary>What foes of an area drop besides gold and materials. Chances count in ten thousandths.</summary>
[Table("DropItemsData")]
public sealed class DropItemsData : IGameData
{
    public int ID { get; init; }
    public string Key { get; init; } = "";

    [Within(0, 10000)]
    public int PotionChance { get; init; }

    [Within(0, 10000)]
    public int UpgradeMaterialChance { get; init; }

    /// <summary>
    /// Each multiplier is raised to 0 by itself, since two negative ones would make a positive
    /// product.
    /// </summary>
    public float GetPotionDropProbability(float dropRateMultiplier, float potionDropRateMultiplier) =>
        CalculateDropProbability(PotionChance, MathF.Max(0f, dropRateMultiplier) * MathF.Max(0f, potionDropRateMultiplier));

    public float GetUpgradeMaterialDropProbability(float dropRateMultiplier) =>
        CalculateDropProbability(UpgradeMaterialChance, dropRateMultiplier);

    /// <summary>
    /// 250 with a multiplier of 2 gives 500 / 10000 = 0.05; 6000 with 2 would give 1.2 and ends at
    /// 1.
    /// </summary>
    public static float CalculateDropProbability(int chancePerTenThousand, float multiplier) =>
        Math.Clamp(MathF.Max(0f, multiplier) * Math.Max(0, chancePerTenThousand) / 10000f, 0f, 1f);
}
