using Velmoor.Game.Items;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Props.Waystones;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Missions.Npcs;
using Velmoor.Game.Missions.Rows;

namespace Velmoor.Game.Missions.Records;

/// <summary>How full a mission's bar is.</summary>
public readonly record struct MissionProgress(int Current, int Total)
{
    public float Share => Current / (float)Total;

    public static MissionProgress Of(MissionSaveData save, MissionData row)
    {
        if (row.TryGetGateID(out var gateId))
        {
            var gate = FindGateSave(row.AreaKey, gateId, row.GetTier());
            var isOpen = save.ObjectiveReached || gate is { Unlocked: true };
            return ResolveGateProgress(gate?.AmountDeposited ?? 0, GateData.GetUnlockCost(row.AreaKey, gateId, row.GetTier()), isOpen);
        }

        var target = save.GetEffectiveTargetValue();
        var upgradeLevel = save.FindUpgrade()?.Level ?? -1;
        return ResolveMissionProgress(row.GetMissionObjective(), save.CurrentValue, target, save.ObjectiveReached, upgradeLevel);
    }

    /// <summary>Whether the world is as the mission wants it already, so that no event will ever tell.</summary>
    public static bool IsMetAlready(MissionSaveData save, MissionData row) => row.GetMissionObjective() switch
    {
        MissionObjective.UpgradeSpecificStat => save.FindUpgrade()?.Level >= save.GetEffectiveTargetValue(),
        MissionObjective.UnlockGate => row.TryGetGateID(out var gateId) && FindGateSave(row.AreaKey, gateId, row.GetTier()) is { Unlocked: true },
        _ when !row.CountsInCurrentTier() => false,
        MissionObjective.FindNPC => Scene.InPlay<NPC>().Any(person => person.IsWithHero && person.MatchesMissionNpcName(row.DataID)),
        MissionObjective.ReachArea => IsReachAreaObjectiveMet(row),
        MissionObjective.ReachWaystone => IsReachAreaObjectiveMet(row) && HasTouchedWaystone(row),
        MissionObjective.ReturnToHome => LevelManager.Instance?.CurrentAreaData is { HaveWaystone: true },
        _ => false,
    };

    public static bool IsReachAreaObjectiveMet(MissionData row) => LevelManager.Instance?.CurrentAreaData?.Key == row.DataID;

    /// <summary>A gate's record, in the tier that is played unless another is asked for. The act is the area's own: the hero may be in another one.</summary>
    public static GateSave? FindGateSave(string areaKey, int gateId, int? tier = null) => AreaData.Find(areaKey) is { } area
        ? LevelSaveData.FetchAreaSaveData(tier ?? DifficultySystem.CurrentTier, area.Act, areaKey)?.gateSaves.Find(gate => gate.GateID == gateId)
        : null;

    public static bool UsesCountProgress(MissionObjective objective) => objective
        is MissionObjective.DefeatEnemy or MissionObjective.CollectGold or MissionObjective.CollectRaw or MissionObjective.DefeatSpecificEnemy
        or MissionObjective.UpgradeSpecificStat or MissionObjective.OpenAnyChest or MissionObjective.CraftAnyItem or MissionObjective.LoginGame;

    /// <param name="upgradeLevel">Counts in place of the counter for an upgrade; -1 when it is not known.</param>
    public static MissionProgress ResolveMissionProgress(
        MissionObjective objective, int currentValue, int effectiveTargetValue, bool objectiveReached, int upgradeLevel)
    {
        if (!UsesCountProgress(objective))
            return Clamped(0, 1, objectiveReached);
        var current = objective == MissionObjective.UpgradeSpecificStat && upgradeLevel >= 0 ? upgradeLevel : currentValue;
        return Clamped(current, effectiveTargetValue, objectiveReached);
    }

    public static MissionProgress ResolveGateProgress(int amountDeposited, int unlockCost, bool unlocked) =>
        Clamped(amountDeposited, unlockCost, unlocked);

    public string FormatMissionProgressText(MissionObjective objective) =>
        $"{(objective == MissionObjective.UnlockGate ? CurrencyItem.GoldTag : "")}{Current}/{Total}";

    /// <summary>Once is enough for the story, which sends nobody back to a waystone that he has just passed. A daily one asks for it today.</summary>
    private static bool HasTouchedWaystone(MissionData row) => MainMissionSequence.IsMainMission(row)
        ? DifficultySystem.HasReachedWaystone(LevelSaveData.OfTier(DifficultySystem.CurrentTier), row.DataID)
        : Scene.InPlay<WaystoneSaveTrigger>().Any(static band => band.IsTrigger);

    private static MissionProgress Clamped(int current, int target, bool isDone)
    {
        var total = Math.Max(target, 1);
        return new MissionProgress(isDone ? total : Math.Clamp(current, 0, total), total);
    }
}
