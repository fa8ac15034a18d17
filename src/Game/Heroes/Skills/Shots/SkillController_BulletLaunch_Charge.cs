/*
 * Picks its own target by a search around the skill instead of taking the owner's. CanCastSKill
 * runs that search and keeps the result in _projectileTarget, the start of the cast turns the
 * character toward it, and the action point checks it once more, makes it the skill's target and
 * launches. The field therefore has to be filled by CanCastSKill before StartSkill runs.
 */
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Movement;
using Velmoor.Game.Attacks.Launchers;

namespace Velmoor.Game.Heroes.Skills.Shots;

/// <summary>A drawn shot that finds its own target, beyond the weapon's reach. If that one gets away meanwhile, nothing is paid.</summary>
public class SkillController_BulletLaunch_Charge : SkillController_StylizedAnimationBase
{
    private const float ShortestRefreshInterval = 0.02f;

    private CharacterActor? _projectileTarget;
    private float _nextTargetRefreshTime;

    public required BulletLauncher bulletLauncher { get; init; }
    public float attackRange { get; set; } = 12f;
    public float targetRefreshInterval { get; set; } = 0.1f;

    public override bool CanCastSKill() => base.CanCastSKill() && RefreshProjectileTarget();

    public override void DoActionPointEvents()
    {
        if (!IsProjectileTargetValid(_projectileTarget))
        {
            // Ending here leaves out the base step and the launch, and takes the callbacks off the
            // animation.
            EndSkill();
            return;
        }

        SetTarget(_projectileTarget);
        bulletLauncher.SetOwner(this);
        base.DoActionPointEvents();
        bulletLauncher.Launch();
    }

    protected override void OnBeforeSkillStart()
    {
        if (_projectileTarget.Exists())
            characterActor?.LookMovementDirection(_projectileTarget.Transform.Position - Transform.Position, KivCharacterMotor.AtOnce);
    }

    private bool RefreshProjectileTarget()
    {
        // The time goes back to 0 with the lost target, so the search below runs in this same
        // call.
        if (_projectileTarget is not null && !IsProjectileTargetValid(_projectileTarget))
            (_projectileTarget, _nextTargetRefreshTime) = (null, 0f);

        if (Time.Now >= _nextTargetRefreshTime)
        {
            _projectileTarget = GameActorContainer.GetClosestCharacterActor(Transform.Position, attackRange, characterActor);
            // An empty search also waits: with 0.1 the skill answers false for 0.1 seconds before
            // it looks again. The floor keeps an interval of 0 from searching at every call.
            _nextTargetRefreshTime = Time.Now + MathF.Max(ShortestRefreshInterval, targetRefreshInterval);
        }

        return _projectileTarget is not null;
    }

    private bool IsProjectileTargetValid(CharacterActor? target) =>
        target is { ActiveAndEnabled: true }
        && GameActorContainer.IsAttackableCharacterTarget(target, characterActor)
        && GameActorContainer.GetDistanceToTargetEdge(Transform.Position, target) <= attackRange;
}
