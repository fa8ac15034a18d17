namespace Velmoor.Game.Levels.Transition;

/// <summary>The steps of an area change, in their order.</summary>
public enum AreaTransitionPhase
{
    Idle = 0,
    LoadingScreenVisible = 1,
    OldContentReleaseRequested = 2,
    OldContentReleased = 3,
    ControlledUnloadCompleted = 4,
    NewTemplateLoaded = 5,
    DungeonUiCreated = 6,
    NewAreaInstantiated = 7,
    HeroBuilt = 8,
    Completed = 9,
    Cancelled = 10,
}

/// <summary>Sees to it that one area change takes its steps in order, and tells the profiler of each.</summary>
internal sealed class AreaTransitionPhaseTracker(AreaTransitionMemoryProfiler profiler)
{
    public AreaTransitionPhase Current { get; private set; }

    public bool CanLoadNewTemplate => Current == AreaTransitionPhase.ControlledUnloadCompleted;

    private bool HasEnded => Current is AreaTransitionPhase.Completed or AreaTransitionPhase.Cancelled;

    public void Advance(AreaTransitionPhase next)
    {
        if (next != AreaTransitionPhase.Cancelled && (HasEnded || next != Current + 1))
            throw new InvalidOperationException($"Invalid area transition phase change: {Current} -> {next}.");

        Current = next;
        profiler.MarkPhase(next);
        if (HasEnded)
            profiler.CompleteTransition(succeeded: next == AreaTransitionPhase.Completed);
    }

    public void CancelUnlessEnded()
    {
        if (!HasEnded)
            Advance(AreaTransitionPhase.Cancelled);
    }
}
