namespace QV.NormalizedTimeEvents;

/// <summary>What a <see cref="TimelineStateListener"/> tells by itself. Kinds of listeners may tell more, under numbers of their own.</summary>
public enum AnimationTimelineEvent
{
    None = 0,
    StateEnter = 1,
    StateExit = 2,

    /// <summary>The state has been played once.</summary>
    EndPoint = 8,
}
