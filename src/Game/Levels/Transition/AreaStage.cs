using Velmoor.Engine.Assets;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Hosting;
using Velmoor.Engine.Sound;
using Velmoor.Game.Abilities;
using Velmoor.Game.Actors;
using Velmoor.Game.Analytics;
using Velmoor.Game.CampCombat;
using Velmoor.Game.CampCombat.Results;
using Velmoor.Game.EndlessDungeon;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items.Drops;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Regions;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Levels.Views;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Steering;

namespace Velmoor.Game.Levels.Transition;

/// <summary>
/// Holds all that belongs to the built area, takes it down and builds the next, a step each frame. The game stands still
/// from the first step of the one to the last steps of the other.
/// </summary>
internal sealed class AreaStage(LevelManager level) : IDisposable
{
    private AreaTemplateLease? _lease;
    private Routine? _construction;
    private AreaView? _loadingView;
    private SceneObject? _hud;

    public bool IsConstructing => _construction is { IsRunning: true };

    /// <summary>Once begun it runs to its end, even for a request that was cancelled meanwhile.</summary>
    public async Task PrepareCurrentAreaForReplacementAsync(AreaRequest request, AreaTransitionPhaseTracker phases)
    {
        Suspend();
        var unload = UICleanup.BeginControlledAreaTransitionCleanup();
        try
        {
            SpawnAreaView(request);
            GameAnalyticEventHandler.SendDesignEvent("AreaViewFirstShown", showLog: true);
            phases.Advance(AreaTransitionPhase.LoadingScreenVisible);
            await Task.Yield();
            if (unload is not null)
                await unload;
            if (!level.Exists())
                return;

            var wasLoaded = _lease is not null;
            LevelManager.AnnounceCleared();
            DestroyArea();
            phases.Advance(AreaTransitionPhase.OldContentReleaseRequested);
            await Task.Yield(); // what was destroyed has run its last hooks by then

            _lease?.Dispose();
            _lease = null;
            phases.Advance(AreaTransitionPhase.OldContentReleased);
            if (wasLoaded)
                await RunControlledUnloadAsync();
            phases.Advance(AreaTransitionPhase.ControlledUnloadCompleted);
        }
        finally
        {
            UICleanup.EndControlledAreaTransitionCleanup();
        }
    }

    /// <param name="onFailed">Hears of a step that threw before the area could be played.</param>
    public void Construct(AreaRequest request, AreaTemplateLease lease, AreaTransitionPhaseTracker phases, Action<AreaRequest> onFailed)
    {
        _lease = lease;
        _construction = level.Start(RunGuarded(request, ConstructArea(request, lease.Template, phases), phases, onFailed));
    }

    public void CancelActiveAreaConstruction() => _construction?.Stop();

    public void Suspend()
    {
        level.SetNotReady();
        InputManager.Instance?.SetControlReady(false);
        UIController.SetUIVisibility("Home", false);
        AbilityManager.Instance?.Pause();
        TimeScale.Hold(level, 0f);
    }

    public void HideLoadingAnimation() => _loadingView.OrNull()?.HideLoadingAnimation();

    public void Dispose()
    {
        CancelActiveAreaConstruction();
        _lease?.Dispose();
    }

