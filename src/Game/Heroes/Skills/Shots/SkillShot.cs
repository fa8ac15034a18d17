using Velmoor.Game.Attacks.Launchers;

namespace Velmoor.Game.Heroes.Skills.Shots;

/// <summary>A plain shot at the owner's target. Without one it still fires, and pays.</summary>
public sealed class SkillShot : SkillController_StylizedAnimationBase
{
    public required BulletLauncher bulletLauncher { get; init; }

    public override void DoActionPointEvents()
    {
        AimAtOwnerTarget(bulletLauncher);
        base.DoActionPointEvents();
        bulletLauncher.Launch();
    }
}
