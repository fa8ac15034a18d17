namespace Velmoor.Engine.Collisions;

/// <summary>An upright box in the world.</summary>
public readonly record struct Bounds(Vector3 Centre, Vector3 HalfSize)
{
    public Vector3 Min => Centre - HalfSize;
    public Vector3 Max => Centre + HalfSize;

    public bool Touches(Bounds other)
    {
        var apart = Vector3.Abs(Centre - other.Centre) - HalfSize - other.HalfSize;
        return apart is { X: <= 0f, Y: <= 0f, Z: <= 0f };
    }
}
