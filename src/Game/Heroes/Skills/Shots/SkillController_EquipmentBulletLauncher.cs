using Velmoor.Game.Attacks.Launchers;

namespace Velmoor.Game.Heroes.Skills.Shots;

/// <summary>A shot of a piece of gear. It spends no charge, so only an event may start it: a hero would fire it every frame.</summary>
public sealed class SkillController_EquipmentBulletLauncher : SkillControllerBase
{
    public BulletLauncher bulletLauncher { get => field ??= Get<BulletLauncher>(); init; }

    public override void StartSkill()
    {
        AimAtOwnerTarget(bulletLauncher);
        bulletLauncher.Launch();
    }
}
