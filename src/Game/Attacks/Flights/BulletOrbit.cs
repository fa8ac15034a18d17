namespace Velmoor.Game.Attacks.Flights;

/// <summary>Spirals outward around its owner, or around where it began.</summary>
public sealed class BulletOrbit : Bullet
{
    private Vector3 _orbitOrigin;
    private float _currentRadius;
    private float _angle;

    public float InitialRadius { get; set; }

    /// <summary>Radians a second.</summary>
    public float OrbitSpeed { get; set; } = 1f;

    /// <summary>Metres a second.</summary>
    public float RadiusIncreaseSpeed { get; set; } = 1f;

    public bool OrbitAroundOwner { get; set; }

    protected override void InitializeFlight(Vector3 position, Vector3 direction) =>
        (_orbitOrigin, _currentRadius, _angle) = (position, InitialRadius, 0f);

    protected override void ProcessBullet()
    {
        _currentRadius += StepDeltaTime * RadiusIncreaseSpeed;
        _angle += StepDeltaTime * OrbitSpeed;
        Place = PointAt(_angle);
        Transform.Forward = PointAt(_angle + StepDeltaTime * OrbitSpeed) - Place;
    }

    private Vector3 PointAt(float angle) =>
        (OrbitAroundOwner ? OwnerPlace : _orbitOrigin) + new Vector3(MathF.Cos(angle), 0f, MathF.Sin(angle)) * _currentRadius;
}
