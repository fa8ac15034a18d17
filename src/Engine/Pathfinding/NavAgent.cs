using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Pathfinding;

/// <summary>
/// Keeps a character on walkable ground: walks it to a destination around walls and others, or moves it as it is told.
/// Switched on, it takes hold of the nearest ground; switched off, it leaves the transform alone.
/// </summary>
public sealed class NavAgent : Component
{
    private const float Arrived = 0.01f; // metres

    private readonly NavPath _path = new();
    private NavSurface? _surface;
    private int _nextCorner;
    private int _plannedOn; // the version of the ground
    private Vector3 _destination;
    private Vector3 _velocity;
    private Vector3 _drift; // what pulls add to its own walking
    private bool _isDriven;
    private bool _isPulled;
    private bool _isOffCourse;

    public float Radius { get; set; } = 0.4f;

    /// <summary>Metres a second.</summary>
    public float Speed { get; set; } = 3.5f;

    /// <summary>Degrees a second.</summary>
    public float AngularSpeed { get; set; } = 720f;

    /// <summary>It stops this far before its destination.</summary>
    public float StoppingDistance { get; set; }

    /// <summary>Where it may walk, as a mask of <see cref="NavAreas"/>.</summary>
    public int Areas { get; set; } = NavAreas.All;

    public int AgentType { get; set; }

    /// <summary>Walks around others, and others around it.</summary>
    public bool AvoidsOthers { get; set; } = true;

    /// <summary>Whoever has the higher number gives way.</summary>
    public int AvoidancePriority { get; set; } = 50;

    /// <summary>Steps aside for others of its own priority while it stands, too. Whoever walks always does.</summary>
    public bool MakesRoom { get; set; }

    /// <summary>
    /// Whoever makes room steps out of it, whatever the priorities, but not while it rushes past. Where a wall leaves somebody of a
    /// lower <see cref="AvoidancePriority"/> no room, it draws back itself.
    /// </summary>
    public bool IsSolid { get; set; }

    /// <summary>Turns the transform the way it walks.</summary>
    public bool UpdatesRotation { get; set; } = true;

    /// <summary>Stays where it is and keeps its path.</summary>
    public bool IsStopped { get; set; }

    public bool IsOnMesh => ActiveAndEnabled && _surface is { ActiveAndEnabled: true, Mesh: not null };

    /// <summary>How far the border at which its ground stops it is from the edge that one sees.</summary>
    public float BorderGap => _surface?.AgentRadius ?? 0f;

    public bool HasPath => _path.Status != NavPathStatus.Invalid;

    /// <summary>Where it walks to, or where it is when it has no path. Setting it finds a path at once.</summary>
    public Vector3 Destination
    {
        get => HasPath ? _destination : Transform.Position;
        set
        {
            if (IsOnMesh && !(HasPath && value == _destination && _plannedOn == _surface!.Version))
                Plan(value);
        }
    }

    /// <summary>The corner of its path that it walks to now, or where it is when it has no path.</summary>
    public Vector3 NextCorner => HasPath ? _path.Corners[_nextCorner] : Transform.Position;

    /// <summary>Along the path; 0 without one.</summary>
    public float RemainingDistance =>
        HasPath ? Vector3.Distance(Transform.Position, NextCorner) + _path.LengthFrom(_nextCorner) : 0f;

    /// <summary>How it walked last. Whoever sets it drives the agent with <see cref="Move"/> that frame: it then takes no step of its own.</summary>
    public Vector3 Velocity
    {
        get => _velocity + _drift;
        set
        {
            _velocity = value;
            _drift = Vector3.Zero;
            _isDriven = true;
        }
    }

    internal int Slot { get; set; }

    /// <summary>It was on its way in its last step, and minded others.</summary>
    internal bool IsWalking { get; private set; }

    /// <summary>It wanted to walk in its last step, and others kept it from going straight.</summary>
    internal bool IsHeldUp { get; private set; }

    /// <summary>The degrees by which it last turned aside for others.</summary>
    internal float LastTurn { get; set; }

    protected override void OnActivated()
    {
        SnapToGround();
        Crowd.Current.Add(this);
    }

    protected override void OnDeactivated()
    {
        Crowd.Current.Remove(this);
        ResetPath();
        _surface = null;
        _velocity = _drift = Vector3.Zero;
        _isDriven = IsWalking = IsHeldUp = false;
    }

