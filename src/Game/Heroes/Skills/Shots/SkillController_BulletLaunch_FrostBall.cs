/*
 * Adds an ability to those its ball hits, by listening to the skill's own OnAttackAfterHit from
 * activation to deactivation. The base class fires the ball; its hits come back later to
 * ApplyConfiguredAbilityOnHit, where HitRider.AppliesTo decides which of them count.
 */
using Velmoor.Game.Attacks;
using Velmoor.Game.Heroes.Rows;

namespace Velmoor.Game.Heroes.Skills.Shots;

/// <summary>A ball that leaves layers of frost on all it hits. Without a target it neither fires nor pays.</summary>
public sealed class SkillController_BulletLaunch_FrostBall : SkillController_BulletLaunch_StylizedAnimationBase
{
    public string abilityKey { get; set; } = "Frost";
    public int stacksPerHit { get; set; } = 3;
    public bool enableDebugLogs { get; set; }

    /// <summary>
    /// Null while logging is off, so the ?. at each call also skips building the text.
    /// </summary>
    private Action<string>? Trace => enableDebugLogs ? WriteTrace : null;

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
        Trace?.Invoke("OnAttackAfterHit received.");
        if (!HitRider.AppliesTo(hit, this, SkillData?.AttackData, abilityKey, Trace))
            return;

        // A setting of 0 or less still gives one stack. The defender is taken as present because
        // the filter above has let the hit through.
        var (defender, stacks) = (hit.defender!, Math.Max(1, stacksPerHit));
        Trace?.Invoke($"Applying ability '{abilityKey}' x{stacks} to defender '{defender.Object.Name}'.");
        // One call adds one stack, so 3 makes three calls.
        for (var i = 0; i < stacks; i++)
            defender.AddAbility(abilityKey, this, defender);
        Trace?.Invoke("Apply completed.");
    }

    private void WriteTrace(string text) => Log.Info("[SkillController_BulletLaunch_FrostBall] " + text, this);
}
