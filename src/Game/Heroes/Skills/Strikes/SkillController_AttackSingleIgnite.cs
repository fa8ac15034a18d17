/*
 * Strikes the owner's target at the action point and puts a status on those hit.
 * DoActionPointEvents checks the target and hands it to Strike, which sets up the attack and, if
 * it is an AttackAOE, moves it to the target for the blow. The hits come back through
 * AttackHitEvents to ApplyIgniteOnHit, which filters them and applies the status.
 */
using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Heroes.Rows;

namespace Velmoor.Game.Heroes.Skills.Strikes;

/// <summary>Strikes its owner's target, or the ground where that one stands, and sets alight whom it hits.</summary>
public sealed class SkillController_AttackSingleIgnite : SkillController_StylizedAnimationBase
{
    private const float EffectGraceSeconds = 0.1f;

    public required Attack attack { get; init; }
    public string abilityKey { get; set; } = "Ignite";
    public int stacksPerHit { get; set; } = 1;

    /// <summary>A status that the target must have.</summary>
    public string requiredTargetAbilityKey { get; set; } = "";

    public bool enableDebugLogs { get; set; }

    // What an area attack shows on the ground under the target
    public bool spawnActionPointVfxAtTarget { get; set; } = true;
    public Template? actionPointGroundVfxTemplate { get; set; }

    /// <summary>Seconds; 0 waits for its particles.</summary>
    public float actionPointVfxLifetime { get; set; } = 2f;

    public float actionPointGroundYOffset { get; set; } = 0.05f;
    public float actionPointGroundRaycastHeight { get; set; } = 3f;
    public float actionPointGroundRaycastDistance { get; set; } = 12f;

    private Action<string>? Trace => enableDebugLogs ? WriteTrace : null;

    protected override void OnActivated()
    {
        base.OnActivated();
        attack.AttackHitEvents.Add(ApplyIgniteOnHit);
    }

    protected override void OnDeactivated()
    {
        attack.AttackHitEvents.Remove(ApplyIgniteOnHit);
        base.OnDeactivated();
    }

    public override bool CanCastSKill() => base.CanCastSKill() && CurrentTargetMeetsRequirement();

    public override void DoActionPointEvents()
    {
        base.DoActionPointEvents();
        // Asked again because the target may have changed or lost its status since CanCastSKill.
        // The base step has run by now in either case.
        if (OwnerTarget is not { } target)
            Trace?.Invoke("Skip attack: owner or owner target is missing.");
        else if (!CurrentTargetMeetsRequirement())
            Trace?.Invoke($"Skip attack: target is missing required ability '{requiredTargetAbilityKey}'.");
        else
            Strike(target);
    }

    /// <summary>
    /// The longest particle system decides, inactive ones included: a Duration of 1 with a Life.Y
    /// of 2 counts as 3 seconds, or as 1 if it loops. The appended 0.5 is the minimum, and keeps
    /// Max from throwing when there are no particles.
    /// </summary>
    private static float MeasureSeconds(Template effect) => effect.Sample.FindAllInChildren<ParticleSystem>(includeInactive: true)
        .Select(particles => particles.Settings.Duration + (particles.Settings.Loops ? 0f : particles.Settings.Life.Y)).Append(0.5f).Max();

    /// <summary>
    /// A blank key asks for nothing and gives true even without a target, so such a cast can start
    /// and is dropped only in DoActionPointEvents. With a key, a missing target gives false.
    /// </summary>
    private bool CurrentTargetMeetsRequirement() =>
        string.IsNullOrWhiteSpace(requiredTargetAbilityKey) || OwnerTarget?.HasStatus(requiredTargetAbilityKey) == true;

    /// <summary>
    /// Serves both the attack's set-up in Strike and the filter in ApplyIgniteOnHit, so that the
    /// two agree on the row, also when the skill names none.
    /// </summary>
    private string GetAttackSourceKey() => string.IsNullOrWhiteSpace(SkillData?.AttackData) ? "Default" : SkillData.AttackData;

    private void Strike(GameActor target)
    {
        attack.SetOwner(this);
        (attack as SkillAttackSingleTarget)?.ConfigureSourceKey(GetAttackSourceKey());
        attack.SetDefender(target);
        if (attack is not AttackAOE)
        {
            attack.InitAttack();
            return;
        }

        TrySpawnActionPointVfxAtTarget(target);
        // Remembered so that the attack returns to its own place after the blow and does not stay
        // where the target stood.
        var (position, rotation) = (attack.Transform.Position, attack.Transform.Rotation);
        attack.Transform.Place(target.Transform.Position, owner!.Transform.Rotation);
        attack.InitAttack();
        attack.Transform.Place(position, rotation);
    }

    private void TrySpawnActionPointVfxAtTarget(GameActor target)
    {
        if (!spawnActionPointVfxAtTarget || actionPointGroundVfxTemplate is not { } effect)
            return;

        // The ray begins above the target to find ground that is a little higher than its feet.
        // With the defaults it starts 3 up and is 15 long, so it ends 12 below the target. If it
        // meets nothing, the target's own position serves.
        var above = target.Transform.Position + Vector3.UnitY * actionPointGroundRaycastHeight;
        var reach = actionPointGroundRaycastHeight + actionPointGroundRaycastDistance;
        var hasGround = Physics.RayCast(above, -Vector3.UnitY, out var hit, reach, Layers.All, includeTriggers: false);
        var ground = hasGround ? hit.Point : target.Transform.Position;
        var seconds = actionPointVfxLifetime > 0f ? actionPointVfxLifetime : MeasureSeconds(effect);
        PoolingSystem.PlayEffect(effect, ground + Vector3.UnitY * actionPointGroundYOffset, seconds + EffectGraceSeconds);
    }

    private void ApplyIgniteOnHit(AttackMessage hit)
    {
        Trace?.Invoke("AttackHitEvents received.");
        if (!HitRider.AppliesTo(hit, this, GetAttackSourceKey(), abilityKey, Trace))
            return;

        HitRider.ApplyStatus(hit, abilityKey, stacksPerHit);
        Trace?.Invoke($"Applied ability '{abilityKey}' x{Math.Max(1, stacksPerHit)}.");
    }

    private void WriteTrace(string text) => Log.Info("[SkillController_AttackSingleIgnite] " + text, this);
}
