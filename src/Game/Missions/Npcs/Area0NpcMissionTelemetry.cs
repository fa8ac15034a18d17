using Velmoor.Game.Analytics;
using Velmoor.Game.Levels;

namespace Velmoor.Game.Missions.Npcs;

/// <summary>Reports that a player has helped one of the two people in the first village who ask for it.</summary>
public static class Area0NpcMissionTelemetry
{
    public static bool TryGetCompletedEventName(string? areaKey, string? rewardKey, out string eventName)
    {
        eventName = (areaKey, rewardKey) switch
        {
            ("Area0", "NPC_MainAdventure") => "NPCMission:Area0:NPC_MysteryMerchant_NewBies:Completed",
            ("Area0", "NPC_MainAdventure3") => "NPCMission:Area0:NPCBattle_AdventureElf1:Completed",
            _ => "",
        };
        return eventName.Length > 0;
    }

    public static void TrackCompleted(string? rewardKey)
    {
        if (TryGetCompletedEventName(LevelManager.Instance?.CurrentAreaData?.Key, rewardKey, out var eventName))
            GameAnalyticEventHandler.SendDesignEvent(eventName);
    }
}
