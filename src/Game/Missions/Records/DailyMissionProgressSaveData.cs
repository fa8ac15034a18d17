using Velmoor.Game.Save;

namespace Velmoor.Game.Missions.Records;

/// <summary>What today's claimed missions have added up to. It opens the daily chests.</summary>
[SavedIn("DailyMissionProgressSaves")]
public sealed class DailyMissionProgressSaveData : ISaveDataInstance
{
    private const string RecordKey = "DailyMissionProgress";

    public int DailyExperience;

    public string KEY { get; set; } = RecordKey;

    /// <summary>A new record is stored with its first change.</summary>
    public static DailyMissionProgressSaveData GetDailyMissionProgressSaveData() =>
        SaveHandler.GetWithKey<DailyMissionProgressSaveData>(RecordKey) ?? new DailyMissionProgressSaveData();

    public void AddDailyExperience(int amount)
    {
        DailyExperience += amount;
        SaveHandler.Set(this);
    }

    public void ResetDailyExperience()
    {
        DailyExperience = 0;
        SaveHandler.Set(this);
    }
}
