using Velmoor.Game.Attacks;

namespace Velmoor.Game.Heroes.Skills.Strikes;

/// <summary>One blow at everybody around its owner.</summary>
public sealed class SkillController_AOEAttack : SkillController_StylizedAnimationBase
{
    public required Attack attack { get; init; }

    public override void DoActionPointEvents()
    {
        base.DoActionPointEvents();
        attack.InitAttack();
    }
}
