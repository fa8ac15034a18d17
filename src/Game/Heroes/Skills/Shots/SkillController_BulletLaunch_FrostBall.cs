using Velmoor.Game.Attacks;
using Velmoor.Game.Heroes.Rows;

namespace Velmoor.Game.Heroes.Skills.Shots;

/// <summary>A ball that leaves layers of frost on all it hits. Without a target it neither fires nor pays.</summary>
public sealed class SkillController_BulletLaunch_FrostBall : SkillController_BulletLaunch_StylizedAnimationBase
{
    public string abilityKey { get; set; } = "Frost";
    public int stacksPerHit { get; set; } = 3;
    public bool enableDebugLogs { get; set; }

    protected override void OnActivated()
    {
        base.OnActivated();
        OnAttackAfterHit.Add(ApplyConfiguredAbilityOnHit);
    }

    protected override void OnDeactivated()
    {
        OnAttackAfterHit.Remove(ApplyConfiguredAbilityOnHit);
        base.OnDeactivated();
    }

    public override void DoActionPointEvents()
    {
        if (OwnerTarget is not null)
            base.DoActionPointEvents();
    }

    private void ApplyConfiguredAbilityOnHit(AttackMessage hit)
    {
        Trace("OnAttackAfterHit received.");
        if (HitRider.FindReasonToSkip(hit, this, SkillData?.AttackData, abilityKey) is { } reason)
        {
            Trace(reason);
            return;
        }

        var (defender, stacks) = (hit.defender!, Math.Max(1, stacksPerHit));
        Trace($"Applying ability '{abilityKey}' x{stacks} to defender '{defender.Object.Name}'.");
        for (var i = 0; i < stacks; i++)
            defender.AddAbility(abilityKey, this, defender);
        Trace("Apply completed.");
    }

    private void Trace(string text)
    {
        if (enableDebugLogs)
            Log.Info("[SkillController_BulletLaunch_FrostBall] " + text, this);
    }
}
