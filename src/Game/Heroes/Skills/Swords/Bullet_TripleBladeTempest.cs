using Velmoor.Game.Attacks.Flights;

namespace Velmoor.Game.Heroes.Skills.Swords;

/// <summary>A blade that flies an S to its target at an even speed, and then the same S again and again.</summary>
public sealed class Bullet_TripleBladeTempest : BulletProjectile
{
    private const int Segments = 64;
    private const float LeastSquared = 0.0001f;

    private readonly Vector3[] _curvePoints = new Vector3[Segments + 1];
    private readonly float[] _arcLengths = new float[Segments + 1];
    private Vector3 _forward;
    private Vector3 _side;
    private float _curveDistance;
    private float _pathDistance;
    private int _segment;

    public required Attack_TempestContact contactAttack { get; init; }

    /// <summary>Metres by which it swings out.</summary>
    public float curveWidth { get; set; } = 3f;

    // The length of one S along the line of flight
    public float minimumCurveDistance { get; set; } = 2.5f;
    public float maximumCurveDistance { get; set; } = 7f;

    /// <summary>As on level ground.</summary>
    public Vector3 LaunchOrigin { get; private set; }
    public float LateralDisplacement => Vector3.Dot(Place - LaunchOrigin, _side);

    protected override void OnDeactivated()
    {
        contactAttack.ResetContact();
        base.OnDeactivated();
    }

    /// <summary>Scales the swing; with a minus it begins to the left.</summary>
    public void SetCurveDirection(float multiplier)
    {
        _segment = 1;
        _curvePoints[0] = LaunchOrigin;
        for (var i = 1; i <= Segments; i++)
        {
            var share = (float)i / Segments;
            _curvePoints[i] = LaunchOrigin + _forward * (share * _curveDistance) + _side * (MathF.Sin(MathF.Tau * share) * curveWidth * multiplier);
            _arcLengths[i] = _arcLengths[i - 1] + Vector3.Distance(_curvePoints[i - 1], _curvePoints[i]);
        }
    }

    protected override void ResetGameComponents()
    {
        base.ResetGameComponents();
        contactAttack.ResetContact();
    }

    protected override void InitializeFlight(Vector3 position, Vector3 direction)
    {
        base.InitializeFlight(position, direction);
        LaunchOrigin = position;
        _forward = direction.Flat().Normalized() is var flat && flat != Vector3.Zero ? flat : Vector3.UnitZ;
        _side = Vector3.Cross(Vector3.UnitY, _forward);

        var aim = Target ?? Owner?.Target.OrNull()?.Transform;
        var distance = aim is null ? maximumCurveDistance : Vector3.Dot(aim.Position - position, _forward);
        _curveDistance = Math.Clamp(distance, minimumCurveDistance, MathF.Max(minimumCurveDistance, maximumCurveDistance));
        _pathDistance = 0f;
        SetCurveDirection(1f);
    }

    protected override void ProcessBullet()
    {
        _pathDistance += Speed * StepDeltaTime;
        var (previous, current) = (Transform.Position, FindPointAt(_pathDistance));
        var step = current - Place;
        DistanceTraveled += step.Length();
        Place = current;
        if (step.LengthSquared() > LeastSquared)
            Transform.Rotation = Angle.Look(step);
        contactAttack.ProcessSweep(previous, Transform.Position);
    }

    private Vector3 FindPointAt(float pathDistance)
    {
        var cycles = MathF.Floor(pathDistance / _arcLengths[Segments]);
        var local = pathDistance - cycles * _arcLengths[Segments];
        if (local < _arcLengths[_segment - 1])
            _segment = 1;
        while (local > _arcLengths[_segment] && _segment < Segments)
            _segment++;

        var (start, length) = (_arcLengths[_segment - 1], _arcLengths[_segment] - _arcLengths[_segment - 1]);
        var share = length > 0f ? Math.Clamp((local - start) / length, 0f, 1f) : 0f;
        return Vector3.Lerp(_curvePoints[_segment - 1], _curvePoints[_segment], share) + _forward * (cycles * _curveDistance);
    }
}
