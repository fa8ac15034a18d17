/*
 * Plays main missions one after another until a target id is current, time runs out or one fails.
 * For each it waits for the scene, goes to the mission's area, runs the steps for its objective
 * and claims the reward. UntilReached drives the steps for foes, gates and waystones, recovering
 * the hero before each, while upgrades are bought in their view. A step that gives up merely ends
 * early; the batch notices by IsReached and stops.
 */
using Velmoor.Game.Actors;
using Velmoor.Game.Data;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Heroes.Views.Upgrades;
using Velmoor.Game.Items;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Guidance;
using Velmoor.Game.Levels.Props.Gates;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Rows;
using Velmoor.Game.Ui;
using static Velmoor.Game.DevTools.Automation.DrivenHero;
using static Velmoor.Game.DevTools.Automation.McpGameplayDebugDriver;

namespace Velmoor.Game.DevTools.Automation;

/// <summary>The automation driver's way through some main missions: foes, gates, waystones and upgrades.</summary>
internal sealed class MissionBatch(DrivenHero hero)
{
    /// <summary>
    /// A specific foe beyond this is not fought from where the hero stands: he clears what is near,
    /// follows the guidance, or warps to it.
    /// </summary>
    private const float SpecificEnemySearchRadius = 20f;
    private const float GpsWarpThreshold = 18f;
    private const float CampRadius = 10f;
    private const float MissionStepTimeout = 45f;
    /// <summary>
    /// Looked at only between missions, so a mission already begun may run past it.
    /// </summary>
    private const float MissionBatchTimeout = 240f;
    /// <summary>
    /// Lengthens big hunts: 5 kills would give 30 seconds, so the 45 of a step hold, while 20 kills
    /// get 120.
    /// </summary>
    private const float SecondsPerKill = 6f;
    private const long GoldReserveAmount = 100_000;
    private const long UpgradeDebugGoldAmount = 5000;

    /// <summary>
    /// The mission being worked on, or -1 without a record. IsReached compares it with the saved
    /// one to see whether the game has moved on.
    /// </summary>
    private int _missionId;

    /// <summary>It may be paid already.</summary>
    private bool IsReached => MainMissionSaveData.GetSave() is { } record && (record.ID != _missionId || record.ObjectiveReached);

    public IEnumerator<Wait> RunMainMissionsRoutine(int missionCount)
    {
        if (missionCount <= 0)
        {
            Warn("missionCount must be greater than zero.");
            yield break;
        }

        // From mission 4 with a count of 3 the target is 7, so missions 4, 5 and 6 are played. The
        // sum is a long because a large count could overflow an int.
        var target = (long)MainMissionSaveData.CurrentMissionId + missionCount;
        for (var end = Time.UnscaledNow + MissionBatchTimeout; Time.UnscaledNow <= end;)
        {
            var record = MainMissionSaveData.GetSave();
            _missionId = record?.ID ?? -1;
            if (_missionId >= target)
            {
                DebugStatus = $"batch complete at mission {_missionId}";
                yield break;
            }

            if (record?.GetMissionData() is not { } row)
            {
                DebugStatus = $"missing mission data for {_missionId}";
                Warn($"no mission data found for mission id {_missionId}.");
                yield break;
            }

            DebugStatus = $"running mission {_missionId} {row.GetMissionObjective()}";
            EnsureGoldReserve(GoldReserveAmount);
            // The three parts are iterators, so each begins only when the one before has ended;
            // the area is judged after the scene is ready, and the step after the area is built.
            foreach (var wait in EnsureSceneReadyForMovement().Concat(GoToArea(row)).Concat(RunMissionStep(row, record)))
                yield return wait;
            // Reached by a timeout and by a step that gave up alike. Going on would only repeat
            // the same mission.
            if (!IsReached)
            {
                DebugStatus = $"mission {_missionId} timeout";
                Warn($"mission {_missionId} did not reach completion within the step timeout.");
                yield break;
            }

            DebugStatus = $"claiming mission {_missionId}";
            // If the record has moved on, the reward is paid already, and a claim now would be
            // made against the next mission.
            if (record.ID == _missionId)
                MainMissionChain.ClaimReward();
            yield return Wait.RealSeconds(InteractionWaitSeconds);
        }
    }

