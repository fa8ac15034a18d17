namespace Velmoor.Game.Ui.Motion;

/// <summary>Turns something for ever, such as a shine behind a reward.</summary>
public sealed class UIRotator : Component
{
    /// <summary>Its own when null.</summary>
    public Transform? RotationTarget { get; set; }

    /// <summary>In degrees a second.</summary>
    public float RotationSpeed { get; set; } = 360f;

    public bool UseUnscaledTime { get; set; } = true;

    /// <summary>Where it starts anew at each activation; null goes on from where it stood.</summary>
    public Vector3? InitialLocalEulerAngles { get; set; }

    protected override void OnActivated()
    {
        if (InitialLocalEulerAngles is { } angles)
            (RotationTarget ?? Transform).LocalRotation = Angle.Rotation(angles);
    }

    protected override void OnFrameUpdate()
    {
        var target = RotationTarget ?? Transform;
        target.LocalRotation *= Angle.Rotation(new Vector3(0f, 0f, RotationSpeed * (UseUnscaledTime ? Time.UnscaledDelta : Time.Delta)));
    }
}
