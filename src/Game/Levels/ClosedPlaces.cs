using Velmoor.Game.Data;
using Velmoor.Game.Levels.BossRooms;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Levels;

/// <summary>
/// Whether a place can be entered, for every way there: passages, barriers, portals, rings and the map. A place is an area, or the ring
/// of a boss by the pack that it calls.
/// </summary>
public static class ClosedPlaces
{
    /// <summary>Null for a place that is open; otherwise what to tell the player: it waits for the story, or its boss rests.</summary>
    public static string? FindReason(string place, int tier)
    {
        if (FindQuestBefore(place, tier) is { } quest)
            return Translate.T("HintMessage/UnlockAtQuest", quest);
        var seconds = BossRoomCooldown.GetRemainingSeconds(place, tier);
        return seconds > 0 ? BossRoomCooldown.DescribeWait(seconds) : null;
    }

    /// <summary>The number of the quest that has to be done first; null once the story has come there.</summary>
    public static int? FindQuestBefore(string place, int tier)
    {
        if (MainMissionSaveData.GetSave() is not { } story)
            return null;
        var closed = GameDataManager.Instance.GetAllGameData<ClosedPlaceData>()?.FirstOrDefault(row =>
            row.Place == place && row.CountsIn(tier) && !story.HasCompletedMissionObjective(row.UntilMission));
        return closed is null ? null : MainMissionSequence.GetDisplayNumber(closed.UntilMission, MainMissionSaveData.Rows);
    }

    /// <summary>Whether it has ever been closed, in any difficulty.</summary>
    public static bool IsListed(string place) =>
        GameDataManager.Instance.GetAllGameData<ClosedPlaceData>()?.Any(row => row.Place == place) == true;
}
