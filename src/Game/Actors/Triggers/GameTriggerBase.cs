namespace Velmoor.Game.Actors.Triggers;

/// <summary>Makes things happen in an area without code: a subclass decides when to try, and the conditions whether it succeeds.</summary>
public abstract class GameTriggerBase : Component
{
    public EventList OnSucessEvents { get; } = new();
    public EventList OnFailEvents { get; } = new();

    /// <summary>Asked in order, up to the first that fails.</summary>
    public List<GameCondition> GameConditions { get; set; } = [];

    public void AttemptEvent()
    {
        if (GameConditions.TrueForAll(static condition => condition.ConditionPass()))
            DoSucessEvents();
        else
            DoFailEvents();
    }

    protected virtual void DoSucessEvents() => OnSucessEvents.Invoke();
    protected virtual void DoFailEvents() => OnFailEvents.Invoke();
}

/// <summary>Tries only when another event is wired to it.</summary>
public sealed class GameTrigger : GameTriggerBase;

/// <summary>Writes a line into the log, to see whether a wire works.</summary>
public sealed class PlayDebugMessage : Component
{
    public string DebugMessage { get; set; } = "";

    public void Play() => Log.Info(DebugMessage, this);
}
