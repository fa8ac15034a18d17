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

    private Action? _detach;

    private static AreaData? CurrentArea => LevelManager.Instance?.CurrentAreaData;

    public void Attach(MissionObjective objective)
    {
        switch (objective)
        {
            case MissionObjective.DefeatEnemy:
                Enemy.OnEnemyKilled += CheckEnemyKilled;
                _detach += () => Enemy.OnEnemyKilled -= CheckEnemyKilled;
                break;
            case MissionObjective.DefeatSpecificEnemy:
                Enemy.OnEnemyKilled += CheckSpecificEnemyKilled;
                _detach += () => Enemy.OnEnemyKilled -= CheckSpecificEnemyKilled;
                break;
            case MissionObjective.FindNPC:
                NPC.OnNpcMissionTriggered += CheckNpcAvailable;
                _detach += () => NPC.OnNpcMissionTriggered -= CheckNpcAvailable;
                break;
            case MissionObjective.ReachArea:
                LevelManager.OnDungeonCreated += CheckAreaReached;
                _detach += () => LevelManager.OnDungeonCreated -= CheckAreaReached;
                break;
            case MissionObjective.ReachWaystone:
                PartySaveData.OnWaystoneReached += CheckAreaReached;
                _detach += () => PartySaveData.OnWaystoneReached -= CheckAreaReached;
                break;
            case MissionObjective.ReturnToHome:
                LevelManager.OnDungeonCreated += CheckHomeReached;
                _detach += () => LevelManager.OnDungeonCreated -= CheckHomeReached;
                CheckHomeReached();
                break;
            case MissionObjective.CollectGold:
                ItemSystem.OnGoldCollected += CheckGoldCollected;
                _detach += () => ItemSystem.OnGoldCollected -= CheckGoldCollected;
                break;
            case MissionObjective.CollectRaw:
                ItemSystem.OnItemCollected += CheckItemCollected;
                _detach += () => ItemSystem.OnItemCollected -= CheckItemCollected;
                break;
            case MissionObjective.UpgradeSpecificStat:
                UpgradeSaveData.OnUpgradeLevelUp += mission.CheckUpgradeLevelUp;
                _detach += () => UpgradeSaveData.OnUpgradeLevelUp -= mission.CheckUpgradeLevelUp;
                break;
            case MissionObjective.UnlockGate:
                GateSave.OnGateUnlocked += CheckGateUnlocked;
                _detach += () => GateSave.OnGateUnlocked -= CheckGateUnlocked;
                break;
            case MissionObjective.OpenAnyChest:
                LuckyChestView.OnChestOpened += CountOne;
                _detach += () => LuckyChestView.OnChestOpened -= CountOne;
                break;
            case MissionObjective.CraftAnyItem:
                CraftingPanel.OnItemCrafted += CountOne;
                UniqueEquipmentMergeView.OnItemMerged += CountOne;
                _detach += () => CraftingPanel.OnItemCrafted -= CountOne;
                _detach += () => UniqueEquipmentMergeView.OnItemMerged -= CountOne;
                break;
        }
    }

    public void DetachAll()
    {
        _detach?.Invoke();
        _detach = null;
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
