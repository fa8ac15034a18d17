using Velmoor.Game.EndlessDungeon;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Levels.Regions;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Levels.Views;

namespace Velmoor.Game.Levels.Transition;

/// <summary>
/// Takes requests for areas through their steps, one at a time: fetch the region, tear the old area down, load the new one,
/// commit it. A newer request cancels the older, which then touches nothing but what it holds itself.
/// </summary>
internal sealed class AreaTransition(LevelManager level) : IDisposable
{
    private readonly AsyncLock _gate = new(); // over tear-down, load and commit
    private readonly AreaStage _stage = new(level);
    private Attempt? _open;

    public bool IsPending => _open is not null || _stage.IsConstructing;

    public void Suspend() => _stage.Suspend();

    public void Begin(AreaRequest request)
    {
        if (_open is { } open && open.Request.Area.Key == request.Area.Key)
        {
            if (request.Heals) // a hero who died on the way there must not arrive dead
                open.Request = request with { Pay = open.Request.Pay };
            return;
        }

        var older = _open;
        _open = new Attempt(request);
        older?.Cancellation.Cancel();
        BuildAreaWhenContentReadyAsync(_open).Forget();
    }

    public void Dispose()
    {
        var open = _open;
        _open = null;
        open?.Cancellation.Cancel();
        _stage.Dispose();
    }

    private async Task BuildAreaWhenContentReadyAsync(Attempt attempt)
    {
        var isCommitted = false;
        try
        {
            isCommitted = await FetchRegionAsync(attempt) && await ReplaceAreaAsync(attempt);
        }
        catch (OperationCanceledException) when (attempt.Cancellation.IsCancellationRequested)
        {
            // A newer request has taken over.
        }
        catch (Exception exception)
        {
            Log.Exception(exception, level);
        }

        attempt.Cancellation.Dispose();
        if (_open != attempt)
            return;

        _open = null;
        if (!isCommitted)
            Recover(attempt.Request);
    }

    private static async Task<bool> FetchRegionAsync(Attempt attempt)
    {
        var area = attempt.Request.Area;
        var result = await RegionContentService.EnsureAreaReadyAsync(area, progress: null, attempt.Token);
        if (!result.Succeeded && result.Status != RegionContentStatus.Canceled)
            Log.Warning($"[LevelManager] Area '{area.Key}' remains unavailable: {result.Message}");
        return result.Succeeded;
    }

    private async Task<bool> ReplaceAreaAsync(Attempt attempt)
    {
        var area = attempt.Request.Area;
        var token = attempt.Token;
        using var turn = await _gate.Enter(token);
        token.ThrowIfCancellationRequested();

        _stage.CancelActiveAreaConstruction();
        var profiler = AreaTransitionMemoryProfiler.EnsureOn(level);
        var phases = new AreaTransitionPhaseTracker(profiler);
        profiler.BeginTransition(level.CurrentAreaData?.Key, area.Key);
        AreaTemplateLease? lease = null;
        var isCommitted = false;
        try
        {
            await _stage.PrepareCurrentAreaForReplacementAsync(attempt.Request, phases);
            token.ThrowIfCancellationRequested();
            if (!phases.CanLoadNewTemplate)
                throw new InvalidOperationException($"The template of '{area.Key}' was requested before the controlled unload completed.");

            lease = await RegionContentService.LoadAreaTemplateAsync(area, EndlessDungeonFeature.GetRuntimeAreaTemplatePath(area), token);
            if (lease is not { IsValid: true })
            {
                Log.Error($"[LevelManager] Cannot transition to '{area.Key}': its area template failed to load.");
                return false;
            }

            phases.Advance(AreaTransitionPhase.NewTemplateLoaded);
            token.ThrowIfCancellationRequested();
            level.CommitBuildArea(attempt.Request);
            _stage.Construct(attempt.Request, lease, phases, onFailed: Recover);
            isCommitted = true;
            return true;
        }
        finally
        {
            if (!isCommitted)
            {
                phases.CancelUnlessEnded();
                lease?.Dispose();
            }
        }
    }

    /// <summary>A player who has no game to stay in goes home. If that fails too, they may try again.</summary>
    private void Recover(AreaRequest failed)
    {
        level.NextAreaSpawnOverride = null;
        if (_open is not null || (!failed.MustArrive && (level.IsReady || _stage.IsConstructing)))
            return;

        _stage.HideLoadingAnimation();
        if (failed.Area.Key == LevelManager.CampSelectionAreaKey)
            return; // no way leads past the first choice of a camp: the contest tells the player, and offers to try again

        var tried = new List<AreaRequest>();
        for (var request = failed; request is not null; request = request.InPlaceOf)
            tried.Add(request);
        if (FindHomes().FirstOrDefault(home => !tried.Exists(request => request.Area == home.Area)) is { } next)
            Begin(next with { Heals = true, MustArrive = true, InPlaceOf = failed });
        else
            AreaRetryView.Open(() => Begin(tried[^1] with { MustArrive = true, Pay = null })); // it may be paid already
    }

    /// <summary>The last waystone, then the first area.</summary>
    private static IEnumerable<AreaRequest> FindHomes()
    {
        if (AreaData.Find(PartySaveData.GetPartySaveData().LastWayStoneLocation) is { } last)
            yield return new AreaRequest(last) { AtWaystone = true };
        if (LevelManager.FindEntryArea() is { } first)
            yield return new AreaRequest(first);
    }

    /// <summary>One run of a request. It is the open one until its token is cancelled.</summary>
    private sealed class Attempt(AreaRequest request)
    {
        public AreaRequest Request { get; set; } = request;
        public CancellationTokenSource Cancellation { get; } = new();
        public CancellationToken Token => Cancellation.Token;
    }
}
