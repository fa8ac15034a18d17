namespace Velmoor.Game.Heroes.Skills.Shots;

/// <summary>A drawn shot from even farther away. Its launcher fires twice.</summary>
public sealed class SkillController_BulletLaunch_TwinCharge : SkillController_BulletLaunch_Charge
{
    public SkillController_BulletLaunch_TwinCharge() => attackRange = 16f;
}