    private static async Task RunControlledUnloadAsync()
    {
        await Assets.UnloadUnusedAsync();
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Optimized, blocking: false);
    }

    /// <summary>The next hero is built with the health that is stored here.</summary>
    private static void SaveLocation(AreaRequest request)
    {
        var party = PartySaveData.GetPartySaveData();
        if (request.Area.Key != LevelManager.CampSelectionAreaKey)
            party.SaveCurrentLocation(request.Area);
        if (request.Heals)
            party.SaveHeroHealth(100);
    }

    private void Resume()
    {
        TimeScale.Release(level); // a popup's own pause stays
        AbilityManager.Instance?.Resume();
        InputManager.Instance?.SetControlReady(true);
    }

    private void SpawnAreaView(AreaRequest request)
    {
        _loadingView.OrNull()?.Object.Destroy();
        var area = request.Area;
        var name = AreaView.GetTemplateName(request.Area.Act);
        if (Template.Find(name) is not { } template || UIController.GetRectTransformWithLayer(UILayers.Overlays) is not { } layer)
        {
            Log.Error($"[LevelManager] Could not show loading view '{name}' for area '{area.Key}'.");
            return;
        }

        _loadingView = template.Instantiate(layer).Get<AreaView>();
        _loadingView.ShowLoadingAnimation();
        try
        {
            _loadingView.SetView(level.CurrentTier, area.Act, area, centerOnCurrentArea: true);
        }
        catch (Exception fault)
        {
            Log.Exception(fault, level); // the map is only a picture here: whatever it stumbles over must not close the way
        }
    }

    private void DestroyArea()
    {
        GameActorContainer.ForceDestroyAllEnemies();
        DropItem.ClearAllDropItems();
        PoolingSystem.Instance.PrepareForAreaTransition(requestHeavyCleanup: false);
        foreach (var thing in level.LevelContainer.Children.Append(_hud).OfType<SceneObject>().ToList())
        {
            thing.Active = false; // takes its ground and its listeners away at once
            thing.Destroy();
        }

        foreach (var shards in Scene.FindAll<Shards>())
            shards.Object.Destroy();
        level.ClonedArea = null;
        _hud = null;
    }

    private void CreateHud()
    {
        if (level.CurrentGameMode == GameMode.EndlessDungeon)
        {
            var layer = UIController.GetRectTransformWithLayer(UILayers.AreaHud)!;
            _hud = DungeonUI.CreateRuntimeGameMode<GameMode_EndlessDungeon>(layer, nameof(GameMode_EndlessDungeon)).Object;
            return;
        }

        _hud = Template.Named("DungeonUI").Instantiate(UIController.GetRectTransformWithLayer(UILayers.AreaHud));
        _hud.Get<DungeonUI>().SetInfo();
        GameAnalyticEventHandler.SendDesignEvent("FirstLoadDungeon:DungeonUIShown", showLog: true);
    }

    private IEnumerator<Wait> ConstructArea(AreaRequest request, Template template, AreaTransitionPhaseTracker phases)
    {
        var row = request.Area;
        SaveLocation(request);
        CreateHud();
        phases.Advance(AreaTransitionPhase.DungeonUiCreated);
        yield return Wait.Frame;

        PartyManager.Instance?.LeaderHeroPlayer?.Object.Active = false; // he would touch what stands where he stood in the old area
        var area = level.ClonedArea = Area.Instantiate(template, level.LevelContainer);
        GuestProp.ShowAll(area.Object, row.Key);
        GameAnalyticEventHandler.SendDesignEvent("FirstLoadDungeon:AreaInstantiated");
        phases.Advance(AreaTransitionPhase.NewAreaInstantiated);
        yield return Wait.Frame;

        PartyManager.Instance?.BuildHero(restorePreviousTransform: false, markControlReady: false);
        GameAnalyticEventHandler.SendDesignEvent("FirstLoadDungeon:HeroBuilt");
        phases.Advance(AreaTransitionPhase.HeroBuilt);
        PartyManager.Instance?.WarpPartyToPosition(FindArrival(request, area));
        yield return Wait.Frame;

        level.LightRadiusMask?.Active = row.UseLightRadius;
        PartyManager.Instance?.LeaderHeroPlayer?.SetLightRadiusActive(row.UseLightRadius);
        if (CampCombatFeature.Instance?.PreloadSeasonResultAsync() is { IsCompleted: false } preload)
            yield return Wait.For(CampCombatResultLoading.WaitBeforeAreaReadyAsync(preload));

        while (WorldCover.IsGroundInTheMaking)
            yield return Wait.Frame;
        Audio.ForgetUnwanted();
        GarbageCollection.CollectAndPostpone();
        _loadingView.OrNull()?.FadeAway();
        GameAnalyticEventHandler.SendDesignEvent("AreaViewFirstHidden");
        yield return Wait.Frame;

        Resume();
        level.BecomeReady();
        RegionContentService.Prefetch(AreaData.Find(row.NextAreaKey));
        yield return Wait.Frame;

        phases.Advance(AreaTransitionPhase.Completed);
        if (!request.SavesAtWaystone)
            yield break;

        if (area.GetWaystone() is { } waystone)
            waystone.SaveWaystone();
        else
            Log.Error($"[LevelManager] Teleport to '{row.Key}' completed without a waystone to save.");
    }

    /// <summary>Ends the phases of a construction that is stopped or throws.</summary>
    private IEnumerator<Wait> RunGuarded(
        AreaRequest request, IEnumerator<Wait> steps, AreaTransitionPhaseTracker phases, Action<AreaRequest> onFailed)
    {
        try
        {
            while (TryStep(steps))
                yield return steps.Current;
        }
        finally
        {
            phases.CancelUnlessEnded();
        }

        if (level.IsReady || phases.Current == AreaTransitionPhase.Completed)
            yield break;

        yield return Wait.Frame; // the request has closed by then, even if the first step threw
        _construction = null;
        onFailed(request);
    }

    private bool TryStep(IEnumerator<Wait> steps)
    {
        try
        {
            return steps.MoveNext();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, level);
            return false;
        }
    }

    private Vector3 FindArrival(AreaRequest request, Area area)
    {
        var chosen = level.NextAreaSpawnOverride;
        level.NextAreaSpawnOverride = null;
        if (request.AtWaystone)
        {
            if (area.WaystonePosition is { } waystone)
                return waystone;
            Log.Error("No waystone found in respawn area!");
            return area.SpawnPoint.Position;
        }

        if (chosen is { } position)
            return position;

        var passages = area.GetAreaSwitchTriggers();
        if (level.PreviousAreaData is not { } previous || previous == request.Area || passages.Count == 0)
        {
            GameAnalyticEventHandler.SendDesignEvent("FirstLoadDungeon:WarpToSpawnPoint");
        }
        else if (passages.Find(passage => passage.AreaKey == previous.Key) is { } wayBack)
        {
            Log.Info("Warping to return point of area: " + previous.Key);
            return wayBack.ReturnPoint.Position;
        }

        return area.SpawnPoint.Position;
    }
}
