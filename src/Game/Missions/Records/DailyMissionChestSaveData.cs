using Velmoor.Game.Save;

namespace Velmoor.Game.Missions.Records;

/// <summary>A daily chest that the player has earned today. Its KEY is the chest's ID.</summary>
[SavedIn("DailyMissionChestSaves")]
public sealed class DailyMissionChestSaveData : ISaveDataInstance
{
    public int ID;
    public bool Claimed;

    public string KEY { get; set; } = "";

    public void SetToClaimed()
    {
        Claimed = true;
        SaveHandler.Set(this);
    }
}
