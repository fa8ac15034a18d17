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
using Velmoor.Game.Startup;
using static Velmoor.Game.Shop.Offers.PopupBundleContextualCondition;

namespace Velmoor.Game.Shop.Offers.Rules;

/// <summary>Which moment of the game brings which offer. It is switched on once the game has started.</summary>
internal sealed class OfferTriggers : Component
{
    private const int RepeatedDeathMinimumCount = 3;
    private const int RareEquipmentMinimumTier = 3;

    private readonly HashSet<int> _missionNearCompleteTriggeredThisSession = [];
    private List<PopupBundleData> _broughtByLogin = [];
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
        MainMissionSaveData.OnMainMissionCompleted += HandleMainMissionCompleted;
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
        MainMissionSaveData.OnMainMissionCompleted -= HandleMainMissionCompleted;
    }

    /// <summary>
    /// At the load, for the next login knows nothing of this absence. <see cref="OfferForLogin"/> opens the windows once the game has started.
    /// </summary>
    public void NoteLogin()
    {
        _broughtByLogin = [.. Manager.BundleDatas.Where(static data => IsBroughtBy(MissionObjective.LoginGame, context: null, data))];
        foreach (var present in _broughtByLogin.Where(static data => data.RequiredOfflineHours != 0 && data.IsOnSale()))
            Manager.Active.ActivateBundleAtOnce(present, PopupBundleManager.ResolveProactivePopupTimestamp());
    }

    public void OfferForLogin() => _broughtByLogin.ForEach(data => Manager.Popups.TryPopBundle(data));

    /// <summary>Who comes back to a game that was left open gets the presents for his absence, but nothing else that a login brings.</summary>
    public void OfferForAbsence()
    {
        foreach (var data in Manager.BundleDatas)
        {
            if (data.RequiredOfflineHours > 0 && IsBroughtBy(MissionObjective.LoginGame, context: null, data))
                Manager.Popups.TryPopBundle(data, isCounted: false); // a session may last for weeks, and shows one offer
        }
    }

    /// <summary>Brings the offers of missions that the player has passed without ever seeing them.</summary>
    public void BackfillCompletedMainMissionBundles()
    {
        var current = MainMissionSaveData.CurrentMissionId;
        foreach (var data in Manager.BundleDatas)
        {
            if (data.CompletedMainMissionId < 1 || TriggeringMission(data) >= current || PopupBundleManager.ResolveSaveData(data) is not null)
                continue;

            Manager.Trace($"Backfilling completed main-mission bundle. currentMissionId={current}, "
                + $"completedMissionId={data.CompletedMainMissionId}, bundleKey={data.Key}");
            Manager.Popups.TryPopBundle(data);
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

    private static bool IsDue(PopupBundleData data) =>
        PopupBundleManager.IsMainMissionRequirementMet(data) && PopupBundleManager.GetBundleSkipReason(data) is null;

    private static bool IsBroughtBy(MissionObjective objective, object? context, PopupBundleData data) =>
        data is { RequireChapterWaystone: false, CompletedMainMissionId: < 1 } && data.Objective == objective
        && IsDue(data) && OfferObjectives.IsMet(data, context);

    /// <summary>An offer that requires a later mission than its own waits for that one.</summary>
    private static int TriggeringMission(PopupBundleData data) => Math.Max(data.CompletedMainMissionId, data.RequiredMainMissionId);

    /// <param name="context">The foe, person, gate, upgrade or number that the deed was about.</param>
    private void EvaluateObjective(MissionObjective objective, object? context = null)
    {
        try
        {
            foreach (var data in Manager.BundleDatas)
            {
                if (IsBroughtBy(objective, context, data))
                    Manager.Popups.TryPopBundle(data);
            }
        }
        catch (Exception failure) // missions and loot listen to the same events, and must still hear them
        {
            Log.Exception(failure, this);
        }
    }

    private void HandleMainMissionCompleted(int missionId)
    {
        Manager.Trace($"HandleMainMissionCompleted. completedMissionId={missionId}, "
            + $"hasCompletedSaveLoad={GameManager.HasCompletedSaveLoad}, completedTriggers={Manager.CompletedTriggers}");
        _missionNearCompleteTriggeredThisSession.ExceptWith([missionId, missionId + 1]);
        EvaluateCompletedMainMission(missionId);
    }

    private void EvaluateCompletedMainMission(int missionId)
    {
        if (missionId < 0)
        {
            Manager.Trace($"EvaluateCompletedMainMission ignored invalid completedMissionId={missionId}");
            return;
        }

        var matches = Manager.BundleDatas.Where(data => data.CompletedMainMissionId > 0 && TriggeringMission(data) == missionId)
            .Where(PopupBundleManager.IsMainMissionRequirementMet).ToList();
        matches.ForEach(data => OfferForMission(data, missionId));
        if (matches.Count == 0)
        {
            Manager.Trace($"EvaluateCompletedMainMission found no bundle for completedMissionId={missionId}. "
                + $"completedTriggers={Manager.CompletedTriggers}");
        }
    }

    private void OfferForMission(PopupBundleData data, int missionId)
    {
        Manager.Trace($"CompletedMainMission matched bundle. completedMissionId={missionId}, bundleKey={data.Key}, "
            + $"iapDataKey={data.IAPDataKey}, popupViewPath={data.PopupViewPath}, timerKey={data.TimerGameDataKey}, "
            + $"popChance={data.PopChance}");
        if (!PopupBundleManager.IsBundleActive(data))
        {
            Manager.Popups.TryPopBundle(data);
            return;
        }

        Manager.Active.TryAdd(data, $"EvaluateCompletedMainMission:activeRestore:{data.Key}");
        Manager.Trace($"CompletedMainMission bundle is already active; keeping it available without reopening popup. bundleKey={data.Key}");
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
