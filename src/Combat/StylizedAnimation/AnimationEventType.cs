using QV.NormalizedTimeEvents;

namespace QV.StylizedAnimation;

/// <summary>The phases of a stylized animation. The numbers of <see cref="AnimationTimelineEvent"/> mean the same here.</summary>
public enum AnimationEventType
{
    None = AnimationTimelineEvent.None,
    StateEnter = AnimationTimelineEvent.StateEnter,
    StateExit = AnimationTimelineEvent.StateExit,
    AnticipationEnter = 3,
    AnticipationExit = 4,

    /// <summary>The blow lands, the arrow flies.</summary>
    ActionPoint = 5,

    FollowThroughEnter = 6,
    FollowThroughExit = 7,
    EndPoint = AnimationTimelineEvent.EndPoint,
}
