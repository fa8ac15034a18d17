using Velmoor.Game.Missions.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Startup.Entry;
using Velmoor.Game.Startup.Records;

namespace Velmoor.Game.DevTools.WaysIn;

/// <summary>Writes the records of a player who has just come to a main mission.</summary>
internal static class AccountAtMission
{
    public static void Write(int missionID)
    {
        var player = PlayerSaveData.NewSave();
        player.HasCompletedInitialCampSelection = true;
        SaveHandler.Set(player);
        NewSave.CreateNewSave();
        var mission = MainMissionSaveData.GetSave()!;
        mission.ID = mission.LastObservedStartedMissionId = missionID;
        SaveHandler.Set(mission);
        MissionScreens.HearDialoguesUpTo(missionID);
        // TODO(CampCombatFeature): make the player a member of the red camp for this season, so that no choice is asked for
    }
}
