using Velmoor.Engine.Sound;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Heroes.Skills.Looks;

/// <summary>On a skill: an effect and a sound, for its template to wire to a moment of the cast.</summary>
public sealed class Flourish : Component
{
    public Template? Effect { get; init; }
    public string? Sound { get; init; }
    public float Seconds { get; init; } = 1.5f;

    /// <summary>At the feet of the owner's target, not at his own.</summary>
    public bool IsAtTarget { get; init; }

    /// <summary>Turned toward the owner's target, but never to the south: something large would hide him there.</summary>
    public bool FacesTarget { get; init; }

    public void Play()
    {
        var target = Get<SkillControllerBase>().OwnerTarget.OrNull()?.Transform;
        var position = (IsAtTarget && target is not null ? target : Transform).Position;
        if (Effect is not null)
            PoolingSystem.PlayEffect(Effect, position, Seconds, FacesTarget && target is not null ? LookAt(target.Position) : null);
        if (Sound is not null)
            Audio.Play(Sound, position);
    }

    private Quaternion LookAt(Vector3 target)
    {
        var way = target - Transform.Position;
        return Angle.Look(new Vector3(way.X == 0f ? 0.1f : way.X, 0f, MathF.Max(way.Z, 0f)));
    }
}
