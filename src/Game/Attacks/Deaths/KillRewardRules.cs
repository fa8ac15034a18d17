namespace Velmoor.Game.Attacks.Deaths;

/// <summary>What a kill is worth, and how its gold is split into coins.</summary>
public static class KillRewardRules
{
    private static readonly float[] RawItemChanceByRarity = [0.07f, 0.02f, 0.8f, 0.1f, 0.8f, 0.001f];

    /// <summary>However weak the foe is, it gives 3 %; however strong, at most twice its worth.</summary>
    public static int GetExperience(int partyLevel, int enemyLevel, int bioMass, float experienceGainPercent)
    {
        var lead = partyLevel - enemyLevel;
        var levelFactor = Math.Clamp(lead >= 0 ? 1f - 0.03f * lead : 1f + 0.05f * -lead, 0.03f, 2f);
        var worth = 2L * bioMass * (1L + enemyLevel);
        return (int)MathF.Ceiling(levelFactor * worth * MathF.Max(0f, 1f + experienceGainPercent / 100f));
    }

    /// <summary>Halves round up, and no bonus takes gold away.</summary>
    public static int ApplyGoldBonus(int gold, float bonusPercent) =>
        gold < 1 ? gold : (int)Math.Round(gold * (double)MathF.Max(1f, 1f + bonusPercent / 100f), MidpointRounding.AwayFromZero);

    /// <summary>As many as it takes to pay the sum in hundreds, tens and ones.</summary>
    public static int CountSmallCoins(int gold, int most) => Math.Min(most, gold / 100 + gold % 100 / 10 + gold % 10);

    /// <summary>The first coins carry the remainder, so that all add up to the gold.</summary>
    public static int GetCoinValue(int gold, int coins, int index) => gold / coins + (index < gold % coins ? 1 : 0);

    public static float GetRawItemChance(int rarity, float multiplier) =>
        rarity >= 0 && rarity < RawItemChanceByRarity.Length ? MathF.Min(RawItemChanceByRarity[rarity] * multiplier, 1f) : 0f;
}
