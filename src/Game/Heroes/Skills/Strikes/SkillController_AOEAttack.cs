using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;

namespace Velmoor.Game.Heroes.Skills.Strikes;

/// <summary>One blow at everybody around its owner. Staffs and bows reach further, so it waits until somebody is near enough.</summary>
public sealed class SkillController_AOEAttack : SkillController_StylizedAnimationBase
{
    public required Attack attack { get; init; }

    public override bool CanCastSKill() => base.CanCastSKill()
        && (attack is not AttackAOE { SphereRadius: var reach } || GameActorContainer.GetClosestCharacterActor(Transform.Position, reach, characterActor) is not null);

    public override void DoActionPointEvents()
    {
        base.DoActionPointEvents();
        attack.InitAttack();
    }
}
