using Velmoor.Game.Attacks.Actions;

namespace Velmoor.Game.Heroes.Skills.Channels;

/// <summary>Takes effect in every round of its animation. It never ends by itself, so its row must let a move cancel it.</summary>
public sealed class SkillController_LoopingAttack : SkillController_StylizedAnimationBase
{
    protected override void StartWithAnimation(StylizedAnimationState_CharacterActorBase animation) => Play(animation);
}