    /// <summary>The first mission's foes wait behind a passage of its area, and its waypoint leads there.</summary>
    private static IEnumerable<Wait> GoToArea(MissionData row)
    {
        // Stays for the first mission, for an area key with no row, and where the hero is already
        // in the right area and the mission counts in the current tier.
        if (row.ID == MainMissionSaveData.Mission0Id || AreaData.Find(row.AreaKey) is not { } area
            || (area == LevelManager.Instance?.CurrentAreaData && row.CountsInCurrentTier()))
        {
            yield break;
        }

        // The tier is set before the area is built, so the new area starts with it.
        if (row.GetTier() is { } tier)
            LevelManager.Instance?.SetTier(tier);
        LevelManager.Instance?.BuildArea(area);
        foreach (var wait in EnsureSceneReadyForMovement())
            yield return wait;
    }

    /// <summary>It looks at the area only when its first step is asked for, after the wait for the scene.</summary>
    private IEnumerable<Wait> RunMissionStep(MissionData row, MainMissionSaveData record)
    {
        var steps = row.GetMissionObjective() switch
        {
            MissionObjective.DefeatEnemy or MissionObjective.DefeatSpecificEnemy => RunEnemyMission(row, record.GetEffectiveTargetValue()),
            MissionObjective.UpgradeSpecificStat => RunUpgradeMission(row),
            MissionObjective.UnlockGate => RunGateMission(row),
            MissionObjective.ReachWaystone => RunWaystoneMission(),
            var other => GiveUp($"mission objective '{other}' is not supported by the organic driver."),
        };
        foreach (var wait in steps)
            yield return wait;
    }

    private IEnumerable<Wait> RunEnemyMission(MissionData row, int kills)
    {
        var isSpecific = row.GetMissionObjective() == MissionObjective.DefeatSpecificEnemy;
        // Null when there is no area or the index lies outside its points; then there is no first
        // warp, and only the guidance can lead the way.
        var waypoint = LevelManager.Instance?.ClonedArea?.GPSPoints.ElementAtOrDefault(row.GPSPoint)?.Position;
        // From 25 metres off he warps, from 12 he walks.
        if (isSpecific && waypoint is { } far && DistanceTo(far) > GpsWarpThreshold)
            yield return Warp(far);

        foreach (var wait in UntilReached(MathF.Max(MissionStepTimeout, SecondsPerKill * kills), Step))
            yield return wait;

        // A specific foe counts even where no path leads, since the hero can warp to it. Other
        // foes must be within his reach on foot.
        bool Counts(Enemy foe) =>
            isSpecific ? !foe.IsDead && row.DataID.Equals(foe.CharacterData?.Key, StringComparison.OrdinalIgnoreCase) : hero.CanDefeat(foe);

        // A camp fills only after the last of it has fallen.
        bool IsInTheWay(Enemy foe) => DistanceTo(foe.Transform.Position) < CampRadius && hero.CanDefeat(foe);

        // Decides afresh each time. With a specific foe 30 metres away, he first attacks a
        // beatable foe within 10 metres, else walks to the guidance point or waypoint, and warps
        // only if there is neither. With no foe and no place he waits a frame.
        Wait? Step()
        {
            var enemy = FindNearest<Enemy>(Counts);
            var isFar = enemy is not null && isSpecific && DistanceTo(enemy.Transform.Position) > SpecificEnemySearchRadius;
            if ((enemy is null || isFar) && FindNearest<Enemy>(IsInTheWay) is { } other)
                return hero.Attack(other);
            if ((enemy is null || isFar) && (GpsManager.Instance?.GuidancePoint?.Position ?? waypoint) is { } place) // it leads on from a beaten camp
                return hero.DriveHero(place);
            return enemy is null ? Wait.Frame : isFar ? Warp(enemy.Transform.Position) : hero.Attack(enemy);
        }
    }

