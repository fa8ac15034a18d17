using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Movement;

namespace Velmoor.Game.Heroes.Skills.Transformations;

/// <summary>
/// Turns the hero into something that runs on by itself for a while; the stick only steers it. It pays no charge, so a hero
/// who has it on his list casts it for ever.
/// </summary>
public abstract class TransformationSkill : SkillController_CharacterActorBase, ISwallowsInput
{
    private float _skillStartTime;
    private int _agentOriginalPriortiy;

    /// <summary>The share of his speed that he keeps.</summary>
    public float movementPenalty { get; set; } = 0.7f;

    public float turnSpeed { get; set; } = KivCharacterMotor.AtOnce;
    public bool isActive { get; private set; }

    protected abstract float Seconds { get; }

    protected override void OnFrameUpdate()
    {
        base.OnFrameUpdate();
        if (!isActive || characterActor is not { } hero)
            return;

        if (!hero.isStunned)
            hero.MoveInDirection(hero.Transform.Forward, movementPenalty, lookForward: true);
        if (Time.Now > _skillStartTime + Seconds)
            EndSkill();
    }

    protected override void OnLateFrameUpdate() => ManaTargeting.Refresh(characterActor, canChoose: !isActive);

    protected override void OnDeactivated()
    {
        EndSkill();
        base.OnDeactivated();
    }

    public override void StartSkill()
    {
        if (!CanCastSKill() || characterActor is not { } hero)
            return;

        base.StartSkill();
        (isActive, _skillStartTime) = (true, Time.Now);
        TakeControl();
        (_agentOriginalPriortiy, hero.Agent.AvoidancePriority) = (hero.Agent.AvoidancePriority, 0);
        Change(hero);
    }

    public override void EndSkill()
    {
        if (!isActive)
            return;

        isActive = false;
        base.EndSkill();
        if (characterActor is not { } hero)
            return;

        hero.Agent.AvoidancePriority = _agentOriginalPriortiy;
        hero.animator.SetFloat(CharacterActor.anim_y, 0f);
        ChangeBack(hero);
    }

    public void Dragging(Vector3 direction) => characterActor?.LookDirection(direction.Normalized(), turnSpeed);

    protected abstract void Change(CharacterActor hero);

    protected abstract void ChangeBack(CharacterActor hero);
}
