using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Npcs;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Startup.Records;

namespace Velmoor.Game.Shop.Offers.Rules;

/// <summary>Whether a deed of the right kind is also the one that an offer waits for.</summary>
public static class OfferObjectives
{
    private const float MissionNearCompleteThreshold = 0.8f;

    private static AreaData? CurrentArea => LevelManager.Instance?.CurrentAreaData;

    public static bool IsMet(PopupBundleData data, object? context) => data.Objective switch
    {
        MissionObjective.DefeatEnemy =>
            IsEliteEnough(data, context) && (data.TargetValue < 2 || MainMissionSaveData.GetSave()?.CurrentValue >= data.TargetValue),
        MissionObjective.DefeatSpecificEnemy =>
            IsEliteEnough(data, context) && (data.DataID.Length == 0 || (context is Enemy { CharacterData: { } foe } && IsNamed(foe, data.DataID))),
        MissionObjective.FindNPC => string.IsNullOrWhiteSpace(data.DataID) || (context is NPC person && person.MatchesMissionNpcName(data.DataID)),
        MissionObjective.ReachArea => IsIn(string.IsNullOrWhiteSpace(data.DataID) ? data.AreaKey : data.DataID),
        MissionObjective.ReturnToHome => CurrentArea is { HaveWaystone: true },
        MissionObjective.CollectGold or MissionObjective.CollectRaw => data.TargetValue < 1 || context as int? >= data.TargetValue,
        MissionObjective.UpgradeSpecificStat => data.DataID.Length == 0 || (context is UpgradeSaveData upgrade && $"{upgrade.ID}" == data.DataID),
        MissionObjective.UnlockGate => data.DataID.Length == 0 || (context is GateSave gate && $"{gate.GateID}" == data.DataID),
        MissionObjective.LoginGame =>
            PlayerSaveData.GetPlayerSaveData() is { } player && IsLoginObjectiveEligible(data, player.PreviousOnline, PopupBundleManager.Now),
        MissionObjective.PlayerDie => data.TargetValue < 1 || (context as int? ?? PlayerSaveData.GetPlayerSaveData()?.TotalDeathCount) == data.TargetValue,
        _ => true,
    };

    /// <param name="previousOnline">Below 1 where there was no session before.</param>
    public static bool IsLoginObjectiveEligible(PopupBundleData data, long previousOnline, long now) => data.RequiredOfflineHours switch
    {
        < 0 => previousOnline < 1,
        0 => true,
        var hours => previousOnline > 0 && now - previousOnline >= hours * TimeSpan.MillisecondsPerHour,
    };

    public static bool IsNearComplete(int current, int target) =>
        target > 0 && current < target && current >= MathF.Ceiling(target * MissionNearCompleteThreshold);

    private static bool IsEliteEnough(PopupBundleData data, object? context) => !data.RequireEliteEnemy || context is Enemy { IsEliteOrBoss: true };

    private static bool IsNamed(CharacterData foe, string keyOrID) => foe.Key.Equals(keyOrID, StringComparison.OrdinalIgnoreCase) || $"{foe.ID}" == keyOrID;

    private static bool IsIn(string areaKey) => areaKey.Length == 0 || areaKey.Equals(CurrentArea?.Key, StringComparison.OrdinalIgnoreCase);
}
