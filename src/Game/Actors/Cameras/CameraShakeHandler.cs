namespace Velmoor.Game.Actors.Cameras;

/// <summary>Lets a designer event shake the camera.</summary>
public sealed class CameraShakeHandler : Component
{
    public float Amplitude { get; set; } = 0.5f;
    public float Duration { get; set; } = 0.2f;

    public void ShakeCamera() => CameraController.Instance?.ShakeCamera(Amplitude, Duration);
}
