namespace QV.CharacterActors;

/// <summary>Moves things over time. It gives the numbers of easings their meaning.</summary>
/// <remarks>A motion completes in a later frame, never inside the call that starts it.</remarks>
public interface ICharacterMotionDriver
{
    ICharacterMotion Move(Transform actor, Vector3 destination, float duration, int easing, Action? completed);

    /// <summary>Moves the actor along the ground while what is seen of it rises and falls.</summary>
    /// <param name="started">When it leaves the ground. Without a height it never does.</param>
    ICharacterMotion Jump(
        Transform actor,
        Transform? visual,
        Vector3 destination,
        float duration,
        float height,
        int easing,
        int riseEasing,
        int fallEasing,
        Action? started,
        Action? completed);
}
