using Velmoor.Engine.Areas;
using Velmoor.Engine.Sound;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Gear.Weapons;

/// <summary>Shows an effect where it stands when it is told to: a hammer that meets the ground, a bolt that bursts.</summary>
public sealed class Burst : Component
{
    private const float Seconds = 1f;

    public required string Effect { get; init; }
    public string? Sound { get; init; }

    /// <summary>For what stands ahead of somebody: on a slope it would burst inside the hill.</summary>
    public bool IsOnGround { get; init; }

    public void Play()
    {
        var spot = IsOnGround ? Slopes.OnGround(Transform.Position) : Transform.Position;
        PoolingSystem.PlayEffect(Template.Named(Effect), spot, Seconds);
        if (Sound is not null)
            Audio.Play(Sound, spot);
    }
}
