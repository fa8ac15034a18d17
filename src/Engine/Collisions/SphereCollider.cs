namespace Velmoor.Engine.Collisions;

/// <summary>A ball. On an object that is scaled unevenly it follows the largest scale.</summary>
public sealed class SphereCollider : Collider
{
    public float Radius
    {
        get;
        set => Change(ref field, value);
    } = 0.5f;

    public override CollisionShape Shape
    {
        get
        {
            var scale = Vector3.Abs(Transform.Scale);
            return CollisionShape.Sphere(Transform.PointToWorld(Center), Radius * MathF.Max(scale.X, MathF.Max(scale.Y, scale.Z)));
        }
    }
}