    /// <summary>Speeds up its drift and moves it by that; its own walk goes on. The drift ends with the first frame without a pull.</summary>
    public void Pull(Vector3 acceleration, float seconds)
    {
        _isPulled = true;
        var before = _drift;
        _drift += acceleration * seconds;
        Move((before + _drift) / 2f * seconds); // by the mean, or it would get farther in long frames
    }

    /// <summary>Moves it now, sliding along the border of the ground.</summary>
    public void Move(Vector3 offset)
    {
        if (IsOnMesh)
            Shift(_surface!.Slide(Transform.Position, offset, Areas));
    }

    /// <summary>Puts it on the ground near a point, wherever that is, and drops its path. False when there is no ground.</summary>
    public bool Warp(Vector3 point)
    {
        if (!ActiveAndEnabled || Navigation.FindGround(point, Areas, AgentType, out var nearest) is not { } surface)
            return false;

        ResetPath();
        _surface = surface;
        Transform.Position = nearest.Position;
        return true;
    }

    public void ResetPath() => _path.Clear();

    /// <summary>Finds the way to a point without walking it. False when the agent is off the ground.</summary>
    public bool CalculatePath(Vector3 point, NavPath path)
    {
        path.Clear();
        return IsOnMesh && Navigation.FindPath(Transform.Position, point, path, Areas, AgentType);
    }

    internal void Walk(float seconds)
    {
        SnapToGround();
        if (!_isPulled)
            _drift = Vector3.Zero;
        _isPulled = IsWalking = IsHeldUp = false;
        if (_isDriven)
        {
            _isDriven = false;
            return;
        }

        _velocity = Vector3.Zero;
        if (!IsOnMesh || !HasPath || IsStopped || seconds == 0f)
            return;

        KeepCourse();
        var toCorner = NextCorner - Transform.Position;
        var left = MathF.Min(RemainingDistance - StoppingDistance, Speed * seconds);
        if (left <= Arrived * 0.1f)
            return;

        IsWalking = AvoidsOthers;
        var wanted = toCorner.Flat().Normalized() * MathF.Min(Speed, MathF.Min(left, toCorner.Length()) / seconds);
        _velocity = Crowd.Current.Avoid(this, wanted);
        _isOffCourse = IsHeldUp = _velocity != wanted;
        Transform.Position = _surface!.Slide(Transform.Position, _velocity * seconds, Areas);
        if (UpdatesRotation && _velocity != Vector3.Zero)
            Transform.Rotation = Angle.Toward(Transform.Rotation, Angle.Look(_velocity), AngularSpeed * seconds);
    }

    /// <summary>Whoever moved the transform, or changed the ground, has moved the agent.</summary>
    private void SnapToGround()
    {
        _surface = Navigation.FindGround(Transform.Position, Areas, AgentType, out var nearest);
        if (_surface is not null && nearest.Position != Transform.Position)
            Shift(nearest.Position);
    }

    /// <summary>Puts it somewhere beside its path.</summary>
    private void Shift(Vector3 position)
    {
        Transform.Position = position;
        _isOffCourse = true;
    }

    private void Plan(Vector3 destination)
    {
        Navigation.FindPath(Transform.Position, destination, _path, Areas, AgentType);
        _destination = destination;
        _plannedOn = _surface!.Version;
        _nextCorner = Math.Min(1, _path.Corners.Count - 1);
        _isOffCourse = false;
    }

    /// <summary>
    /// Turns to the next corner when this one is reached or no longer in the way,
    /// and looks for a new path when it was pushed off the old one.
    /// </summary>
    private void KeepCourse()
    {
        if (_plannedOn != _surface!.Version || (_isOffCourse && IsBlocked(_nextCorner)))
            Plan(_destination);

        _isOffCourse = false;
        var isLast = _nextCorner == _path.Corners.Count - 1;
        if (!isLast && ((_path.Corners[_nextCorner] - Transform.Position).Flat().Length() < Arrived || !IsBlocked(_nextCorner + 1)))
            _nextCorner++;
    }

    private bool IsBlocked(int corner) => Navigation.RayCast(Transform.Position, _path.Corners[corner], out _, Areas, AgentType);
}
