namespace QV.CharacterActors;

/// <summary>Runs dashes and jumps over time. Each driver decides what its easing codes mean.</summary>
/// <remarks>A motion completes in a later frame, never inside the call that starts it.</remarks>
public interface ICharacterMotionDriver
{
    ICharacterMotion Move(Transform actor, Vector3 destination, float duration, int easing, Action? completed);

    ICharacterMotion Jump(Transform actor, Vector3 destination, float duration, int easing, JumpArc arc, Action? completed);
}
