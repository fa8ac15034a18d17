/*
 * Ties one mission to the static game event that its objective depends on. Attach picks the event
 * by objective, subscribes a handler and keeps the matching unsubscribe in _detach. The handlers
 * compare the event with the mission's row, then end in Count, which adds to the progress, or in
 * ReachIf, which marks the objective as reached; both act only in a tier that counts. Stat
 * upgrades go straight to the mission's own check instead. Call DetachAll before attaching again,
 * since Attach overwrites _detach and the earlier subscription could no longer be removed.
 */
using Velmoor.Game.Actors;
using Velmoor.Game.Gear.Merging;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Crafting;
using Velmoor.Game.Items.RewardViews;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Missions.Npcs;
using Velmoor.Game.Missions.Tutorial;

namespace Velmoor.Game.Missions.Records;

/// <summary>Which event of the game counts for which objective, and by how much.</summary>
internal sealed class ObjectiveHooks(MissionSaveData mission)
{
    /// <summary>
    /// A kill of the character with this ID never adds to a mission for any foes; missions for a
    /// specific foe don't test it.
    /// </summary>
    private const int TrainingDummyId = 1000;

    /// <summary>
    /// Null while nothing is listened to. For CraftAnyItem it combines two unsubscribes, and one
    /// call runs both.
    /// </summary>
    private Action? _detach;

    private static AreaData? CurrentArea => LevelManager.Instance?.CurrentAreaData;

    /// <summary>
    /// Without a mission row the comparison is null == true, which is false, so nothing counts.
    /// </summary>
    private bool CountsHere => mission.GetMissionData()?.CountsInCurrentTier() == true;

    /// <summary>"Try the new skill" and "break in the new equipment" begin once the player has them.</summary>
    private bool WaitsForShop => mission is MainMissionSaveData && ShopTour.IsAnyDue(mission.ID);

    /// <summary>
    /// An objective that isn't listed leaves _detach null: no event here moves it on.
    /// </summary>
    public void Attach(MissionObjective objective) => _detach = objective switch
    {
        MissionObjective.DefeatEnemy =>
            Listen<Action<Enemy>>(call => Enemy.OnEnemyKilled += call, call => Enemy.OnEnemyKilled -= call, CheckEnemyKilled),
        MissionObjective.DefeatSpecificEnemy =>
            Listen<Action<Enemy>>(call => Enemy.OnEnemyKilled += call, call => Enemy.OnEnemyKilled -= call, CheckSpecificEnemyKilled),
        MissionObjective.FindNPC =>
            Listen<Action<NPC>>(call => NPC.OnNpcMissionTriggered += call, call => NPC.OnNpcMissionTriggered -= call, CheckNpcAvailable),
        MissionObjective.ReachArea =>
            Listen<Action>(call => LevelManager.OnDungeonCreated += call, call => LevelManager.OnDungeonCreated -= call, CheckAreaReached),
        MissionObjective.ReachWaystone =>
            Listen<Action>(call => PartySaveData.OnWaystoneReached += call, call => PartySaveData.OnWaystoneReached -= call, CheckAreaReached),
        MissionObjective.ReturnToHome =>
            Listen<Action>(call => LevelManager.OnDungeonCreated += call, call => LevelManager.OnDungeonCreated -= call, CheckHomeReached),
        MissionObjective.CollectGold =>
            Listen<Action<int>>(call => ItemSystem.OnGoldCollected += call, call => ItemSystem.OnGoldCollected -= call, CheckGoldCollected),
        MissionObjective.CollectRaw =>
            Listen<Action<ItemType, int>>(call => ItemSystem.OnItemCollected += call, call => ItemSystem.OnItemCollected -= call, CheckItemCollected),
        MissionObjective.UpgradeSpecificStat => Listen<Action<UpgradeSaveData>>(
            call => UpgradeSaveData.OnUpgradeLevelUp += call, call => UpgradeSaveData.OnUpgradeLevelUp -= call, mission.CheckUpgradeLevelUp),
        MissionObjective.UnlockGate =>
            Listen<Action<GateSave>>(call => GateSave.OnGateUnlocked += call, call => GateSave.OnGateUnlocked -= call, CheckGateUnlocked),
        MissionObjective.OpenAnyChest =>
            Listen<Action>(call => LuckyChestView.OnChestOpened += call, call => LuckyChestView.OnChestOpened -= call, CountOne),
        MissionObjective.CraftAnyItem =>
            Listen<Action>(call => CraftingPanel.OnItemCrafted += call, call => CraftingPanel.OnItemCrafted -= call, CountOne)
            + Listen<Action>(call => UniqueEquipmentMergeView.OnItemMerged += call, call => UniqueEquipmentMergeView.OnItemMerged -= call, CountOne),
        _ => null,
    };

    /// <summary>
    /// Clearing the field makes a second call harmless.
    /// </summary>
    public void DetachAll()
    {
        _detach?.Invoke();
        _detach = null;
    }

    /// <summary>Asks for both at once: an objective that went on listening would complete the next mission.</summary>
    private static Action Listen<T>(Action<T> attach, Action<T> detach, T call)
    {
        attach(call);
        return () => detach(call);
    }

    private void CheckEnemyKilled(Enemy enemy)
    {
        // A mission without a place counts kills everywhere; one that names an area needs the
        // current area's key to be the same. A foe without character data fails the pattern and
        // isn't counted.
        var place = mission.GetMissionData()?.DataID;
        if (enemy.CharacterData is { ID: not TrainingDummyId } && (string.IsNullOrEmpty(place) || place == CurrentArea?.Key) && !WaitsForShop)
            CountOne();
    }

    private void CheckSpecificEnemyKilled(Enemy enemy)
    {
        // The pattern rules out a foe without data first, as otherwise a null key would equal the
        // null DataID of a missing mission row.
        if (enemy.CharacterData is { } row && row.Key == mission.GetMissionData()?.DataID)
            CountOne();
    }

    private void CheckNpcAvailable(NPC npc) => ReachIf(npc.MatchesMissionNpcName(mission.GetMissionData()?.DataID));

    /// <summary>
    /// Serves both a newly created dungeon and a reached waystone. Without a current area it is
    /// never met.
    /// </summary>
    private void CheckAreaReached() => ReachIf(CurrentArea is { } area && area.Key == mission.GetMissionData()?.DataID);

    private void CheckHomeReached() => ReachIf(CurrentArea is { HaveWaystone: true });

    private void CheckGoldCollected(int amount) => Count(amount);

    private void CheckItemCollected(ItemType kind, int amount)
    {
        if (kind == ItemType.RawItem)
            Count(amount);
    }

    /// <summary>
    /// The gate's number alone isn't enough: the player must also be in the area that the mission's
    /// row names. A DataID that isn't a number matches no gate.
    /// </summary>
    private void CheckGateUnlocked(GateSave gate) =>
        ReachIf(mission.GetMissionData() is { } row && row.TryGetGateID(out var id) && gate.GateID == id && CurrentArea?.Key == row.AreaKey);

    private void CountOne() => Count(1);

    private void Count(int amount)
    {
        if (CountsHere)
            mission.AddMissionValue(amount);
    }

    /// <summary>
    /// Skips the count and marks the objective as reached at once, for goals that are either met or
    /// not.
    /// </summary>
    private void ReachIf(bool isMet)
    {
        if (isMet && CountsHere)
            mission.SetToObjectiveReached();
    }
}
