using QV.NormalizedTimeEvents;
using Velmoor.Engine.Animation;

namespace QV.StylizedAnimation;

/// <summary>Lets something that is no fighter play stylized animations: it stands in as their actor.</summary>
public sealed class StylizedAnimationBinding : Component, IStylizedAnimationActor
{
    private AnimatorSpeedTarget? _ownSpeedTarget;

    /// <summary>Left out, it is the first one on or below the object.</summary>
    public Animator? Animator { get; set; }

    /// <summary>Left out, the phases slow the animator itself.</summary>
    public IAnimationSpeedTarget? SpeedTarget { get; set; }

    /// <summary>What turns to the target. Left out, it is the object itself.</summary>
    public Transform? FacingRoot { get; set; }

    public Transform? TargetTransform { get; set; }

    public Animator? AnimationAnimator => Animator;
    public IAnimationSpeedTarget AnimationPresentation => SpeedTarget.OrNull() ?? (_ownSpeedTarget ??= new AnimatorSpeedTarget(Animator));
    public Transform ActorTransform => Transform;

    protected override void OnActivated()
    {
        Animator ??= FindInChildren<Animator>(includeInactive: true);
        BindListeners(this);
    }

    protected override void OnDeactivated()
    {
        BindListeners(null);
        AnimationPresentation.SetAbsoluteAnimationSpeed(1f);
    }

    public void LookDirection(Vector3 direction, float speed)
    {
        const float near = 0.01f; // metres
        if (direction.Flat().Length() < near)
            return;
        var facing = FacingRoot.OrNull() ?? Transform;
        facing.Rotation = Angle.Toward(facing.Rotation, Angle.Look(direction.Flat()), MathF.Max(speed, 0f) * Time.Delta);
    }

    private void BindListeners(IStylizedAnimationActor? actor)
    {
        foreach (var listener in FindAllInChildren<AnimationStateListener>(includeInactive: true))
        {
            if (listener.FindInParents<StylizedAnimationBinding>(includeInactive: true) == this)
                listener.BindActor(actor);
        }
    }

    private sealed class AnimatorSpeedTarget(Animator? animator) : IAnimationSpeedTarget
    {
        public float AnimSpeedMultiplier { get; } = animator.OrNull()?.Speed ?? 1f;
        public float AbsoluteAnimationSpeed { get; private set; } = 1f;

        public void SetAbsoluteAnimationSpeed(float speed)
        {
            AbsoluteAnimationSpeed = speed;
            if (animator.Exists())
                animator.Speed = AnimSpeedMultiplier * speed;
        }
    }
}
