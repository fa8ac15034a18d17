using Velmoor.Engine.Sound;
using Velmoor.Game.Actors.Cameras;
using Velmoor.Game.Attacks.Looks;

namespace Velmoor.Game.Actors.Foes;

/// <summary>What is seen and heard at the moment in which an action takes effect, also when it misses.</summary>
public sealed class ActionCue : Component
{
    private const float ShakeSeconds = 0.2f;

    public required string Sound { get; init; }
    public AttackLook? Look { get; init; }

    /// <summary>Metres before the foe.</summary>
    public float Ahead { get; init; }

    /// <summary>How hard the camera shakes.</summary>
    public float Shake { get; init; }

    public void Play() => PlayAt(Transform.Position + Transform.Forward * Ahead);

    public void PlayAt(Vector3 spot)
    {
        Look?.Play(spot, Transform.Rotation);
        Audio.Play(Sound, spot);
        if (Shake > 0f)
            CameraController.Instance?.ShakeCamera(Shake, ShakeSeconds);
    }
}
