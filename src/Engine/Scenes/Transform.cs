using Velmoor.Engine.Ui;

namespace Velmoor.Engine.Scenes;

/// <summary>
/// Where an object stands: x right, y up, z forward, angles in degrees. World values are computed when they are read
/// and kept until the object or an ancestor moves.
/// </summary>
public sealed class Transform
{
    private readonly SceneObject _object;
    private Vector3 _localPosition;
    private Quaternion _localRotation = Quaternion.Identity;
    private Vector3 _localScale = Vector3.One;
    private Vector3 _position;
    private Quaternion _rotation = Quaternion.Identity;
    private Vector3 _scale = Vector3.One;
    private bool _isStale = true;

    /// <summary>The place has changed since somebody last read it. Raised once until it is read again.</summary>
    internal event Action? OnMoved;

    internal Transform(SceneObject owner) => _object = owner;

    public SceneObject Object => _object;

    /// <summary>The rectangle of an object on the screen. It settles its layout before its place is read.</summary>
    internal Box? Box { get; set; }

    public Vector3 LocalPosition
    {
        get
        {
            Box?.Settle();
            return _localPosition;
        }
        set
        {
            Box?.MoveTo(new Vector2(value.X, value.Y));
            if (_localPosition == value)
                return;
            _localPosition = value;
            MarkStale();
        }
    }

    public Quaternion LocalRotation
    {
        get => _localRotation;
        set
        {
            if (_localRotation == value)
                return;
            _localRotation = value;
            MarkStale();
        }
    }

    public Vector3 LocalScale
    {
        get => _localScale;
        set
        {
            if (_localScale == value)
                return;
            _localScale = value;
            MarkStale();
        }
    }

    public Vector3 Position
    {
        get
        {
            Settle();
            return _position;
        }
        set => LocalPosition = _object.Parent is { } parent ? parent.Transform.PointToLocal(value) : value;
    }

    public Quaternion Rotation
    {
        get
        {
            Settle();
            return _rotation;
        }
        set => LocalRotation = _object.Parent is { } parent
            ? Quaternion.Normalize(Quaternion.Conjugate(parent.Transform.Rotation) * value)
            : value;
    }

    /// <summary>The product of all scales up to the root, axis by axis.</summary>
    public Vector3 Scale
    {
        get
        {
            Settle();
            return _scale;
        }
    }

    /// <summary>Degrees around x (down), y (to the right) and z.</summary>
    public Vector3 Angles => Rotation.ToAngles();

    public Vector3 LocalAngles
    {
        get => LocalRotation.ToAngles();
        set => LocalRotation = Angle.Rotation(value);
    }

    public Vector3 Forward
    {
        get => Vector3.Transform(Vector3.UnitZ, Rotation);
        set => Rotation = Angle.Look(value);
    }

    public Vector3 Right => Vector3.Transform(Vector3.UnitX, Rotation);
    public Vector3 Up => Vector3.Transform(Vector3.UnitY, Rotation);

    /// <summary>From the object's own space into the world.</summary>
    public Matrix4x4 ToWorld
    {
        get
        {
            Settle();
            return Matrix4x4.CreateScale(_scale) * Matrix4x4.CreateFromQuaternion(_rotation) * Matrix4x4.CreateTranslation(_position);
        }
    }

    public Vector3 PointToWorld(Vector3 local)
    {
        Settle();
        return _position + Vector3.Transform(local * _scale, _rotation);
    }

    public Vector3 PointToLocal(Vector3 world)
    {
        Settle();
        var turned = Vector3.Transform(world - _position, Quaternion.Conjugate(_rotation));
        return new Vector3(Unscaled(turned.X, _scale.X), Unscaled(turned.Y, _scale.Y), Unscaled(turned.Z, _scale.Z));
    }

    public Vector3 DirectionToWorld(Vector3 local) => Vector3.Transform(local, Rotation);
    public Vector3 DirectionToLocal(Vector3 world) => Vector3.Transform(world, Quaternion.Conjugate(Rotation));

    public void Place(Vector3 position, Quaternion rotation)
    {
        Position = position;
        Rotation = rotation;
    }

    public void LookAt(Vector3 point) => Forward = point - Position;

    /// <summary>Turns and moves at once into the given world placement, whatever the parent.</summary>
    internal void KeepWorldPlacement(Vector3 position, Quaternion rotation, Vector3 scale)
    {
        Place(position, rotation);
        var parentScale = _object.Parent?.Transform.Scale ?? Vector3.One;
        LocalScale = new Vector3(Unscaled(scale.X, parentScale.X), Unscaled(scale.Y, parentScale.Y), Unscaled(scale.Z, parentScale.Z));
    }

    /// <summary>The layout puts the object somewhere.</summary>
    internal void PutOnScreen(Vector2 place)
    {
        if (_localPosition.X == place.X && _localPosition.Y == place.Y)
            return;
        _localPosition = new Vector3(place, _localPosition.Z);
        MarkStale();
    }

    internal void MarkStale()
    {
        if (_isStale)
            return; // then everything below is stale, too
        _isStale = true;
        if (Box is not null)
            Changes.MarkLook();
        OnMoved?.Invoke();
        foreach (var child in _object.ChildList)
            child.Transform.MarkStale();
    }

    private static float Unscaled(float value, float scale) => scale == 0f ? 0f : value / scale;

    private void Settle()
    {
        Box?.Settle();
        if (!_isStale)
            return;

        if (_object.Parent is { } parent)
        {
            var above = parent.Transform;
            above.Settle();
            _position = above._position + Vector3.Transform(_localPosition * above._scale, above._rotation);
            _rotation = above._rotation * _localRotation;
            _scale = above._scale * _localScale;
        }
        else
        {
            _position = _localPosition;
            _rotation = _localRotation;
            _scale = _localScale;
        }

        _isStale = false;
    }
}
