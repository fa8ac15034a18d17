using QV.NormalizedTimeEvents;
using QV.StylizedAnimation;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks.Actions;

namespace Velmoor.Game.Heroes.Skills;

/// <summary>
/// A skill that plays one of its owner's animations and takes effect at its action point. Without an animation it takes
/// effect at once, lasts for its row's cast duration, and may be cast on the run.
/// </summary>
public class SkillController_StylizedAnimationBase : SkillController_CharacterActorBase, IEnemyAIActionSource, INormalizedTimeAction
{
    public string AiActionId { get; set; } = "";

    /// <summary>It learns its actor as one of the skill's sibling actors.</summary>
    public StylizedAnimationState_CharacterActorBase? stylizedAnimatedEvent { get; set; }

    /// <summary>Off where the template calls <see cref="Execute"/> at moments of its own.</summary>
    public bool ExecutesAtActionPoint { get; set; } = true;

    public string? ActionId => EnemyAIActionSources.GetActionId(this, AiActionId);

    public override bool CanAutoCastWhileMoving => stylizedAnimatedEvent is null;

    protected override void OnDeactivated()
    {
        if (isCasting)
            EndSkill();
        base.OnDeactivated();
    }

    public override void StartSkill()
    {
        OnBeforeSkillStart();
        base.StartSkill();
        if (stylizedAnimatedEvent is not { CanPlay: true }) // a body that lacks the state would never reach its end
            StartWithoutAnimation();
        else
            StartWithAnimation(stylizedAnimatedEvent);
    }

    /// <summary>The action point of the animation. It does nothing for an owner who has died or turned home since the cast began.</summary>
    public virtual void Execute()
    {
        if (isCasting && owner.OrNull() is { IsDead: false } and not Enemy { IsRetreating: true })
            DoActionPointEvents();
    }

    public override void EndSkill()
    {
        CancelCall(EndSkill);
        ClearAnimationCallbacks();
        base.EndSkill();
    }

    /// <summary>For turning toward the target.</summary>
    protected virtual void OnBeforeSkillStart() { }

    protected virtual void StartWithAnimation(StylizedAnimationState_CharacterActorBase animation)
    {
        animation.SetEventAction(AnimationEventType.EndPoint, EndSkill);
        Play(animation);
    }

    /// <summary>Plays it without ending with it.</summary>
    protected void Play(StylizedAnimationState_CharacterActorBase animation)
    {
        if (ExecutesAtActionPoint)
            animation.SetEventAction(AnimationEventType.ActionPoint, Execute);
        animation.Play();
    }

    protected virtual void StartWithoutAnimation()
    {
        DoActionPointEvents();
        if (isCasting)
            ScheduleAutomaticEnd(0f);
    }

    protected float GetAutomaticEndDelay(float minimum) => MathF.Max(MathF.Max(0f, minimum), SkillData?.GetCastDurationInSeconds() ?? 0f);

    protected void ScheduleAutomaticEnd(float minimum)
    {
        if (GetAutomaticEndDelay(minimum) is var seconds and > 0f)
            CallAfter(seconds, EndSkill);
        else
            EndSkill();
    }

    private void ClearAnimationCallbacks()
    {
        stylizedAnimatedEvent?.RemoveEventAction(AnimationEventType.ActionPoint, Execute);
        stylizedAnimatedEvent?.RemoveEventAction(AnimationEventType.EndPoint, EndSkill);
    }
}
