/*
 * Answers what the passes offer at a given moment: which run, how many tiers they have, what they
 * feature and whether a reward can be claimed. Everything that depends on the season goes through
 * GetTargetDateTimeUtc, so the date override moves all of it together. The data comes through
 * Tables, which is null before the game data is ready; lookups then give null or empty lists
 * instead of failing. BattlePassFeatureGate is asked for the operators' switches and in turn takes
 * the month and the normalized key from here.
 */
using Velmoor.Engine.Sprites;
using Velmoor.Game.Clock;
using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Shop.Passes.Records;
using Velmoor.Game.Shop.Rows;

namespace Velmoor.Game.Shop.Passes;

/// <summary>The rules of the three passes: which run this month, how long they are, what they feature, and whether a reward waits.</summary>
public static class BattlePassManager
{
    public const string DefaultPassKey = BattlePassRewardsData.MainPass;
    [KeyOf(typeof(BattlePassDefinitionData))] public const string UniversalMaterialPassKey = "UniversalMaterialPass";
    [KeyOf(typeof(BattlePassDefinitionData))] public const string UpgradeMaterialPassKey = "UpgradeMaterialPass";

    /// <summary>Stands in the key of every record, so a new one begins all passes anew.</summary>
    public const string BattlePassResetToken = "apr-2026-reset-1";

    /// <summary>
    /// Used only when a pass has no definition, or while the tables are not ready.
    /// </summary>
    private const int DefaultBattlePassRewardTierCount = 50;
    private const int May2026BattlePassRewardTierCount = 30;

    /// <summary>
    /// Kept per thread, so an override set on one thread is not seen on another.
    /// </summary>
    [ThreadStatic] private static DateTime? _debugTargetDateUtc;

    private static GameDataManager? Tables => GameDataManager.IsInitialized ? GameDataManager.Instance : null;

    /// <summary>The moment whose month is the season.</summary>
    public static DateTime GetTargetDateTimeUtc() =>
        _debugTargetDateUtc ?? (GameTimerManager.LocalTimeTick > 0 ? GameTimerManager.UtcNow : Time.UtcNow);

    /// <summary>
    /// The bare number from 1 to 12, without a year. Whatever has to tell one year from another
    /// needs the whole date, as the tier count does.
    /// </summary>
    public static int GetTargetMonth() => GetTargetDateTimeUtc().Month;

    /// <summary>
    /// Counts to midnight on the first of the next month and cuts off fractions: on 30 April at
    /// 23:59:00 it gives 60. AddMonths carries December over into January of the next year.
    /// </summary>
    public static long GetSecondsToNextMonth()
    {
        var date = GetTargetDateTimeUtc();
        return (long)(new DateTime(date.Year, date.Month, 1).AddMonths(1) - date).TotalSeconds;
    }

    /// <summary>Holds the passes at one day, to look at another season. Null lets them follow the clock again.</summary>
    public static void ApplyTargetDateOverride(DateOnly? day) => _debugTargetDateUtc = day?.ToDateTime(TimeOnly.MinValue, DateTimeKind.Utc);

    /// <summary>
    /// Only blank keys are replaced. Others come back unchanged, with their case and any outer
    /// spaces.
    /// </summary>
    public static string NormalizePassKey(string? passKey) => string.IsNullOrWhiteSpace(passKey) ? DefaultPassKey : passKey;

    /// <summary>
    /// Null and blank count as the main pass too, since they are normalized first.
    /// </summary>
    public static bool IsMainPass(string? passKey) => NormalizePassKey(passKey).Equals(DefaultPassKey, StringComparison.OrdinalIgnoreCase);

    public static BattlePassDefinitionData? GetPassDefinition(string passKey) => Tables?.GetGameDataWithKey<BattlePassDefinitionData>(passKey);

    /// <summary>Those that run this month, whether or not the operators have switched them off.</summary>
    public static List<BattlePassDefinitionData> GetAvailablePasses() =>
        [.. (Tables?.GetAllGameData<BattlePassDefinitionData>() ?? [])
            .Where(static row => row.IsActiveAt(GetTargetDateTimeUtc())).OrderBy(static row => row.ID)];

    /// <summary>
    /// Both have to agree: the operators' switch and the pass's own calendar. The switch comes
    /// first, so a pass that is off costs no walk through the table.
    /// </summary>
    public static bool IsPassAvailable(string passKey) =>
        BattlePassFeatureGate.IsEnabledForPass(passKey)
        && GetAvailablePasses().Exists(row => row.Key.Equals(passKey, StringComparison.OrdinalIgnoreCase));

    public static bool IsAnyResourcePassAvailable() => GetFirstAvailableResourcePassKey() is not null;

    /// <summary>
    /// If both resource passes are available, the universal one wins.
    /// </summary>
    public static string? GetFirstAvailableResourcePassKey() =>
        IsPassAvailable(UniversalMaterialPassKey) ? UniversalMaterialPassKey
        : IsPassAvailable(UpgradeMaterialPassKey) ? UpgradeMaterialPassKey
        : null;

