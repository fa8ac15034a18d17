using Velmoor.Engine.Animation;

namespace QV.NormalizedTimeEvents;

/// <summary>Says which animation a skill plays.</summary>
public interface IAnimatedSkillSource
{
    Animator? AnimationAnimator { get; }
    AnimatorController? AnimationController { get; }
    string AnimationTrigger { get; }
    int AnimationLayer { get; }

    /// <summary>The state in which a sequence of animations has ended.</summary>
    string SequenceEndState { get; }
}
