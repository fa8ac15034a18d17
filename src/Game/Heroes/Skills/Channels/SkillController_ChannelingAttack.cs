using Velmoor.Game.Actors;
using Velmoor.Game.Attacks.Actions;

namespace Velmoor.Game.Heroes.Skills.Channels;

/// <summary>Holds its pose for the row's cast duration, however long the animation is. Its effect is the row's active ability.</summary>
public class SkillController_ChannelingAttack : SkillController_StylizedAnimationBase
{
    private const float BlendSeconds = 0.1f;

    public override void EndSkill()
    {
        base.EndSkill();
        if (stylizedAnimatedEvent is not null && characterActor is { ActiveAndEnabled: true, IsDead: false, isStunned: false } character)
            character.animator.CrossFadeInSeconds(CharacterActor.ANIMSTATENAME_DEFAULT, BlendSeconds);
    }

    protected override void StartWithAnimation(StylizedAnimationState_CharacterActorBase animation)
    {
        Play(animation);
        ScheduleAutomaticEnd(0f);
    }
}
