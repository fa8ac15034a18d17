using Velmoor.Engine.Sound;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Gear.Weapons;

/// <summary>Shows an effect where it stands when it is told to: a hammer that meets the ground, a bolt that bursts.</summary>
public sealed class Burst : Component
{
    private const float Seconds = 1f;

    public required string Effect { get; init; }
    public string? Sound { get; init; }

    public void Play()
    {
        PoolingSystem.PlayEffect(Template.Named(Effect), Transform.Position, Seconds);
        if (Sound is not null)
            Audio.Play(Sound, Transform.Position);
    }
}
