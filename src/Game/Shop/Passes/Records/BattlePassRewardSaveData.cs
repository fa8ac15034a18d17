using Velmoor.Game.Save;

namespace Velmoor.Game.Shop.Passes.Records;

/// <summary>The three tracks of a pass. All of them belong to every player.</summary>
public enum BattlePassRewardTierType
{
    Freepass = 0,
    PremiumPass = 1,
    SuperPass = 2,
}

/// <summary>Which rewards of one tier of one pass were claimed in one month.</summary>
[SavedIn("BattlePassRewardSaves")]
public sealed class BattlePassRewardSaveData : ISaveDataInstance
{
    public string PassKey = BattlePassManager.DefaultPassKey;
    public bool FreeRewardClaimed;
    public bool PremiumRewardClaimed;
    public bool SuperRewardClaimed;

    public string KEY { get; set; } = "";

    /// <summary>The tier, from 0. It is not stored, but ends the key.</summary>
    public int id => int.TryParse(KEY.AsSpan(KEY.LastIndexOf(':') + 1), out var tier) ? tier : -1;

    /// <summary>Null for a tier that was neither reached nor claimed this season.</summary>
    public static BattlePassRewardSaveData? GetCurrentSave(int id, string passKey) =>
        BattlePassManager.IsRewardTierInCurrentSeason(id, passKey)
            ? SaveHandler.GetWithKey<BattlePassRewardSaveData>(BuildSeasonKey(id, passKey)) ?? TryMigrateLegacyApril2026Save(id, passKey)
            : null;

    /// <summary>Gives the record that is there already, and null for a tier that the season does not have.</summary>
    public static BattlePassRewardSaveData? CreateNewSave(int id, string passKey)
    {
        if (!BattlePassManager.IsRewardTierInCurrentSeason(id, passKey))
            return null;
        if (GetCurrentSave(id, passKey) is { } stored)
            return stored;

        var record = new BattlePassRewardSaveData { KEY = BuildSeasonKey(id, passKey), PassKey = BattlePassManager.NormalizePassKey(passKey) };
        SaveHandler.Set(record);
        return record;
    }

    public static List<BattlePassRewardSaveData> GetCurrentSeasonSaves(string passKey) =>
    [
        .. Enumerable.Range(0, BattlePassManager.GetBattlePassRewardTierCount(passKey))
            .Select(tier => GetCurrentSave(tier, passKey)).OfType<BattlePassRewardSaveData>(),
    ];

    public static string BuildSeasonKey(int id, string passKey)
    {
        var season = BattlePassSaveData.SeasonOf(BattlePassManager.GetTargetDateTimeUtc());
        return BattlePassManager.IsMainPass(passKey) ? $"{season}:{id}" : $"{season}:{passKey}:{id}";
    }

    public ref bool Claimed(BattlePassRewardTierType track) =>
        ref track == BattlePassRewardTierType.Freepass ? ref FreeRewardClaimed
        : ref track == BattlePassRewardTierType.PremiumPass ? ref PremiumRewardClaimed
        : ref SuperRewardClaimed;

    private static BattlePassRewardSaveData? TryMigrateLegacyApril2026Save(int id, string passKey)
    {
        if (!BattlePassSaveData.InheritsLegacySaves(passKey) || SaveHandler.GetWithKey<BattlePassRewardSaveData>($"{id}") is not { } legacy)
            return null;

        var record = new BattlePassRewardSaveData
        {
            KEY = BuildSeasonKey(id, passKey),
            FreeRewardClaimed = legacy.FreeRewardClaimed,
            PremiumRewardClaimed = legacy.PremiumRewardClaimed,
            SuperRewardClaimed = legacy.SuperRewardClaimed,
        };
        SaveHandler.Set(record);
        return record;
    }
}
