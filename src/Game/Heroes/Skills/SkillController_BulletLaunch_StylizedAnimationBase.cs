using Velmoor.Game.Actors;
using Velmoor.Game.Attacks.Launchers;

namespace Velmoor.Game.Heroes.Skills;

/// <summary>A skill that fires its launcher at its owner's target. Without a target it still fires, and pays.</summary>
public class SkillController_BulletLaunch_StylizedAnimationBase : SkillController_StylizedAnimationBase
{
    public required BulletLauncher bulletLauncher { get; init; }

    public override void DoActionPointEvents()
    {
        if (OwnerTarget is not null)
        {
            ResetBulletLauncherFireOverrides();
            ApplyIceBreakerFireCountOverride();
            ApplyBulletLauncherFireOverrides();
            AimAtOwnerTarget(bulletLauncher);
        }

        base.DoActionPointEvents();
        bulletLauncher.Launch();
    }

    /// <summary>For more shots, or a wider fan, in this cast.</summary>
    protected virtual void ApplyBulletLauncherFireOverrides() { }

    protected void ResetBulletLauncherFireOverrides()
    {
        bulletLauncher.AdditionalFireCount = 0;
        bulletLauncher.AdditionalFireArc = 0f;
    }

    private static int FireCountOf(GameActor? actor) => (int)MathF.Round(actor?.CombatUnit?.GetStatByTag("FireCount").GetFinalValueFloat() ?? 0f);

    /// <summary>Gear can raise the number of its shards.</summary>
    private void ApplyIceBreakerFireCountOverride()
    {
        if (SkillData?.Key != "IceBreaker" || owner is not HeroBase hero)
            return;
        var shards = Math.Max(FireCountOf(hero.uniqueWeapon), FireCountOf(hero));
        bulletLauncher.AdditionalFireCount = Math.Max(0, shards - bulletLauncher.GetBaseBulletCount());
    }
}
