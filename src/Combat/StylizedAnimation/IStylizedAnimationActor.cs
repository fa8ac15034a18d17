using QV.NormalizedTimeEvents;
using Velmoor.Engine.Animation;

namespace QV.StylizedAnimation;

/// <summary>Somebody who plays stylized animations.</summary>
public interface IStylizedAnimationActor
{
    Animator? AnimationAnimator { get; }

    /// <summary>What the phases slow down.</summary>
    IAnimationSpeedTarget? AnimationPresentation { get; }

    Transform ActorTransform { get; }
    Transform? TargetTransform { get; }

    /// <summary>Turns toward a direction on the ground.</summary>
    /// <param name="speed">Degrees a second.</param>
    void LookDirection(Vector3 direction, float speed);
}
