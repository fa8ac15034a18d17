using Velmoor.Game.Actors;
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
            IsEliteEnough(data, context) && (data.DataID.Length == 0 || (context is Enemy enemy && IsNamedBy(data, enemy))),
        MissionObjective.FindNPC =>
            string.IsNullOrWhiteSpace(data.DataID) || (context is NPC person && person.MatchesMissionNpcName(data.DataID)),
        MissionObjective.ReachArea => IsIn(string.IsNullOrWhiteSpace(data.DataID) ? data.AreaKey : data.DataID),
        MissionObjective.ReturnToHome => CurrentArea is { HaveWaystone: true },
        MissionObjective.CollectGold or MissionObjective.CollectRaw => data.TargetValue < 1 || context as int? >= data.TargetValue,
        MissionObjective.UpgradeSpecificStat =>
            data.DataID.Length == 0 || (context is UpgradeSaveData upgrade && IsID(data.DataID, upgrade.ID)),
        MissionObjective.UnlockGate => data.DataID.Length == 0 || (context is GateSave gate && IsID(data.DataID, gate.GateID)),
        MissionObjective.LoginGame =>
            PlayerSaveData.GetPlayerSaveData() is { } player
            && IsLoginObjectiveEligible(data, player.PreviousOnline, PopupBundleManager.ResolveProactivePopupTimestamp()),
        MissionObjective.PlayerDie =>
            data.TargetValue < 1 || (context as int? ?? PlayerSaveData.GetPlayerSaveData()?.TotalDeathCount) == data.TargetValue,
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

    private static bool IsEliteEnough(PopupBundleData data, object? context) =>
        !data.RequireEliteEnemy || context is Enemy { IsEliteOrBoss: true };

    private static bool IsNamedBy(PopupBundleData data, Enemy enemy)
    {
        if (enemy.CharacterData is { } foe)
            return foe.Key.Equals(data.DataID, StringComparison.OrdinalIgnoreCase) || IsID(data.DataID, foe.ID);

        Log.Info($"[PopupBundleManager] Enemy has no CharacterData for bundle {data.Key}");
        return false;
    }

    private static bool IsID(string dataID, int id) => int.TryParse(dataID, out var named) && named == id;

    private static bool IsIn(string areaKey) => areaKey.Length == 0 || areaKey.Equals(CurrentArea?.Key, StringComparison.OrdinalIgnoreCase);
}
