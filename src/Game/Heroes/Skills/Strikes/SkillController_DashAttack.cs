using Velmoor.Engine.Areas;
using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Pathfinding;
using Velmoor.Engine.Tweens;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Movement;
using Velmoor.Game.Attacks.Actions;
using Velmoor.Game.Levels.Modes;
using Velmoor.Game.Levels.Spawns;

namespace Velmoor.Game.Heroes.Skills.Strikes;

/// <summary>
/// Rushes at a foe beyond the weapon's reach, and hits all on the way. Meanwhile the stick does nothing, so it waits while the way ends on red
/// ground: who has just stepped out of it would be hit for doing right. It doesn't carry him back to whom he is leaving either, and begins no fight
/// with a camp that sleeps: he may only stand there to look or to recover. In a boss's room it lets him look round first.
/// </summary>
public sealed class SkillController_DashAttack : SkillController_StylizedAnimationBase, ISwallowsInput
{
    private const float WallClearance = 0.1f;
    private const float LongestDetour = 1f;
    private const float RetryDelay = 0.5f; // after it has found no way, or a fight that the player has to begin
    private const float LongestLeave = 3f; // in which a gate is paid

    private CharacterActor? _dashTarget;
    private float _nextTryTime;
    private float _leaveSeconds; // who lets go of the stick is still on his way for twice as long as he was steered
    private float _failSafeSeconds;

    /// <summary>Carries the attack; on only during the dash.</summary>
    public required SceneObject hitBox { get; init; }

    // The shortest and the longest walk to a foe that it goes for
    public float minCastDistance { get; set; }
    public float dashDistance { get; set; } = 12f;

    public float dashDuration { get; set; } = 0.5f;
    public bool dashOverGap { get; set; }

    /// <summary>Metres left between the two bodies.</summary>
    public float targetSeparationPadding { get; set; } = 0.25f;

    public float endSkillFailSafeDelay { get; set; } = 0.75f;

    protected override void OnFrameUpdate()
    {
        base.OnFrameUpdate();
        _leaveSeconds = Math.Clamp(_leaveSeconds + (characterActor is { isMoving: true } ? 2f : -1f) * Time.Delta, 0f, LongestLeave);
        if (!isCasting)
            return;

        hitBox.Get<Collider>().Enabled = characterActor is not { IsHeld: true }; // the attack still knows whom it has hit
        if (characterActor is not { IsFrozen: true }) // the dash goes on when the ice has melted
            _failSafeSeconds -= Time.Delta;
        if (_failSafeSeconds <= 0f)
            EndSkill();
    }

    /// <summary>The search comes last: it measures a walk to every foe around.</summary>
    public override bool CanCastSKill()
    {
        if (Time.Now < _nextTryTime || !base.CanCastSKill() || characterActor is not { } character)
            return false;
        if (HasAttackableEnemyWithinNormalAttackRange())
        {
            _leaveSeconds = 0f; // he has stopped to fight
            return false;
        }

        _dashTarget = GameActorContainer.GetClosestCharacterActorWithinNavmeshPath(Transform.Position, minCastDistance, dashDistance, character);
        if (_dashTarget is null or Dummy // who only stands in the village would be dragged to its scarecrow
            || Slopes.Distance(Transform.Position, _dashTarget.Transform.Position) > dashDistance
            || IsLeaving(character, _dashTarget))
            return false;
        if (!IsPlayersToBegin(_dashTarget) && FindEndPoint(character, _dashTarget) is not null)
            return true;

        _nextTryTime = Time.Now + RetryDelay;
        return false;
    }

    public override void EndSkill()
    {
        base.EndSkill();
        _dashTarget = null;
        hitBox.Active = false;
        if (characterActor is not { } character)
            return;

        character.Agent.AvoidsOthers = true;
        character.SetAttackState(false);
        character.SetDashingState(false);
    }

    public bool HasAttackableEnemyWithinNormalAttackRange() =>
        owner is HeroBase { uniqueWeapon.EquipmentData: { } weapon } hero
        && weapon.GetAttackRange() is var range and > 0f
        && GameActorContainer.GetClosestCharacterActor(Transform.Position, range, hero) is not null;

    protected override void StartWithAnimation(StylizedAnimationState_CharacterActorBase animation)
    {
        if (DoDash(dashDuration))
            base.StartWithAnimation(animation);
    }

    protected override void StartWithoutAnimation()
    {
        if (!DoDash(GetAutomaticEndDelay(dashDuration)))
            return;

        DoActionPointEvents();
        if (isCasting)
            ScheduleAutomaticEnd(dashDuration);
    }

    private bool IsLeaving(CharacterActor character, CharacterActor target) =>
        _leaveSeconds > 0f && Vector3.Dot(character.dragDirection, target.Transform.Position - Transform.Position) < 0f;

    private static bool IsPlayersToBegin(CharacterActor target) =>
        (target is Enemy { isAlerted: false } sleeper && EnemySpawnDirector.IsOfCamp(sleeper))
        || (target is Boss && Scene.Find<GameMode_TimedBoss>() is { HasJustBegun: true });

    /// <summary>False without a way to the target: the cast has then ended, unpaid.</summary>
    private bool DoDash(float castSeconds)
    {
        if (characterActor is not { } character || !_dashTarget.Exists() || FindEndPoint(character, _dashTarget) is not { } endPoint)
        {
            EndSkill();
            return false;
        }

        var direction = (_dashTarget.Transform.Position - Transform.Position).Flat().Normalized();
        _failSafeSeconds = MathF.Max(1f, castSeconds + endSkillFailSafeDelay);
        TakeControl();
        hitBox.Active = true;
        character.SetAttackState(true);
        character.LookDirection(direction, KivCharacterMotor.AtOnce);
        character.SetDashingState(true);
        character.HandleTweenMovement(direction, endPoint, dashDuration, Ease.Linear, dashOverGap, completed: null);
        character.Agent.AvoidsOthers = false;
        return true;
    }

    /// <summary>Short of the target's body, or of a wall before it. Null where only a detour leads there, or a blow is about to land.</summary>
    private Vector3? FindEndPoint(CharacterActor character, CharacterActor target)
    {
        var toTarget = (target.Transform.Position - Transform.Position).Flat();
        if (toTarget == Vector3.Zero)
            return null;

        var (direction, radius) = (toTarget.Normalized(), character.GetNavmeshAgentRadius());
        var gap = MathF.Max(0f, toTarget.Length() - (radius + target.GetNavmeshAgentRadius() + targetSeparationPadding));
        var (isBlocked, wall) = NavmeshUltility.IsBlockedByWall(Transform, direction, gap);
        var wanted = isBlocked ? wall - direction * (radius + WallClearance) : Transform.Position + direction * gap;
        var endPoint = NavmeshUltility.GetClosestNavMeshPoint(character.Agent, wanted);
        return NavmeshUltility.GetNavmeshPathLength(character.Agent, endPoint) <= gap + LongestDetour && !IsWarned(endPoint, radius) ? endPoint : null;
    }

    private static bool IsWarned(Vector3 place, float radius) =>
        Scene.InPlay<GroundMark>().Any(mark => mark.Color == GroundMark.Danger && mark.Covers(place, radius));
}
