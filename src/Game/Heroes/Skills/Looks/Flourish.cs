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

    public void Play()
    {
        var target = IsAtTarget ? Get<SkillControllerBase>().OwnerTarget : null;
        var position = (target?.Transform ?? Transform).Position;
        if (Effect is not null)
            PoolingSystem.PlayEffect(Effect, position, Seconds);
        if (Sound is not null)
            Audio.Play(Sound, position);
    }
}
