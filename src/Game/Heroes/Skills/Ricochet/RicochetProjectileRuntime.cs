/*
 * Passes a shot on from arrow to arrow. The skill launches an arrow and calls Configure with the
 * bounces left and the foes already hit. The first hit starts Bounce, which asks the skill for the
 * next target, launches another arrow and has it configured with one bounce less. The chain ends
 * when no bounces or no targets are left.
 */
using Velmoor.Engine.Areas;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;

namespace Velmoor.Game.Heroes.Skills.Ricochet;

/// <summary>On an arrow that bounces: its first hit sends the next arrow on.</summary>
public sealed class RicochetProjectileRuntime : Component
{
    private const float LaunchHeight = 0.8f;

    /// <summary>
    /// Those this arrow must not be sent to again: the ones given to Configure, and the one it hits
    /// itself.
    /// </summary>
    private readonly HashSet<GameActor> _visitedTargets = [];
    private SkillController_BulletLaunch_RicochetShot? _skillController;
    private int _remainingBounces;
    private bool _hasTriggered;

    private Bullet Arrow => field ??= Get<Bullet>();
    private AttackOnOverlapBegin Contact => field ??= FindInChildren<AttackOnOverlapBegin>(includeInactive: true)!;

    /// <summary>
    /// Configure adds the handler for one flight, so an arrow that is activated again won't bounce
    /// until it is configured again.
    /// </summary>
    protected override void OnDeactivated() => Contact.AttackHitEvents.Remove(HandleAttackHit);

    /// <summary>How far from the one who was hit the next arrow begins.</summary>
    public static float GetTargetLaunchClearance(GameActor? hitTarget) =>
        hitTarget is CharacterActor character ? MathF.Max(1.1f, character.GetNavmeshAgentRadius() + 0.6f) : 1.25f;

    public void Configure(SkillController_BulletLaunch_RicochetShot controller, int bounceCount, IEnumerable<GameActor> previousTargets)
    {
        (_skillController, _remainingBounces, _hasTriggered) = (controller, bounceCount, false);
        _visitedTargets.Clear();
        _visitedTargets.UnionWith(previousTargets);
        foreach (var visited in _visitedTargets)
            Arrow.TryClaimHit(visited, Arrow.LeaseVersion); // in a crowd it must fly past those that were already hit

        // Removed before it is added, so that a second Configure doesn't leave the handler in
        // twice.
        Contact.AttackHitEvents.Remove(HandleAttackHit);
        Contact.AttackHitEvents.Add(HandleAttackHit);
    }

    private void HandleAttackHit(AttackMessage hit)
    {
        if (_hasTriggered || hit.defender is not { } defender)
            return;

        // Set before the bounce starts, so that further hits of the same arrow don't send out more
        // arrows.
        _hasTriggered = true;
        _visitedTargets.Add(defender);
        // A count of 2 allows three arrows in all, configured with 2, 1 and 0.
        if (_remainingBounces > 0)
            Start(Bounce(_skillController!, defender));
    }

    private IEnumerator<Wait> Bounce(SkillController_BulletLaunch_RicochetShot skill, GameActor from)
    {
        if (skill.ricochetDelay > 0f)
            yield return Wait.Seconds(skill.ricochetDelay);
        // Checked after the delay, in which the skill or the foe may have vanished.
        if (!skill.Exists() || !from.Exists() || skill.GetNextRicochetTarget(from, _visitedTargets) is not { } next)
            yield break;

        var (start, end) = (from.Transform.Position, next.Transform.Position);
        var aim = (end - start).Flat();
        // Two foes on the same spot give no direction, so the one who was hit lends his own.
        var direction = aim == Vector3.Zero ? from.Transform.Forward : aim.Normalized();
        // Begins beyond the foe who was hit: a radius of 0.8 gives 1.4, and 0.5 or less gives 1.1.
        var firePoint = Slopes.Follow(start, Vector3.UnitY * LaunchHeight + direction * GetTargetLaunchClearance(from));
        skill.SpawnRicochetTrail(start, end);
        var arrow = PoolingSystem.LaunchBullet(Object.Template!, firePoint, Angle.Look(direction), skill);
        skill.ConfigureRicochetBullet(arrow, _remainingBounces - 1, _visitedTargets);
    }
}
