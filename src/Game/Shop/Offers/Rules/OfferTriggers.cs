using Velmoor.Engine.Scenes;
using Velmoor.Game.Actors;
using Velmoor.Game.Gear.Merging;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Crafting;
using Velmoor.Game.Items.RewardViews;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Levels.Views;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Npcs;
using Velmoor.Game.Missions.Records;
using static Velmoor.Game.Shop.Offers.PopupBundleContextualCondition;

namespace Velmoor.Game.Shop.Offers.Rules;

/// <summary>Which moment of the game brings which offer. It is switched on once the game has started.</summary>
internal sealed class OfferTriggers : Component
{
    private const int RepeatedDeathMinimumCount = 3;
    private const int RareEquipmentMinimumTier = 3;

    private readonly HashSet<int> _missionNearCompleteTriggeredThisSession = [];
    private int? _pendingRespawnDeathCount;
    private int _respawnDeathsThisSession;

    public required PopupBundleManager Manager { get; init; }

    protected override void OnActivated()
    {
        Enemy.OnEnemyKilled += OfferForKill;
        LuckyChestView.OnChestOpened += OfferForChest;
        ItemSystem.OnGoldCollected += OfferForGold;
        ItemSystem.OnItemCollected += OfferForItem;
        ItemSystem.OnUniqueEquipmentAcquired += OfferForPiece;
        GameOverView.OnGameOverViewRespawnButtonPressed += NoteDeath;
        LevelManager.OnDungeonCreated += OfferForArea;
        NPC.OnNpcMissionTriggered += OfferForPerson;
        PartySaveData.OnWaystoneReached += OfferForWaystone;
        GateSave.OnGateUnlocked += OfferForGate;
        UpgradeSaveData.OnUpgradeLevelUp += OfferForUpgrade;
        CraftingPanel.OnItemCrafted += OfferForCraft;
        UniqueEquipmentMergeView.OnItemMerged += OfferForMerge;
        HeroSaveData.OnHeroUnlocked += OfferForHero;
        MainMissionSaveData.OnMainMissionProgressChanged += TryEvaluateMissionNearComplete;
        MainMissionSaveData.OnMainMissionCompleted += EvaluateCompletedMainMission;
    }

    protected override void OnDeactivated()
    {
        Enemy.OnEnemyKilled -= OfferForKill;
        LuckyChestView.OnChestOpened -= OfferForChest;
        ItemSystem.OnGoldCollected -= OfferForGold;
        ItemSystem.OnItemCollected -= OfferForItem;
        ItemSystem.OnUniqueEquipmentAcquired -= OfferForPiece;
        GameOverView.OnGameOverViewRespawnButtonPressed -= NoteDeath;
        LevelManager.OnDungeonCreated -= OfferForArea;
        NPC.OnNpcMissionTriggered -= OfferForPerson;
        PartySaveData.OnWaystoneReached -= OfferForWaystone;
        GateSave.OnGateUnlocked -= OfferForGate;
        UpgradeSaveData.OnUpgradeLevelUp -= OfferForUpgrade;
        CraftingPanel.OnItemCrafted -= OfferForCraft;
        UniqueEquipmentMergeView.OnItemMerged -= OfferForMerge;
        HeroSaveData.OnHeroUnlocked -= OfferForHero;
        MainMissionSaveData.OnMainMissionProgressChanged -= TryEvaluateMissionNearComplete;
        MainMissionSaveData.OnMainMissionCompleted -= EvaluateCompletedMainMission;
    }

    /// <param name="context">The foe, person, gate, upgrade or number that the deed was about.</param>
    public void EvaluateObjective(MissionObjective objective, object? context = null)
    {
        foreach (var data in Manager.BundleDatas)
        {
            if (data is { RequireChapterWaystone: false, CompletedMainMissionId: < 1 } && data.Objective == objective
                && IsDue(data) && OfferObjectives.IsMet(data, context))
            {
                Manager.Popups.TryPopBundle(data);
            }
        }
    }

    /// <summary>Brings the offers of missions that the player has passed without ever seeing them.</summary>
    public void BackfillCompletedMainMissionBundles()
    {
        foreach (var data in Manager.BundleDatas)
        {
            if (data.CompletedMainMissionId > 0 && data.CompletedMainMissionId < MainMissionSaveData.CurrentMissionId
                && PopupBundleManager.ResolveSaveData(data) is null)
            {
                Manager.Popups.TryPopBundle(data);
            }
        }
    }

