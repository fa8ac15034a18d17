namespace Velmoor.Game.Heroes.Skills.Shots;

/// <summary>A fan of arrows that grows with the level at which the player owns the skill, also when gear brings it.</summary>
public sealed class SkillController_BulletLaunch_Multishot : SkillController_BulletLaunch_StylizedAnimationBase
{
    private const float DegreesBetweenArrows = 15f;

    protected override void ApplyBulletLauncherFireOverrides()
    {
        var arrows = GetOwnedSpecialValue();
        bulletLauncher.AdditionalFireCount = Math.Max(0, arrows - bulletLauncher.GetBaseBulletCount());
        bulletLauncher.AdditionalFireArc = Math.Max(0, arrows - 1) * DegreesBetweenArrows;
    }
}
