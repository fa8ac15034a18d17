using Velmoor.Game.Save;

namespace Velmoor.Game.Missions.Records;

/// <summary>Which visitor stands where on one day.</summary>
[SavedIn("DailyStageNpcAssignments")]
public sealed class DailyStageNpcAssignmentSaveData : ISaveDataInstance
{
    private const string RecordKey = "DailyStageNpcAssignments";

    /// <summary>The day in UTC, such as "20260331".</summary>
    public string DateKey = "";

    public List<DailyStageNpcAssignmentEntry> Assignments = [];

    public string KEY { get; set; } = RecordKey;

    /// <summary>Null before the account is loaded. A new record is stored with its first day.</summary>
    public static DailyStageNpcAssignmentSaveData? GetOrCreateSaveData() => SaveHandler.IsInitialized
        ? SaveHandler.GetWithKey<DailyStageNpcAssignmentSaveData>(RecordKey) ?? new DailyStageNpcAssignmentSaveData()
        : null;
}

/// <summary>The visitor that was drawn for one slot.</summary>
public sealed record DailyStageNpcAssignmentEntry
{
    public string AreaKey = "";
    public string LocationKey = "";
    public string SlotID = "";
    public string PrefabKey = "";

    /// <summary>Under this the visitor's task is saved, so that it is new each day.</summary>
    public string DailySubmissionID = "";

    public bool IsAt(string areaKey, string locationKey) =>
        AreaKey.Equals(areaKey, StringComparison.OrdinalIgnoreCase) && LocationKey.Equals(locationKey, StringComparison.OrdinalIgnoreCase);
}