    /// <summary>
    /// For the main pass in May 2026 the fixed 30 goes before the table. Otherwise the definition
    /// decides, and 50 stands in if there is none.
    /// </summary>
    public static int GetBattlePassRewardTierCount(string passKey) =>
        IsMainPass(passKey) && GetTargetDateTimeUtc() is { Year: 2026, Month: 5 }
            ? May2026BattlePassRewardTierCount
            : GetPassDefinition(passKey)?.GetTierCount() ?? DefaultBattlePassRewardTierCount;

    /// <summary>
    /// Tiers count from 0, so a season of 30 has tiers 0 to 29.
    /// </summary>
    public static bool IsRewardTierInCurrentSeason(int tier, string passKey) => tier >= 0 && tier < GetBattlePassRewardTierCount(passKey);

    /// <summary>
    /// Sorts by tier but does not cut at the season's length; GetRewardData does that. Null rows
    /// give an empty sequence.
    /// </summary>
    public static IEnumerable<BattlePassRewardsData> SelectRewardDataForPass(IEnumerable<BattlePassRewardsData>? rows, string passKey) =>
        (rows ?? []).Where(row => row.IsForPass(passKey)).OrderBy(static row => row.GetTier());

    /// <summary>One row for each tier of this season, from the first.</summary>
    public static List<BattlePassRewardsData> GetRewardData(string passKey) =>
        [.. SelectRewardDataForPass(Tables?.GetAllGameData<BattlePassRewardsData>(), passKey)
            .Where(row => IsRewardTierInCurrentSeason(row.GetTier(), passKey))];

    /// <summary>
    /// A tier beyond the season gives null even if the table has a row for it, such as tier 30 of
    /// the main pass in May 2026.
    /// </summary>
    public static BattlePassRewardsData? GetRewardData(string passKey, int tier) =>
        IsRewardTierInCurrentSeason(tier, passKey)
            ? Tables?.GetAllGameData<BattlePassRewardsData>()?.FirstOrDefault(row => row.GetTier() == tier && row.IsForPass(passKey))
            : null;

    /// <summary>The pet or mount of this month, the same every year.</summary>
    public static EquipmentData? GetMonthlyUniqueEquipmentData()
    {
        // Returns without a warning, because tables that are not ready yet say nothing about a gap
        // in the data.
        if (Tables is null)
            return null;

        // The rows are found by ID, which here is the number of the month, so the table needs one
        // row for each of 1 to 12.
        if (Tables.GetGameDataWithID<BattlePassMonthlyUniqueEquipmentData>(GetTargetMonth()) is not { } month)
        {
            Log.Warning($"BattlePass monthly unique equipment data is missing for month '{GetTargetMonth()}'. "
                + "Please sync the battle pass monthly unique equipment sheet data.");
            return null;
        }

        var piece = month.GetUniqueEquipmentData();
        // The gap is only logged and null goes back to the caller, so callers have to be ready for
        // a month without a piece.
        if (piece is null)
        {
            Log.Warning($"BattlePass monthly unique equipment month '{month.ID}' points to missing unique equipment "
                + $"ID '{month.UniqueEquipmentID}'.");
        }

        return piece;
    }

    public static EquipmentData? GetFeaturedUniqueEquipmentData(string passKey) => IsMainPass(passKey) ? GetMonthlyUniqueEquipmentData() : null;

    /// <summary>
    /// A definition can only have come out of Tables, so Tables is not null once one has been
    /// found.
    /// </summary>
    public static RawItemData? GetFeaturedRawItemData(string passKey) =>
        GetPassDefinition(passKey) is { } pass ? Tables!.GetGameDataWithKey<RawItemData>(pass.FeaturedRawItemKey) : null;

    /// <summary>
    /// The month's piece goes first. The raw item steps in for other passes, and for the main pass
    /// when the piece or its icon is missing.
    /// </summary>
    public static Sprite? GetFeaturedRewardSprite(string passKey) =>
        GetFeaturedUniqueEquipmentData(passKey)?.GetIcon() ?? GetFeaturedRawItemData(passKey)?.GetIcon();

    /// <summary>
    /// More than a plain question: the search behind it also asks for a record of the first tier to
    /// be created.
    /// </summary>
    public static bool HasClaimableReward(string passKey) => FindFirstClaimableTier(passKey) is not null;

    /// <summary>Only tiers that were reached have records, so it asks those. The first tier is reached from the start.</summary>
    public static int? FindFirstClaimableTier(string passKey)
    {
        // Stands before the creation of the record, so a pass that is switched off gets none from
        // here.
        if (!BattlePassFeatureGate.IsEnabledForPass(passKey))
            return null;

        // Has to come before the search. Without a record for tier 0 a player who has reached
        // nothing further would have nothing to be found.
        BattlePassRewardSaveData.CreateNewSave(0, passKey);
        return BattlePassRewardSaveData.GetCurrentSeasonSaves(passKey).Find(tier => HasUnclaimedTrack(tier, passKey))?.id;
    }

    /// <summary>Only the main pass counts its third track.</summary>
    private static bool HasUnclaimedTrack(BattlePassRewardSaveData tier, string passKey) =>
        !tier.FreeRewardClaimed || !tier.PremiumRewardClaimed
        || (!tier.SuperRewardClaimed && IsMainPass(passKey) && GetRewardData(DefaultPassKey, tier.id)?.HasSuperReward() == true);
}
