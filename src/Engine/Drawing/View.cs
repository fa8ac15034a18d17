namespace Velmoor.Engine.Drawing;

/// <summary>What one camera sees: the sums between world, picture and rays. Viewport points go from 0, 0 (bottom left) to 1, 1.</summary>
public readonly struct View
{
    private readonly Quaternion _rotation;
    private readonly Matrix4x4 _toSeen;
    private readonly Vector2 _slope; // half the picture's width and height at a depth of one metre
    private readonly Vector2 _slant; // how long the picture's sides run for each metre of depth
    private readonly float _far;

    public View(Vector3 eye, Quaternion rotation, float fieldOfView, float aspect, float near = 0.3f, float far = 120f)
    {
        Eye = eye;
        _rotation = rotation;
        _far = far;
        var up = MathF.Tan(fieldOfView * MathF.PI / 360f);
        _slope = new Vector2(up * aspect, up);
        _slant = Vector2.SquareRoot(Vector2.One + _slope * _slope);

        _toSeen = Matrix4x4.CreateTranslation(-eye) * Matrix4x4.CreateFromQuaternion(Quaternion.Conjugate(rotation));
        var depth = (far + near) / (far - near);
        ToPicture = _toSeen * new Matrix4x4(
            1f / _slope.X, 0f, 0f, 0f,
            0f, 1f / _slope.Y, 0f, 0f,
            0f, 0f, depth, 1f,
            0f, 0f, -2f * far * near / (far - near), 0f);
    }

    public Vector3 Eye { get; }
    public Vector3 Forward => Vector3.Transform(Vector3.UnitZ, _rotation);
    public Vector3 Right => Vector3.Transform(Vector3.UnitX, _rotation);
    public Vector3 Up => Vector3.Transform(Vector3.UnitY, _rotation);

    /// <summary>From the world to the card's -1 to 1, depth included.</summary>
    public Matrix4x4 ToPicture { get; }

    /// <summary>Where a point appears; Z is its depth in metres, negative behind the camera.</summary>
    public Vector3 WorldToViewport(Vector3 point)
    {
        var seen = Seen(point);
        var depth = MathF.Abs(seen.Z) < 1e-4f ? 1e-4f : seen.Z;
        return new Vector3(0.5f + 0.5f * seen.X / (depth * _slope.X), 0.5f + 0.5f * seen.Y / (depth * _slope.Y), seen.Z);
    }

    /// <summary>The direction in which a viewport point lies.</summary>
    public Vector3 DirectionAt(Vector2 viewport) => Vector3.Normalize(Vector3.Transform(
        new Vector3((viewport.X * 2f - 1f) * _slope.X, (viewport.Y * 2f - 1f) * _slope.Y, 1f), _rotation));

    /// <summary>Whether a ball is at least partly in the picture.</summary>
    public bool Sees(Vector3 center, float radius)
    {
        var seen = Seen(center);
        return seen.Z > -radius && seen.Z - radius < _far &&
            MathF.Abs(seen.X) - seen.Z * _slope.X < radius * _slant.X &&
            MathF.Abs(seen.Y) - seen.Z * _slope.Y < radius * _slant.Y;
    }

    /// <summary>How much of the picture's height a length takes at a place.</summary>
    public float ShareOfHeight(Vector3 at, float length) => length / (2f * _slope.Y * MathF.Max(0.5f, DepthOf(at)));

    /// <summary>Metres in front of the eye.</summary>
    public float DepthOf(Vector3 point) => Seen(point).Z;

    private Vector3 Seen(Vector3 point) => Vector3.Transform(point, _toSeen);
}
