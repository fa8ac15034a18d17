namespace Velmoor.Game.Actors.Control;

/// <summary>The rings under the hero while the player presses, and the dot that shows the direction of a drag.</summary>
public sealed class TouchMarks : Component
{
    private const float DotMetres = 1.5f;

    public required SceneObject MouseDownRing { get; init; }
    public required SceneObject MouseHoldRing { get; init; }
    public required SceneObject DragDirectionDot { get; init; }

    public void Press() => MouseDownRing.Active = true;

    public void Hold() => MouseHoldRing.Active = true;

    public void Point(Vector3 direction)
    {
        MouseHoldRing.Active = false;
        DragDirectionDot.Active = true;
        DragDirectionDot.Transform.Position = Transform.Position + new Vector3(DotMetres * direction.X, 0.15f, DotMetres * direction.Z);
    }

    public void Release() => MouseDownRing.Active = MouseHoldRing.Active = DragDirectionDot.Active = false;
}
