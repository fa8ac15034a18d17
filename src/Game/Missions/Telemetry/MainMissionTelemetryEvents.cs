/*
 * Builds the colon-separated names under which main mission events are sent, and decides by
 * mission id which checkpoints and upgrades are reported. It keeps no state. MainMissionTelemetry
 * asks the predicates first and then builds the names, so a newly tracked mission has to be added
 * to the predicates before any name of it is used.
 */
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Heroes.Rows;

namespace Velmoor.Game.Missions.Telemetry;

/// <summary>The names of the main missions' analytics events, and which missions have detailed ones.</summary>
public static class MainMissionTelemetryEvents
{
    public const int Mission1Id = 1, Mission2Id = 2, Mission8Id = 8, Mission15Id = 15, Mission16Id = 16, Mission17Id = 17, Mission20Id = 20;
    [KeyOf(typeof(UpgradeData))] public const string AttackUpgradeDataKey = "Attack", HealthUpgradeDataKey = "Health", ArmorUpgradeDataKey = "Armor";

    /// <param name="saveEvent">For the twin of an event that is sent from what the save holds, to learn how many live ones get lost.</param>
    public static string GetEventPrefix(bool saveEvent) => saveEvent ? "MainMissionSave" : "MainMission";

    public static string GetStartedEventName(int missionId, bool saveEvent = false) => $"{GetEventPrefix(saveEvent)}:{missionId}:Started";

    public static string GetObjectiveReachedEventName(int missionId, bool saveEvent = false) =>
        $"{GetEventPrefix(saveEvent)}:{missionId}:ObjectiveReached";

    public static string GetCompletedEventName(int missionId, bool saveEvent = false) => $"{GetEventPrefix(saveEvent)}:{missionId}:Completed";

    public static string GetDefeatCheckpointEventName(int missionId, int defeatCount, bool saveEvent = false) =>
        $"{GetEventPrefix(saveEvent)}:{missionId}:KillCheckpoint:{defeatCount}";

    /// <summary>
    /// The loop in ReconcileUpgradeLevelTelemetry starts at level 1, so it does not run into the
    /// exception.
    /// </summary>
    public static string GetUpgradeLevelReachedEventName(int missionId, string upgradeDataKey, int upgradeLevel) => upgradeLevel >= 1
        ? $"MainMission:{missionId}:{upgradeDataKey}LevelReached:{upgradeLevel}"
        : throw new ArgumentOutOfRangeException(nameof(upgradeLevel), "Upgrade level must be positive.");

    /// <summary>
    /// Both parts must match: mission 15 is tracked with Attack or Armor, while mission 2 with
    /// Armor is not.
    /// </summary>
    public static bool IsTrackedUpgradeMission(int missionId, string upgradeDataKey) =>
        (missionId, upgradeDataKey) is (Mission2Id or Mission15Id, AttackUpgradeDataKey) or (Mission8Id or Mission20Id, HealthUpgradeDataKey)
            or (Mission15Id, ArmorUpgradeDataKey); // it asked for Attack once

    /// <summary>
    /// A negative level or target gives 0, and the caller's loop then sends nothing.
    /// </summary>
    public static int GetHighestTrackedUpgradeLevel(int upgradeLevel, int targetLevel) => Math.Max(0, Math.Min(upgradeLevel, targetLevel));

    /// <summary>
    /// Must name each mission that IsDefeatCheckpoint knows, because ObserveProgress gives up on
    /// the others before it looks at their kills.
    /// </summary>
    public static bool TracksDefeatCheckpoints(int missionId) => missionId is Mission1Id or Mission16Id or Mission17Id;

    public static bool IsDefeatCheckpoint(int missionId, int defeatCount) =>
        (missionId, defeatCount) is (Mission1Id, 1 or 4 or 6) or (Mission16Id or Mission17Id, 1 or 3 or 6); // the fights of 16 have become 17

    /// <summary>
    /// The old value is excluded and the new one included, so adjoining updates do not share a
    /// checkpoint: 3 to 4 crosses 4, but 4 to 5 does not.
    /// </summary>
    public static bool DidCrossDefeatCheckpoint(int missionId, int defeatCount, int previousValue, int currentValue) =>
        IsDefeatCheckpoint(missionId, defeatCount) && previousValue < defeatCount && defeatCount <= currentValue;
}