    public void TryEvaluateMissionNearComplete()
    {
        if (MainMissionSaveData.GetSave() is { } mission && mission.GetMissionData() is not null
            && OfferObjectives.IsNearComplete(mission.CurrentValue, mission.GetEffectiveTargetValue())
            && _missionNearCompleteTriggeredThisSession.Add(mission.ID))
        {
            Manager.RequestContextualBundle(MissionNearComplete, $"Mission{mission.ID}");
        }
    }

    public void OfferForWeek()
    {
        foreach (var data in Manager.BundleDatas)
        {
            if (data.GetResolvedIAPData()?.GetPurchaseRefreshPeriod() == IAPPurchaseRefreshPeriod.Weekly
                && Array.TrueForAll(data.ContextualConditions, static condition => condition == None) && IsDue(data))
            {
                Manager.Popups.TryPopBundle(data);
            }
        }
    }

    private static bool IsDue(PopupBundleData data) => PopupBundleManager.IsMainMissionRequirementMet(data) && !PopupBundleManager.IsBundleActive(data);

    private void EvaluateCompletedMainMission(int missionId)
    {
        _missionNearCompleteTriggeredThisSession.ExceptWith([missionId, missionId + 1]);
        foreach (var data in Manager.BundleDatas)
        {
            // One that requires a later mission than its own waits for that.
            if (data.CompletedMainMissionId > 0 && missionId == Math.Max(data.CompletedMainMissionId, data.RequiredMainMissionId) && IsDue(data))
                Manager.Popups.TryPopBundle(data);
        }
    }

    private void OfferForKill(Enemy enemy)
    {
        EvaluateObjective(MissionObjective.DefeatEnemy, enemy);
        EvaluateObjective(MissionObjective.DefeatSpecificEnemy, enemy);
    }

    private void OfferForChest() => EvaluateObjective(MissionObjective.OpenAnyChest);

    private void OfferForGold(int amount) => EvaluateObjective(MissionObjective.CollectGold, amount);

    private void OfferForItem(ItemType kind, int amount) =>
        EvaluateObjective(kind == ItemType.RawItem ? MissionObjective.CollectRaw : MissionObjective.CollectGold, amount);

    private void OfferForPiece(UniqueEquipmentSaveData piece, EquipmentData? row)
    {
        if (piece.Tier >= RareEquipmentMinimumTier)
            Manager.RequestContextualBundle(RareEquipmentAcquired, row is null ? $"Tier{piece.Tier}" : $"Tier{piece.Tier}_{row.ID}");
    }

    /// <summary>Its offer waits until the hero stands again.</summary>
    private void NoteDeath(int totalDeaths) => _pendingRespawnDeathCount = totalDeaths;

    private void OfferForArea()
    {
        if (_pendingRespawnDeathCount is { } totalDeaths)
        {
            _pendingRespawnDeathCount = null;
            EvaluateObjective(MissionObjective.PlayerDie, totalDeaths);
            if (++_respawnDeathsThisSession == RepeatedDeathMinimumCount)
                Manager.RequestContextualBundle(RepeatedDeath, $"SessionDeaths{RepeatedDeathMinimumCount}");
        }

        Manager.RefreshChapterBundlePopups();
        EvaluateObjective(MissionObjective.ReachArea);
        EvaluateObjective(MissionObjective.ReturnToHome);
    }

    private void OfferForPerson(NPC person) => EvaluateObjective(MissionObjective.FindNPC, person);

    private void OfferForWaystone()
    {
        Manager.RefreshChapterBundlePopups();
        EvaluateObjective(MissionObjective.ReachWaystone);
    }

    private void OfferForGate(GateSave gate) => EvaluateObjective(MissionObjective.UnlockGate, gate);

    private void OfferForUpgrade(UpgradeSaveData upgrade) => EvaluateObjective(MissionObjective.UpgradeSpecificStat, upgrade);

    private void OfferForCraft()
    {
        EvaluateObjective(MissionObjective.CraftAnyItem);
        Manager.RequestContextualBundle(CraftCompleted, "Crafted");
    }

    private void OfferForMerge()
    {
        EvaluateObjective(MissionObjective.CraftAnyItem);
        Manager.RequestContextualBundle(EquipmentMerged, "Merged");
    }

    private void OfferForHero(int heroID) => Manager.RequestContextualBundle(HeroUnlocked, $"Hero{heroID}");
}
