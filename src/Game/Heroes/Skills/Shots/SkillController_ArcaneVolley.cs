/*
 * Casts a volley without waiting for an animation: StartSkill runs the action point at once and
 * starts ThrowBolts, which spaces the bolts over the cast duration. FindVolleyTarget serves both
 * the test whether to cast and the choice of a target during the volley. The routine closes the
 * cast through EndSkill, which also stops the routine when the cast is ended from elsewhere.
 */
using Velmoor.Engine.Areas;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Gear;
using Velmoor.Game.Heroes.Rows;

namespace Velmoor.Game.Heroes.Skills.Shots;

/// <summary>Throws bolts one by one over its cast duration, each aimed by itself. It pays with the first.</summary>
public sealed class SkillController_ArcaneVolley : SkillController_CharacterActorBase
{
    private const float RangeWithoutWeapon = 9f;
    /// <summary>
    /// Squared, so an aim of 0.01 or shorter counts as no direction.
    /// </summary>
    private const float LeastAimSquared = 0.0001f;

    private Routine? _volley;

    public EventList OnBoltThrown { get; } = new();

    public Template? projectileTemplate { get; set; }
    public override bool CanAutoCastWhileMoving => true;

    private UniqueWeapon? Weapon => (owner as HeroBase)?.uniqueWeapon;

    protected override void OnDeactivated()
    {
        // Closes a cast that deactivation cuts off, so that it doesn't stay open.
        if (isCasting)
            EndSkill();
        base.OnDeactivated();
    }

    public override bool ShouldCancelOnMove() => false;

    /// <summary>
    /// The owner is tested first because FindVolleyTarget uses him without a check.
    /// </summary>
    public override bool CanCastSKill() => owner is { IsDead: false, isPaused: false } && base.CanCastSKill() && FindVolleyTarget() is not null;

    public override void StartSkill()
    {
        base.StartSkill();
        DoActionPointEvents();
        _volley = Start(ThrowBolts());
    }

    public override void EndSkill()
    {
        _volley?.Stop();
        _volley = null;
        base.EndSkill();
    }

    private static bool IsLiveTarget(GameActor? actor) => actor is { ActiveAndEnabled: true, IsDead: false };

    private GameActor? FindVolleyTarget()
    {
        var (position, range) = (owner!.Transform.Position, Weapon?.EquipmentData?.GetAttackRange() ?? RangeWithoutWeapon);
        // The owner's target is preferred while it lives and is in range; otherwise the closest
        // character is taken.
        return OwnerTarget is { } target && IsLiveTarget(target) && Slopes.Distance(position, target.Transform.Position) <= range
            ? target
            : GameActorContainer.GetClosestCharacterActor(position, range, characterActor);
    }

    private IEnumerator<Wait> ThrowBolts()
    {
        var count = Math.Max(1, SkillData!.GetSpecialValue(Level));
        // The first bolt goes at once, so there is one gap less than bolts: 5 bolts in 2 seconds
        // leave every 0.5 seconds. A single bolt must not divide by zero.
        var spacing = count > 1 ? SkillData.GetCastDurationInSeconds() / (count - 1) : 0f;
        var (target, direction) = (FindVolleyTarget(), owner!.Transform.Forward);
        for (var i = 0; i < count; i++)
        {
            if (i > 0 && spacing > 0f)
                yield return Wait.Seconds(spacing);
            // A pause or a hold delays the remaining bolts instead of dropping them. Death leaves
            // this loop, and the next test then ends the volley.
            while (characterActor is { IsDead: false } caster && (caster.isPaused || caster.IsHeld))
                yield return Wait.Frame;
            // The cast or the owner may have ended during the waits. It breaks rather than
            // returns, so EndSkill still runs.
            if (!isCasting || owner.OrNull() is not { IsDead: false })
                break;

            // A living target is kept even when it has left the range. If none is found, the next
            // bolt looks again.
            if (!IsLiveTarget(target))
                target = FindVolleyTarget();
            direction = ThrowBolt(target, direction);
        }

        EndSkill();
    }

    /// <summary>Without a target it keeps the direction of the one before. Returns the direction that it took.</summary>
    private Vector3 ThrowBolt(GameActor? target, Vector3 direction)
    {
        // Without a template the volley still takes its full time, but nothing is thrown or
        // announced.
        if (projectileTemplate is null)
            return direction;

        SetTarget(target);
        var firePoint = Weapon is { } weapon && weapon.TryGetProjectileSpawnPosition(out var tip) ? tip : Attack.Above(owner!);
        if (target is not null && Slopes.Level(Attack.Above(target)) - Slopes.Level(firePoint) is var aim && aim.LengthSquared() > LeastAimSquared)
            direction = aim.Normalized();

        // Only a missing target makes a bolt blind; one that is too close to aim at just keeps the
        // former direction.
        var isBlind = target is null;
        PoolingSystem.LaunchBullet(projectileTemplate, firePoint, Angle.Look(direction), this, isBlind, useLaunchDirectionForTrajectory: isBlind);
        OnBoltThrown.Invoke();
        return direction;
    }
}
