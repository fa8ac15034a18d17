using QV.CharacterViews;
using QV.GameActors;
using Velmoor.Engine.Animation;
using Velmoor.Engine.Pathfinding;

namespace QV.CharacterActors;

/// <summary>The character that a motor moves. The motor asks anew each time and keeps none of it.</summary>
public interface ICharacterActorHost
{
    Transform Transform { get; }

    /// <summary>The top of what is seen of the character.</summary>
    Transform? Root { get; }

    /// <summary>What turns when the character looks somewhere; usually all of it.</summary>
    Transform? FacingRoot { get; }

    Transform? Target { get; }
    NavAgent? Agent { get; }
    Animator? Animator { get; }
    CharacterViewBase? View { get; }
    CombatUnit? CombatUnit { get; }

    /// <summary>The speed at which its steps fit the ground, as a stat: 100 is a metre a second.</summary>
    float BaseMovementSpeed { get; }

    bool IsPaused { get; }
    bool IsDead { get; }
    bool IsStunned { get; }
    bool IsRooted { get; }
    bool IsRotationLocked { get; }
    bool IsDashing { get; set; }
    bool IsJumping { get; set; }
    bool IsMoving { get; set; }
    bool IsStanding { get; set; }
    bool IsAttackLocked { get; set; }
    ICharacterMotionDriver MotionDriver { get; }

    void NotifyMoving();
    void NotifyStanding();
    void NotifyWarped();
    void SetWalkSmokeActive(bool active);
}
