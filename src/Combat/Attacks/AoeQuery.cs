using Velmoor.Engine.Collisions;

namespace QV.Attacks;

/// <summary>Finds whom an area reaches. Each attack keeps its own, which remembers how much room a crowd needs.</summary>
public sealed class AoeQuery
{
    private Collider[] _buffer = new Collider[16];

    /// <summary>Fills the list with the targets in a box or, when it is none, in a ball, each of them once.</summary>
    /// <param name="resolve">The target that a collider belongs to; null when it belongs to none.</param>
    public void Collect<TTarget>(
        bool isBox,
        Vector3 centre,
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
        var area = isBox ? CollisionShape.Box(centre, size * 0.5f, rotation) : CollisionShape.Sphere(centre, radius);
        var count = Physics.Overlap(area, _buffer, layerMask, includeTriggers);
        while (count == _buffer.Length) // there may be more
        {
            _buffer = new Collider[count * 2];
            count = Physics.Overlap(area, _buffer, layerMask, includeTriggers);
        }

        var found = _buffer.AsSpan(0, count);
        foreach (var collider in found)
        {
            if (resolve(collider) is { } target && eligible(target) && !targets.Contains(target))
                targets.Add(target);
        }

        found.Clear();
    }
}
