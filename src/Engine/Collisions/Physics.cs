using System.Runtime.InteropServices;
using Velmoor.Engine.Areas;

namespace Velmoor.Engine.Collisions;

/// <summary>
/// Asks what is where. Answers take every move into account that was made before the question, come in the order of the
/// colliders' ids and allocate nothing. A buffer that comes back full may have been too small. What touches counts as on level
/// ground (<see cref="Slopes"/>); rays and moving balls meet the world as it is.
/// </summary>
public static class Physics
{
    public static readonly Vector3 Gravity = new(0f, -9.81f, 0f);

    [ThreadStatic] private static ColliderSpace? _space;
    [ThreadStatic] private static ColliderSet? _touching;
    [ThreadStatic] private static List<RayHit>? _hits;

    internal static ColliderSpace Space => _space ??= new ColliderSpace();

    /// <summary>Writes the colliders that touch a ball, and returns how many.</summary>
    public static int OverlapSphere(Vector3 center, float radius, Span<Collider> found, int layers = Layers.All, bool includeTriggers = true) =>
        Overlap(CollisionShape.Sphere(center, radius), found, layers, includeTriggers);

    /// <summary>Writes the colliders that touch a thick line between two points, and returns how many.</summary>
    public static int OverlapCapsule(
        Vector3 from, Vector3 to, float radius, Span<Collider> found, int layers = Layers.All, bool includeTriggers = true) =>
        Overlap(CollisionShape.Capsule(from, to, radius), found, layers, includeTriggers);

    /// <summary>Writes the colliders that touch any shape, and returns how many.</summary>
    public static int Overlap(in CollisionShape shape, Span<Collider> found, int layers = Layers.All, bool includeTriggers = true)
    {
        var touching = _touching ??= new ColliderSet();
        Space.FindTouching(shape, layers, includeTriggers, touching);
        var count = Math.Min(touching.Count, found.Length);
        for (var i = 0; i < count; i++)
            found[i] = touching[i];
        return count;
    }

    /// <summary>The first surface on the way. What the ray starts in does not count.</summary>
    public static bool RayCast(
        Vector3 origin,
        Vector3 direction,
        out RayHit hit,
        float length = float.PositiveInfinity,
        int layers = Layers.Default,
        bool includeTriggers = true) =>
        Space.FindFirst(new Sweep(origin, direction, length, radius: 0f), layers, includeTriggers, out hit);

    /// <summary>The first surface that a moving ball meets. What it starts in does not count.</summary>
    public static bool SphereCast(
        Vector3 origin,
        float radius,
        Vector3 direction,
        out RayHit hit,
        float length = float.PositiveInfinity,
        int layers = Layers.Default,
        bool includeTriggers = true) =>
        Space.FindFirst(new Sweep(origin, direction, length, radius), layers, includeTriggers, out hit);

    /// <summary>Writes all that a moving ball meets, the nearest first, and returns how many.</summary>
    public static int SphereCastAll(
        Vector3 origin, float radius, Vector3 direction, Span<RayHit> found, float length, int layers = Layers.Default, bool includeTriggers = true)
    {
        var hits = _hits ??= [];
        Space.FindAll(new Sweep(origin, direction, length, radius), layers, includeTriggers, hits);
        var count = Math.Min(hits.Count, found.Length);
        CollectionsMarshal.AsSpan(hits)[..count].CopyTo(found);
        return count;
    }
}
