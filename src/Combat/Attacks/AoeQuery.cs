using Velmoor.Engine.Collisions;

namespace QV.Attacks;

/// <summary>Finds the targets in an area. Its buffer is reused, and grows with the largest crowd.</summary>
public sealed class AoeQuery
{
    private Collider[] _buffer = new Collider[16];

    /// <summary>Fills the list with the targets in a box or a sphere, each of them once.</summary>
    /// <param name="resolve">The target that a collider belongs to; null when it belongs to none.</param>
    public void Collect<TTarget>(
        bool isBox,
        Vector3 center,
        Quaternion rotation,
        Vector3 size,
        float radius,
        int layerMask,
        List<TTarget> targets,
        Func<Collider, TTarget?> resolve,
        Func<TTarget, bool> eligible,
        bool includeTriggers = true) where TTarget : class
    {
        targets.Clear();
        var area = isBox ? CollisionShape.Box(center, size * 0.5f, rotation) : CollisionShape.Sphere(center, radius);
        var found = Overlap(area, layerMask, includeTriggers);
        foreach (var collider in found)
        {
            if (resolve(collider) is { } target && eligible(target) && !targets.Contains(target))
                targets.Add(target);
        }

        found.Clear();
    }

    /// <summary>All colliders in an area, in the query's own buffer. The caller clears it, so that it keeps no objects alive.</summary>
    public Span<Collider> Overlap(in CollisionShape area, int layerMask, bool includeTriggers = true)
    {
        int count;
        while ((count = Physics.Overlap(area, _buffer, layerMask, includeTriggers)) == _buffer.Length) // there may be more
            _buffer = new Collider[count * 2];
        return _buffer.AsSpan(0, count);
    }
}
