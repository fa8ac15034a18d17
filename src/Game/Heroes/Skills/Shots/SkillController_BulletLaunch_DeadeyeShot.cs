namespace Velmoor.Game.Heroes.Skills.Shots;

/// <summary>One heavy arrow. Without a target it neither fires nor pays.</summary>
public sealed class SkillController_BulletLaunch_DeadeyeShot : SkillController_BulletLaunch_StylizedAnimationBase
{
    public override void DoActionPointEvents()
    {
        if (OwnerTarget is not null)
            base.DoActionPointEvents();
    }

    /// <summary>It does not wait for the row's cast duration.</summary>
    protected override void StartWithoutAnimation()
    {
        try
        {
            DoActionPointEvents();
        }
        finally
        {
            EndSkill();
        }
    }
}
