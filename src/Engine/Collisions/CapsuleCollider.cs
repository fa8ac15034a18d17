namespace Velmoor.Engine.Collisions;

/// <summary>An upright pill, the shape of most characters.</summary>
public sealed class CapsuleCollider : Collider
{
    public float Radius
    {
        get;
        set => Change(ref field, value);
    } = 0.5f;

    /// <summary>From tip to tip, and at least as high as it is wide.</summary>
    public float Height
    {
        get;
        set => Change(ref field, value);
    } = 2f;

    public override CollisionShape Shape
    {
        get
        {
            var scale = Vector3.Abs(Transform.Scale);
            var radius = Radius * MathF.Max(scale.X, scale.Z);
            var middle = Transform.PointToWorld(Center);
            var half = Transform.Up * MathF.Max(Height * 0.5f * scale.Y - radius, 0f);
            return CollisionShape.Capsule(middle - half, middle + half, radius);
        }
    }
}
