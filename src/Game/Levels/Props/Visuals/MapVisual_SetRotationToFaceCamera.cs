namespace Velmoor.Game.Levels.Props.Visuals;

/// <summary>Keeps a decoration turned one way in the world, whatever its parent does.</summary>
public sealed class MapVisual_SetRotationToFaceCamera : Component
{
    public float YRotation { get; set; }

    /// <summary>Off, it turns only once, a frame after its start.</summary>
    public bool EnforceEveryFrame { get; set; } = true;

    public Quaternion DesiredWorldRotation => Angle.AroundUp(YRotation);

    protected override void OnStarted() => Start(ApplyNextFrame());

    protected override void OnLateFrameUpdate()
    {
        if (EnforceEveryFrame)
            ApplyWorldYaw();
    }

    public void ApplyWorldYaw() => Transform.Rotation = DesiredWorldRotation;

    private IEnumerator<Wait> ApplyNextFrame()
    {
        yield return Wait.Frame;
        ApplyWorldYaw();
    }
}
