using Velmoor.Engine.Areas;
using Velmoor.Engine.Sound;
using Velmoor.Game.Actors.Cameras;
using Velmoor.Game.Attacks.Feel;
using Velmoor.Game.Attacks.Looks;

namespace Velmoor.Game.Actors.Foes;

/// <summary>What is seen and heard at the moment in which an action takes effect, also when it misses.</summary>
public sealed class ActionCue : Component
{
    private const float ShakeSeconds = 0.2f;
    private const float PulseSeconds = 0.5f;
    private const float PulseZoom = 0.93f; // of the field of view

    public required string Sound { get; init; }
    public AttackLook? Look { get; init; }

    /// <summary>Metres before the foe.</summary>
    public float Ahead { get; init; }

    /// <summary>How hard the camera shakes.</summary>
    public float Shake { get; init; }

    /// <summary>The camera zooms in and back, unless the player has switched its shaking off.</summary>
    public bool PulsesCamera { get; set; }

    public void Play() => PlayAt(Slopes.Follow(Transform.Position, Transform.Forward * Ahead));

    public void PlayAt(Vector3 spot)
    {
        Look?.Play(spot, Transform.Rotation);
        Audio.Play(Sound, spot);
        if (CameraController.Instance is not { } camera)
            return;

        if (Shake > 0f)
            camera.ShakeCamera(Shake, ShakeSeconds);
        if (PulsesCamera && CombatFeelSettings.Enabled && CombatFeelSettings.CameraShakeIntensity > 0f)
            camera.LerpCameraFOV(camera.DefaultWorldViewFOV * PulseZoom, PulseSeconds);
    }
}
