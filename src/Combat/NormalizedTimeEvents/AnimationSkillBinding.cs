using Velmoor.Engine.Animation;

namespace QV.NormalizedTimeEvents;

/// <summary>The animation of a skill as its designer chose it.</summary>
public sealed class AnimationSkillBinding : Component, IAnimatedSkillSource
{
    /// <summary>Left out, it is the nearest one above.</summary>
    public Animator? Animator { get; set; }

    /// <summary>Left out, it is the animator's own.</summary>
    public AnimatorController? AnimatorController { get; set; }

    public string AnimatorTrigger { get; set; } = "";
    public int AnimationLayer { get; set; }
    public string SequenceEndState { get; set; } = "Default";

    public Animator? AnimationAnimator => Animator;
    public AnimatorController? AnimationController => AnimatorController ?? Animator.OrNull()?.Controller;
    public string AnimationTrigger => AnimatorTrigger;

    protected override void OnCreated() => Animator ??= FindInParents<Animator>(includeInactive: true);
}
