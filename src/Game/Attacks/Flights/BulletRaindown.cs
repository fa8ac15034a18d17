using Velmoor.Engine.Areas;

namespace Velmoor.Game.Attacks.Flights;

/// <summary>Falls straight down from where it is launched, while its shadow grows below it.</summary>
public sealed class BulletRaindown : Bullet, ILandingFlight
{
    private const float GroundHeight = 0.1f;

    private Vector3? _fullShadowScale;
    private float _startYPosition;

    /// <summary>Seconds for which it hangs before it falls.</summary>
    public float StartDelay { get; set; }

    /// <summary>Degrees; the direction of the launch does not count.</summary>
    public float YRotation { get; set; }

    public Transform? Shadow { get; set; }

    /// <summary>Kept on the ground below it; carries the shadow.</summary>
    public Transform? ShadowRoot { get; set; }

    /// <summary>Metres above the point of its launch at which it begins.</summary>
    public float LaunchHeight { get; set; }

    public Vector3 Destination => Slopes.Raise(Transform.Position with { Y = GroundHeight });

    public float Progress => MathF.Abs(_startYPosition - GroundHeight) < 1e-6f
        ? 1f
        : Math.Clamp((_startYPosition - Place.Y) / (_startYPosition - GroundHeight), 0f, 1f);

    protected override Vector3 ResolveLaunchPosition(Vector3 position) => position + Vector3.UnitY * LaunchHeight;

    protected override void InitializeFlight(Vector3 position, Vector3 direction)
    {
        Transform.Rotation = Angle.AroundUp(YRotation);
        _fullShadowScale ??= Shadow?.LocalScale; // once: a fall that ends early leaves it smaller
        _startYPosition = position.Y;
        CastYposition = GroundHeight;
        PlaceShadow();
    }

    protected override void ProcessBullet()
    {
        if (Time.Now - InitTime <= StartDelay)
            return;

        Speed += Acceleration * StepDeltaTime;
        Place -= Transform.Up * (Speed * StepDeltaTime);
        PlaceShadow();
    }

    private void PlaceShadow()
    {
        ShadowRoot?.Position = Destination;
        if (Shadow is null || _fullShadowScale is not { } full)
            return;

        var size = (0.5f + 0.5f * Progress) * full.X;
        Shadow.LocalScale = new Vector3(size, size, full.Z);
    }
}
