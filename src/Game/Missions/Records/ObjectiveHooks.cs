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

namespace Velmoor.Game.Missions.Records;

/// <summary>Which event of the game counts for which objective, and by how much.</summary>
internal sealed class ObjectiveHooks(MissionSaveData mission)
{
    private const int TrainingDummyId = 1000;

    private static AreaData? CurrentArea => LevelManager.Instance?.CurrentAreaData;

    public void Attach(MissionObjective objective)
    {
        switch (objective)
        {
            case MissionObjective.DefeatEnemy:
                Enemy.OnEnemyKilled += CheckEnemyKilled;
                break;
            case MissionObjective.DefeatSpecificEnemy:
                Enemy.OnEnemyKilled += CheckSpecificEnemyKilled;
                break;
            case MissionObjective.FindNPC:
                NPC.OnNpcMissionTriggered += CheckNpcAvailable;
                break;
            case MissionObjective.ReachArea:
                LevelManager.OnDungeonCreated += CheckAreaReached;
                break;
            case MissionObjective.ReachWaystone:
                PartySaveData.OnWaystoneReached += CheckAreaReached;
                break;
            case MissionObjective.ReturnToHome:
                LevelManager.OnDungeonCreated += CheckHomeReached;
                CheckHomeReached();
                break;
            case MissionObjective.CollectGold:
                ItemSystem.OnGoldCollected += CheckGoldCollected;
                break;
            case MissionObjective.CollectRaw:
                ItemSystem.OnItemCollected += CheckItemCollected;
                break;
            case MissionObjective.UpgradeSpecificStat:
                UpgradeSaveData.OnUpgradeLevelUp += mission.CheckUpgradeLevelUp;
                break;
            case MissionObjective.UnlockGate:
                GateSave.OnGateUnlocked += CheckGateUnlocked;
                break;
            case MissionObjective.OpenAnyChest:
                LuckyChestView.OnChestOpened += CountOne;
                break;
            case MissionObjective.CraftAnyItem:
                CraftingPanel.OnItemCrafted += CountOne;
                UniqueEquipmentMergeView.OnItemMerged += CountOne;
                break;
        }
    }

    public void DetachAll()
    {
        Enemy.OnEnemyKilled -= CheckEnemyKilled;
        Enemy.OnEnemyKilled -= CheckSpecificEnemyKilled;
        NPC.OnNpcMissionTriggered -= CheckNpcAvailable;
        LevelManager.OnDungeonCreated -= CheckAreaReached;
        PartySaveData.OnWaystoneReached -= CheckAreaReached;
        LevelManager.OnDungeonCreated -= CheckHomeReached;
        ItemSystem.OnGoldCollected -= CheckGoldCollected;
        ItemSystem.OnItemCollected -= CheckItemCollected;
        UpgradeSaveData.OnUpgradeLevelUp -= mission.CheckUpgradeLevelUp;
        GateSave.OnGateUnlocked -= CheckGateUnlocked;
        LuckyChestView.OnChestOpened -= CountOne;
        CraftingPanel.OnItemCrafted -= CountOne;
        UniqueEquipmentMergeView.OnItemMerged -= CountOne;
    }

    private void CheckEnemyKilled(Enemy enemy)
    {
        var place = mission.GetMissionData()?.DataID;
        if (enemy.CharacterData is { ID: not TrainingDummyId } && (string.IsNullOrEmpty(place) || place == CurrentArea?.Key))
            CountOne();
    }

    private void CheckSpecificEnemyKilled(Enemy enemy)
    {
        if (enemy.CharacterData is { } row && row.Key == mission.GetMissionData()?.DataID)
            CountOne();
    }

    private void CheckNpcAvailable(NPC npc) => ReachIf(npc.MatchesMissionNpcName(mission.GetMissionData()?.DataID));

    private void CheckAreaReached() => ReachIf(CurrentArea is { } area && area.Key == mission.GetMissionData()?.DataID);

    private void CheckHomeReached() => ReachIf(CurrentArea is { HaveWaystone: true });

    private void CheckGoldCollected(int amount) => mission.AddMissionValue(amount);

    private void CheckItemCollected(ItemType kind, int amount)
    {
        if (kind == ItemType.RawItem)
            mission.AddMissionValue(amount);
    }

    private void CheckGateUnlocked(GateSave gate) =>
        ReachIf(mission.GetMissionData() is { } row && row.TryGetGateID(out var id) && gate.GateID == id && CurrentArea?.Key == row.AreaKey);

    private void CountOne() => mission.AddMissionValue(1);

    private void ReachIf(bool isMet)
    {
        if (isMet)
            mission.SetToObjectiveReached();
    }
}
