using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Save;

namespace Velmoor.Game.Levels;

/// <summary>Which tiers are open, which waystones were reached in each, and what the tier that is played changes.</summary>
public static class DifficultySystem
{
    public const int LastTier = 2;

    /// <summary>Its waystone can be travelled to in every open tier.</summary>
    [KeyOf(typeof(AreaData))] public const string FirstWaystoneAreaKey = "Area0";

    private static readonly DifficultyData Neutral = new();

    /// <summary>A waystone was recorded, which may have opened a tier.</summary>
    [field: ThreadStatic]
    public static event Action? AvailabilityChanged;

    /// <summary>The tier that is played; the first while no level is.</summary>
    public static int CurrentTier => LevelManager.Instance?.CurrentTier ?? 0;

    /// <summary>The row of the tier that is played. A tier without a row changes nothing.</summary>
    public static DifficultyData Current => GetDefinition(CurrentTier) ?? Neutral;

    public static DifficultyData? GetDefinition(int tier) =>
        GameDataManager.IsInitialized ? GameDataManager.Instance.GetGameDataWithID<DifficultyData>(tier) : null;

    public static string GetDisplayName(int tier) => GetDefinition(tier)?.Key is { } key && !string.IsNullOrWhiteSpace(key)
        ? key
        : tier switch { 1 => "Nightmare", 2 => "Hell", _ => "Normal" };

    public static int ApplyEnemyLevel(int baseLevel) => baseLevel + Math.Max(0, Current.EnemyLevelBonus);

    public static float ApplyItemDropBonus(float multiplier) =>
        MathF.Max(0f, multiplier) + MathF.Max(0f, Current.ItemDropRateBonusPercent) / 100f;

    /// <param name="tier">Null for the one that is played.</param>
    public static int ApplyGateGoldCost(int baseCost, int? tier = null) =>
        (int)Math.Min(int.MaxValue, (long)Math.Max(0, baseCost) + Math.Max(0, (GetDefinition(tier ?? CurrentTier) ?? Neutral).GateGoldCostBonus));

    public static bool IsUnlocked(int tier) => tier switch
    {
        0 => true,
        < 0 or > LastTier => false,
        _ => SaveHandler.IsInitialized && IsUnlocked(tier - 1) && MeetsUnlock(GetDefinition(tier), HasReachedWaystone),
    };

    /// <param name="reachedWaystone">Tells whether an area's waystone was reached in a tier.</param>
    public static bool MeetsUnlock(DifficultyData? definition, Func<int, string, bool> reachedWaystone) => definition switch
    {
        null or { ID: < 0 or > LastTier } => false,
        { ID: 0 } => true,
        { UnlockWaystoneAreaKey: var areaKey } => !string.IsNullOrWhiteSpace(areaKey) && reachedWaystone(definition.ID - 1, areaKey),
    };

    public static bool ShouldShowUnlockNotification(int tier, bool unlocked, bool alreadyShown) =>
        tier is > 0 and <= LastTier && unlocked && !alreadyShown;

    /// <summary>Gives an open tier its first area, so that the world map can show it.</summary>
    public static void EnsureUnlockedTierEntry(int tier)
    {
        if (tier != 0 && IsUnlocked(tier) && AreaData.Find(FirstWaystoneAreaKey) is { HaveWaystone: true } first)
            LevelSaveData.CreateNewSave(tier, first.Act, first.Key);
    }

    public static void RecordWaystone(int tier, int act, string areaKey, Vector3? position = null, int? indexInArea = null)
    {
        var record = LevelSaveData.CreateNewSave(tier, act, areaKey);
        if (record.GetCurrentActSaveData(act)?.GetCurrentAreaSaveData(areaKey) is { } area)
        {
            area.WaystoneReached = true;
            if (indexInArea is { } index)
                area.RecordWaystoneIndex(index);
        }

        record.LastWaystoneAreaKey = areaKey;
        record.HasLastWaystonePosition = position is not null;
        if (position is { } at)
        {
            record.LastWaystonePositionX = at.X;
            record.LastWaystonePositionY = at.Y;
            record.LastWaystonePositionZ = at.Z;
        }

        SaveHandler.Set(record);
        EnsureUnlockedTierEntry(tier + 1);
        AvailabilityChanged?.Invoke();
    }

    public static bool HasReachedWaystone(LevelSaveData? save, string areaKey) => EntriesOf(save, areaKey).Any(area => area.WaystoneReached);

    public static bool HasReachedWaystone(LevelSaveData? save, string areaKey, int indexInArea) =>
        indexInArea >= 0 && EntriesOf(save, areaKey).Any(area => area.ReachedWaystoneIndices.Contains(indexInArea));

    public static bool IsWaystoneAvailable(LevelSaveData? save, string areaKey) =>
        areaKey == FirstWaystoneAreaKey || HasReachedWaystone(save, areaKey);

    public static bool CanTeleportToWaystone(int tier, string areaKey) =>
        IsUnlocked(tier) && IsWaystoneAvailable(LevelSaveData.OfTier(tier), areaKey) && ClosedPlaces.FindReason(areaKey, tier) is null;

    public static AreaData? GetLatestWaystoneArea(LevelSaveData? save) =>
        AreaData.Find(save?.LastWaystoneAreaKey) is { HaveWaystone: true } latest ? latest : AreaData.Find(FirstWaystoneAreaKey);

    public static bool HasEnteredArea(ChapterDifficulty difficulty, string areaKey) =>
        HasEnteredArea(LevelSaveData.OfTier((int)difficulty), difficulty, areaKey);

    public static bool HasEnteredArea(LevelSaveData? save, ChapterDifficulty difficulty, string areaKey) =>
        save?.KEY == LevelSaveData.KeyOf((int)difficulty) && EntriesOf(save, areaKey).Any();

    private static bool HasReachedWaystone(int tier, string areaKey) => HasReachedWaystone(LevelSaveData.OfTier(tier), areaKey)
        || (PartySaveData.GetExistingPartySaveData() is { } party && party.currentTier == tier && party.LastWayStoneLocation == areaKey);

    /// <summary>An area may stand in more than one act of a record.</summary>
    private static IEnumerable<AreaSaveData> EntriesOf(LevelSaveData? save, string areaKey) =>
        save?.ActSaveDatas.Select(act => act.GetCurrentAreaSaveData(areaKey)).OfType<AreaSaveData>() ?? [];
}
