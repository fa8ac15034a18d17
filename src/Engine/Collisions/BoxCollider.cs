namespace Velmoor.Engine.Collisions;

/// <summary>A box that turns with its object: walls, crates, passages.</summary>
public sealed class BoxCollider : Collider
{
    public Vector3 Size
    {
        get;
        set => Change(ref field, value);
    } = Vector3.One;

    public override CollisionShape Shape =>
        CollisionShape.Box(Transform.PointToWorld(Center), Vector3.Abs(Size * Transform.Scale) * 0.5f, Transform.Rotation);
}
