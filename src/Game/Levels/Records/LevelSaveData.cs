using Velmoor.Game.Analytics;
using Velmoor.Game.Save;

namespace Velmoor.Game.Levels.Records;

/// <summary>How far the player has come in one tier. Its KEY is the tier's number.</summary>
[SavedIn("LevelSaves")]
public sealed class LevelSaveData : ISaveDataInstance
{
    public string LastWaystoneAreaKey = "";
    public bool DifficultyUnlockPopupShown;
    public bool CoreRuneIntroductionPopupShown;
    public bool CoreRuneIntroductionCompleted;
    public bool FirstNightmareWolfCoreEmbryoDropped;
    public bool HasLastWaystonePosition;
    public float LastWaystonePositionX;
    public float LastWaystonePositionY;
    public float LastWaystonePositionZ;

    /// <summary>In the order in which they were first entered.</summary>
    public List<ActSaveData> ActSaveDatas = [];

    public string KEY { get; set; } = "";

    public Vector3? LastWaystonePosition =>
        HasLastWaystonePosition ? new Vector3(LastWaystonePositionX, LastWaystonePositionY, LastWaystonePositionZ) : null;

    /// <summary>Null until something has happened in the tier.</summary>
    public static LevelSaveData? OfTier(int tier) => SaveHandler.IsInitialized ? SaveHandler.GetWithKey<LevelSaveData>(KeyOf(tier)) : null;

    public static string KeyOf(int tier) => tier.ToString();

    /// <summary>Makes sure that the tier's record holds the area, and stores it.</summary>
    public static LevelSaveData CreateNewSave(int tier, int act, string areaKey)
    {
        if (!HaveArea(tier, act, areaKey))
            GameAnalyticEventHandler.SendDesignEvent($"Tier_{tier}:Act_{act}:Area_{areaKey}");
        return StoreWithArea(tier, act, areaKey);
    }

    /// <summary>As <see cref="CreateNewSave"/>, without telling analytics of a first entry.</summary>
    public static void SetAreaWaypointFound(int tier, int act, string areaKey) => StoreWithArea(tier, act, areaKey);

    public static AreaSaveData? FetchAreaSaveData(int tier, int act, string areaKey) =>
        OfTier(tier)?.GetCurrentActSaveData(act)?.GetCurrentAreaSaveData(areaKey);

    /// <summary>The entry of the area that is played, in the tier that is played. Null where no level runs.</summary>
    public static AreaSaveData? OfCurrentArea() =>
        LevelManager.Instance is { CurrentAreaData: { } area } level ? FetchAreaSaveData(level.CurrentTier, area.Act, area.Key) : null;

    public static bool HaveArea(int tier, int act, string areaKey) => FetchAreaSaveData(tier, act, areaKey) is not null;

    /// <summary>Stores what props have changed in place.</summary>
    public static void SaveAtCurrentTier()
    {
        if (OfTier(DifficultySystem.CurrentTier) is { } record)
            SaveHandler.Set(record);
    }

    public static bool CurrentActHadBeenCleared()
    {
        int? next = LevelManager.Instance?.CurrentAct switch { 0 => 1, 1 => LevelManager.EndGameAct, _ => null };
        return next is { } act && OfTier(DifficultySystem.CurrentTier)?.GetCurrentActSaveData(act) is not null;
    }

    public ActSaveData? GetCurrentActSaveData(int id) => ActSaveDatas.Find(act => act.ActID == id);

    private static LevelSaveData StoreWithArea(int tier, int actID, string areaKey)
    {
        var record = OfTier(tier) ?? new LevelSaveData { KEY = KeyOf(tier) };
        if (record.GetCurrentActSaveData(actID) is not { } act)
        {
            act = new ActSaveData { ActID = actID };
            record.ActSaveDatas.Add(act);
        }

        if (act.GetCurrentAreaSaveData(areaKey) is null)
            act.AreaSaveDatas.Add(new AreaSaveData { Key = areaKey });
        SaveHandler.Set(record);
        return record;
    }
}

/// <summary>The areas that were entered in one act.</summary>
public sealed class ActSaveData
{
    public int ActID;
    public List<AreaSaveData> AreaSaveDatas = [];

    /// <summary>The entry with exactly this key, else one that differs only in case and blanks.</summary>
    public AreaSaveData? GetCurrentAreaSaveData(string? areaKey) => string.IsNullOrWhiteSpace(areaKey)
        ? null
        : AreaSaveDatas.Find(area => area.Key == areaKey)
            ?? AreaSaveDatas.Find(area => area.Key.Trim().Equals(areaKey.Trim(), StringComparison.OrdinalIgnoreCase));
}
