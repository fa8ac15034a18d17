using Velmoor.Game.Missions.Rows;

namespace Velmoor.Game.Missions;

/// <summary>The order of the main missions: by rising ID, without those that are not available.</summary>
public static class MainMissionSequence
{
    private const int EndOfChain = int.MaxValue;

    public static bool IsMainMission(MissionData? row) => row?.GetMissionType() == MissionType.MainMission;

    /// <summary>The first available mission from this ID on; past the end of the chain, an ID without a row.</summary>
    public static int ResolveCurrentMissionId(int missionId, IReadOnlyList<MissionData>? rows)
    {
        int? best = null;
        var end = missionId;
        for (var i = 0; i < rows?.Count; i++)
        {
            var row = rows[i];
            if (row.ID < missionId || row.ID >= best || !IsMainMission(row))
                continue;
            if (row.Available)
                best = row.ID;
            end = Math.Max(end, row.ID + 1);
        }

        return best ?? end;
    }

    public static int GetNextMissionId(int completedMissionId, IReadOnlyList<MissionData>? rows) =>
        completedMissionId == EndOfChain ? EndOfChain : ResolveCurrentMissionId(completedMissionId + 1, rows);

    /// <summary>What a mission unlocks opens as soon as the objective before it is reached, without waiting for the claim.</summary>
    public static int GetObjectiveUnlockMissionId(int currentMissionId, bool objectiveReached, IReadOnlyList<MissionData>? rows) =>
        objectiveReached ? GetNextMissionId(currentMissionId, rows) : currentMissionId;

    public static bool HasReachedMissionForObjectiveUnlock(
        int currentMissionId, bool objectiveReached, int requiredMissionId, IReadOnlyList<MissionData>? rows) =>
        GetObjectiveUnlockMissionId(currentMissionId, objectiveReached, rows) >= requiredMissionId;

    public static bool HasStartedMission(int currentMissionId, int requiredMissionId) => currentMissionId >= requiredMissionId;

    public static bool HasCompletedMissionObjective(int currentMissionId, bool objectiveReached, int requiredCompletedMissionId) =>
        requiredCompletedMissionId < currentMissionId || (requiredCompletedMissionId == currentMissionId && objectiveReached);

    public static bool HasClaimedMissionReward(int currentMissionId, int requiredClaimedMissionId) =>
        requiredClaimedMissionId < currentMissionId;

    /// <summary>The number that players know a mission by, counted from 1.</summary>
    public static int GetDisplayNumber(int missionId, IReadOnlyList<MissionData>? rows) =>
        rows?.Count(row => row.ID <= missionId && row.Available && IsMainMission(row)) ?? missionId + 1;

    /// <param name="boundMissionId">The mission that the player was shown.</param>
    public static bool CanClaimReward(int boundMissionId, int currentMissionId, bool objectiveReached, MissionData? row) =>
        row is { Available: true } && objectiveReached && boundMissionId == currentMissionId && boundMissionId == row.ID;
}
