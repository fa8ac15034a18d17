namespace Velmoor.Game.Ui.Following;

/// <summary>Follows its target only as far as a rectangle on the ground reaches.</summary>
public class ClampedScreenSpaceUIElement : ScreenSpaceUIElement
{
    public float MinX { get; set; }
    public float MaxX { get; set; }
    public float MinZ { get; set; }
    public float MaxZ { get; set; }

    public override void RefreshScreenPosition(ScreenSpaceUIReferences references)
    {
        if (TargetPosition() + Offset is { } point)
            references.Place(this, new Vector3(Math.Clamp(point.X, MinX, MaxX), point.Y, Math.Clamp(point.Z, MinZ, MaxZ)));
    }
}