    private IEnumerable<Wait> RunGateMission(MissionData row)
    {
        // This method is no iterator: gold and gate are dealt with at the call, so the area has to
        // stand by then.
        row.TryGetGateID(out var id);
        // The price has to be in the wallet before the hero gets there, and it may exceed the
        // general reserve.
        EnsureGoldReserve(GateData.GetUnlockCost(row.AreaKey, id));
        return FindNearest<MapProp_Gate>(gate => gate.GateID == id) is { } found
            ? WalkTo(found)
            : GiveUp($"could not find gate '{row.DataID}' for mission {row.ID}.");
    }

    private IEnumerable<Wait> RunWaystoneMission() => LevelManager.Instance?.ClonedArea?.GetWaystone() is { } waystone
        ? WalkTo(waystone)
        : GiveUp("could not find a waystone in the current area.");

    /// <summary>
    /// Arrival isn't tested, as only the mission's record tells success. A prop that is switched
    /// off gives null, which ends the walk.
    /// </summary>
    private IEnumerable<Wait> WalkTo(Component prop) =>
        UntilReached(MissionStepTimeout, () => prop.ActiveAndEnabled ? hero.DriveHero(prop.Transform.Position) : null);

    private static IEnumerable<Wait> GiveUp(string warning)
    {
        Warn(warning);
        return [];
    }

    /// <param name="step">Null gives up.</param>
    private IEnumerable<Wait> UntilReached(float seconds, Func<Wait?> step)
    {
        // The limit includes time spent on recovery, and is checked between steps, not within
        // them.
        for (var end = Time.UnscaledNow + seconds; !IsReached && Time.UnscaledNow <= end;)
        {
            foreach (var wait in RecoverHeroIfNeeded())
                yield return wait;
            // Without a leader it waits and tries again, so null comes only from the step itself.
            if ((Leader is null ? Wait.RealSeconds(InteractionWaitSeconds) : step()) is not { } next)
                yield break;
            yield return next;
        }
    }

    private IEnumerable<Wait> RunUpgradeMission(MissionData mission)
    {
        if (GameDataManager.Instance.GetGameDataWithKey<UpgradeData>(mission.DataID) is not { } row)
        {
            Warn($"could not resolve upgrade '{mission.DataID}'.");
            yield break;
        }

        // Usually it has to be opened, because the wait for the scene closes this view.
        if (Scene.Find<UpgradeView>(includeInactive: true) is null)
        {
            UIController.PopupUI(Template.Named("UpgradeView"), UILayers.Details, fadeOtherUIs: true);
            yield return Wait.RealSeconds(InteractionWaitSeconds);
        }

        // Looked up again, since the popup may have failed to bring it.
        if (Scene.Find<UpgradeView>(includeInactive: true) is not { } view)
        {
            Warn("could not open UpgradeView.");
            yield break;
        }

        // Comes on top of the reserve, and before the first point is bought.
        ItemSystem.GetCurrency(CurrencyType.Gold, UpgradeDebugGoldAmount);
        if (view.UpgradeCards.Find(card => card.SourceID == row.ID) is not { } found)
        {
            DebugStatus = "attack card missing";
            Warn($"Upgrade card for '{row.Key}' was not found.");
            yield break;
        }

        // The card can vanish with its view, so its existence is checked each round. Points are
        // added until the mission's record says it is reached, however many levels that takes.
        for (var end = Time.UnscaledNow + MissionStepTimeout; !IsReached && found.Exists() && Time.UnscaledNow <= end;)
        {
            DebugStatus = $"upgrade mission loop level={UpgradeSaveData.GetLevel(row.ID)}";
            DebugStatus = "binding attack card";
            // Bound before every point, so the card is set up anew after the last purchase.
            found.Bind();
            DebugStatus = "adding attack point";
            found.AddPoint();
            yield return Wait.RealSeconds(InteractionWaitSeconds);
        }

        DebugStatus = "closing upgrade view";
        UIController.CloseUI(view.OrNull()?.Object, UICleanupPolicy.Light);
    }
}
