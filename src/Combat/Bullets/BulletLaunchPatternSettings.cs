using Velmoor.Engine.Areas;

namespace QV.Bullets;

/// <summary>How the shots of one launch are laid out.</summary>
public enum BulletLaunchPattern
{
    Single = 0,

    /// <summary>Side by side in an arc before the shooter.</summary>
    Fan = 1,

    /// <summary>Evenly around a centre, each flying outward.</summary>
    Radial = 2,

    /// <summary>Anywhere in a ring on the ground, all flying the same way.</summary>
    Scatter = 3,
}

/// <summary>A pattern of shots. Angles are in degrees; arcs are measured from the left of the aim, with 90 straight ahead.</summary>
public sealed record BulletLaunchPatternSettings
{
    private const float HalfCircle = 180f;

    public BulletLaunchPattern Kind { get; init; }

    public int Count
    {
        get => Kind == BulletLaunchPattern.Single ? 1 : Math.Max(field, 1);
        init;
    } = 1;

    public float MinArc
    {
        get => Math.Clamp(field, 0f, HalfCircle);
        init;
    } = 60f;

    public float MaxArc
    {
        get => Math.Clamp(field, MinArc, HalfCircle);
        init;
    } = 120f;

    public float MinRadius
    {
        get => MathF.Max(field, 0f);
        init;
    }

    public float MaxRadius
    {
        get => MathF.Max(field, MinRadius);
        init;
    }

    /// <summary>Turns the ring of a radial pattern.</summary>
    public float RadialPhase { get; init; }

    /// <summary>Makes one shot after the other with its place and direction.</summary>
    /// <param name="countOverride">Instead of <see cref="Count"/>, unless it is negative.</param>
    /// <param name="shots">A list to add them to, instead of a new one.</param>
    /// <param name="additionalArc">Widens a fan, and spreads the shots of a single pattern.</param>
    public List<T> Build<T>(
        Vector3 center,
        Vector3 forward,
        bool ignoreRotation,
        Func<Vector3, Quaternion, T> create,
        int countOverride = -1,
        float additionalArc = 0f,
        List<T>? shots = null)
    {
        var count = Math.Max(countOverride >= 0 ? countOverride : Count, 1);
        shots ??= new List<T>(count);
        var aim = ignoreRotation ? Quaternion.Identity : Angle.Look(forward.LengthSquared() > 1e-4f ? forward : Vector3.UnitZ);
        for (var i = 0; i < count; i++)
        {
            var (offset, turn) = Place(i, count, additionalArc, aim);
            shots.Add(create(Slopes.Follow(center, offset), turn));
        }

        return shots;
    }

    private (Vector3 Offset, Quaternion Turn) Place(int shot, int count, float additionalArc, Quaternion aim)
    {
        var part = count == 1 ? 0.5f : (float)shot / (count - 1);
        switch (Kind)
        {
            case BulletLaunchPattern.Single when count > 1 && additionalArc > 0f:
                var spread = MathF.Min(additionalArc, HalfCircle);
                return (Vector3.Zero, aim * Angle.AroundUp(-spread / 2f + spread * part));

            case BulletLaunchPattern.Fan:
                var left = Math.Clamp(MinArc - additionalArc / 2f, 0f, HalfCircle);
                var right = Math.Clamp(MaxArc + additionalArc / 2f, left, HalfCircle);
                return (Vector3.Zero, aim * Angle.AroundUp(left + (right - left) * part - 90f));

            case BulletLaunchPattern.Radial:
                var turn = aim * Angle.AroundUp(shot * 360f / count + RadialPhase);
                var distance = MinRadius == MaxRadius ? MinRadius : Dice.Range(MinRadius, MaxRadius);
                return (distance * Vector3.Transform(Vector3.UnitZ, turn), turn);

            case BulletLaunchPattern.Scatter when MaxRadius > 0f:
                var angle = 2f * MathF.PI * Dice.Value;
                var (inner, outer) = (MinRadius * MinRadius, MaxRadius * MaxRadius);
                var radius = MathF.Sqrt(inner + (outer - inner) * Dice.Value); // the root spreads them evenly over the ring
                return (new Vector3(MathF.Sin(angle) * radius, 0f, MathF.Cos(angle) * radius), aim);

            default:
                return (Vector3.Zero, aim);
        }
    }
}
