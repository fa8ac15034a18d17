using Velmoor.Game.Save;

namespace Velmoor.Game.Shop.Passes.Records;

/// <summary>The experience of one pass in one month. A new month has new keys, so it begins at nothing.</summary>
[SavedIn("BattlePassSave")]
public sealed class BattlePassSaveData : ISaveDataInstance
{
    private const string keyRef = "BattlePass"; // also the whole key of the record from before there were seasons
    private const int DefaultBattlepassExperienceNeedPerTier = 50;
    private const int March2026BattlepassExperienceNeedPerTier = 25;

    public string PassKey = BattlePassManager.DefaultPassKey;
    public int BattlePassExperience;

    public string KEY { get; set; } = keyRef;

    private int ExperiencePerTier => GetBattlepassExperienceNeedPerTier(PassKey);

    /// <summary>This season's record of a pass, made when it is first asked for.</summary>
    public static BattlePassSaveData GetBattlePassSaveData(string? passKey)
    {
        passKey = BattlePassManager.NormalizePassKey(passKey);
        var key = BuildSeasonKey(passKey, BattlePassManager.GetTargetDateTimeUtc());
        if (SaveHandler.GetWithKey<BattlePassSaveData>(key) is { } stored)
        {
            if (string.IsNullOrWhiteSpace(stored.PassKey))
                stored.PassKey = passKey;
            return stored;
        }

        var legacy = InheritsLegacySaves(passKey) ? SaveHandler.GetWithKey<BattlePassSaveData>(keyRef) : null;
        var record = new BattlePassSaveData { KEY = key, PassKey = passKey, BattlePassExperience = legacy?.BattlePassExperience ?? 0 };
        SaveHandler.Set(record);
        return record;
    }

    /// <summary>A pass that the operators have switched off fills too.</summary>
    public static void AddExperienceToAllActivePasses(int amount)
    {
        var passKeys = BattlePassManager.GetAvailablePasses().Select(static row => row.Key);
        foreach (var passKey in passKeys.DefaultIfEmpty(BattlePassManager.DefaultPassKey))
            GetBattlePassSaveData(passKey).AddBattlePassExperience(amount);
    }

    public static int GetBattlepassExperienceNeedPerTier(string passKey) =>
        BattlePassManager.IsMainPass(passKey) && BattlePassManager.GetTargetDateTimeUtc() is { Year: 2026, Month: 3 }
            ? March2026BattlepassExperienceNeedPerTier
            : BattlePassManager.GetPassDefinition(passKey)?.GetExperiencePerTier() ?? DefaultBattlepassExperienceNeedPerTier;

    public static string BuildSeasonKey(string passKey, DateTime date) =>
        BattlePassManager.IsMainPass(passKey) ? $"{keyRef}:{SeasonOf(date)}" : $"{keyRef}:{passKey}:{SeasonOf(date)}";

    /// <summary>Counts from 0, and stays at the last while the experience grows on.</summary>
    public int BattlePassTier() => Math.Min(GetRawBattlePassTier(), GetMaxBattlePassRewardTierIndex());

    public int GetRawBattlePassTier() => BattlePassExperience / ExperiencePerTier;

    public int GetMaxBattlePassRewardTierIndex() => BattlePassManager.GetBattlePassRewardTierCount(PassKey) - 1;

    public int GetCurrentBattlepassRankProgress() => Math.Clamp(BattlePassExperience - ExperiencePerTier * BattlePassTier(), 0, ExperiencePerTier);

    public void AddBattlePassExperience(int amount)
    {
        BattlePassExperience += amount;
        SaveHandler.Set(this);
        BattlePassRewardSaveData.CreateNewSave(BattlePassTier(), PassKey);
    }

    public void ResetBattlepassExperience()
    {
        BattlePassExperience = 0;
        SaveHandler.Set(this);
    }

    internal static string SeasonOf(DateTime date) => $"{date.Year:D4}-{date.Month:D2}:{BattlePassManager.BattlePassResetToken}";

    /// <summary>Seasons came in April 2026. In that month the main pass takes over what was kept under the keys before.</summary>
    internal static bool InheritsLegacySaves(string passKey) =>
        BattlePassManager.IsMainPass(passKey) && BattlePassManager.GetTargetDateTimeUtc() is { Year: 2026, Month: 4 };
}
