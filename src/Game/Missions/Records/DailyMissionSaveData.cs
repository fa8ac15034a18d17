/*
 * Stores a daily mission's record again after each change to its count, objective or claim.
 */
using Velmoor.Game.Save;

namespace Velmoor.Game.Missions.Records;

/// <summary>One of today's missions. Its KEY is the ID of its row.</summary>
[SavedIn("DailyMissionSave")]
public sealed class DailyMissionSaveData : MissionSaveData
{
    public bool IsClaimable => ObjectiveReached && !Completed;

    public static void CreateNewDailyMissionSave(int id) => SaveHandler.Set(new DailyMissionSaveData { KEY = $"{id}", ID = id });

    public override void AddMissionValue(int amount)
    {
        // Reaching the target in here calls the SetToObjectiveReached override, so the record is
        // then stored twice.
        base.AddMissionValue(amount);
        SaveHandler.Set(this);
    }

    public override void SetToObjectiveReached()
    {
        base.SetToObjectiveReached();
        SaveHandler.Set(this);
    }

    public override void MissionComplete()
    {
        // Turns IsClaimable false while ObjectiveReached stays set.
        Completed = true;
        SaveHandler.Set(this);
    }
}
