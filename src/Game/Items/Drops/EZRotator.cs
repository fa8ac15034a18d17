namespace Velmoor.Game.Items.Drops;

/// <summary>Keeps its object turning about its own axes.</summary>
public sealed class EZRotator : Component
{
    private const float FramesASecond = 60f;

    /// <summary>The turn of a sixtieth of a second, in degrees.</summary>
    public Vector3 Step { get; set; }

    protected override void OnFrameUpdate() => Transform.LocalRotation *= Angle.Rotation(Step * (Time.Delta * FramesASecond));
}
