/*
 * Answers a question in two steps: the grid names the slots nearby, then the colliders in those
 * slots are tested one by one. A slot is handed out by the grid and indexes three parallel arrays:
 * the collider, its shape where it stands, and that shape lowered by what Slopes gives for its
 * position. Moves are only queued, and the public queries work them off before they read the grid
 * or the arrays. Overlaps compare the lowered shapes too, while sweeps use only the shapes as they
 * stand.
 */
using System.Runtime.InteropServices;
using Velmoor.Engine.Areas;

namespace Velmoor.Engine.Collisions;

/// <summary>All colliders in play, by place. Whatever has moved is put right before the next question is answered.</summary>
internal sealed class ColliderSpace
{
    private readonly SpaceGrid _grid = new();
    private readonly List<Collider> _moved = [];
    private Collider?[] _colliders = new Collider?[64]; // by the grid's slot
    private CollisionShape[] _shapes = new CollisionShape[64];
    private CollisionShape[] _levelShapes = new CollisionShape[64]; // the same as on level ground

    public void Add(Collider collider)
    {
        var shape = collider.Settle();
        var slot = _grid.Add(shape.Center, shape.Reach);
        // The three arrays grow together, as one slot indexes them all: slot 64 is the first that
        // does not fit and makes them 128 long.
        if (slot >= _colliders.Length)
        {
            Array.Resize(ref _colliders, slot * 2);
            Array.Resize(ref _shapes, slot * 2);
            Array.Resize(ref _levelShapes, slot * 2);
        }

        // Must come before Place, which reads the collider's position from this array.
        _colliders[slot] = collider;
        Place(slot, shape);
        collider.Slot = slot;
    }

    public void Remove(Collider collider)
    {
        _grid.Remove(collider.Slot);
        _colliders[collider.Slot] = null;
        // A move may still be queued for it; without a slot, Refresh passes it over.
        collider.Slot = SpaceGrid.None;
    }

    public void MarkMoved(Collider collider) => _moved.Add(collider);

    /// <summary>Two things touch on a slope when they would on level ground: see <see cref="Slopes"/>.</summary>
    public void FindTouching(in CollisionShape shape, int layers, bool includeTriggers, ColliderSet found)
    {
        Refresh();
        FindTouching(shape, shape.Lowered(Slopes.HeightAt(shape.Center)), layers, includeTriggers, found);
    }

    /// <summary>All that touch a collider in play, itself included.</summary>
    public void FindTouching(Collider collider, ColliderSet found)
    {
        // The collider must hold a slot here, and its stored shapes are current only after this.
        Refresh();
        FindTouching(_shapes[collider.Slot], _levelShapes[collider.Slot], Layers.All, includeTriggers: true, found);
    }

    public bool FindFirst(Sweep sweep, int layers, bool includeTriggers, out RayHit first)
    {
        Refresh();
        first = default;
        var bounds = sweep.Bounds;
        foreach (var slot in _grid.Near(bounds.Center, bounds.HalfSize))
        {
            // The grid's order does not matter: a later hit replaces the first one unless that one
            // is nearer, or as near with a lower id.
            if (!TryMeet(sweep, slot, layers, includeTriggers, out var hit) || (first.Collider is not null && IsBefore(first, hit)))
                continue;
            first = hit;
            sweep = sweep.Shortened(hit.Distance);
        }

        return first.Collider is not null;
    }

    /// <summary>Everything on the way, the nearest first.</summary>
    public void FindAll(in Sweep sweep, int layers, bool includeTriggers, List<RayHit> found)
    {
        Refresh();
        found.Clear();
        var bounds = sweep.Bounds;
        foreach (var slot in _grid.Near(bounds.Center, bounds.HalfSize))
        {
            if (TryMeet(sweep, slot, layers, includeTriggers, out var hit))
                found.Add(hit);
        }

        CollectionsMarshal.AsSpan(found).Sort(static (a, b) => IsBefore(a, b) ? -1 : 1);
    }

    private void FindTouching(in CollisionShape shape, in CollisionShape levelShape, int layers, bool includeTriggers, ColliderSet found)
    {
        found.Clear();
        // Height is left out of the search, since lowering can bring together what stands far
        // apart: a centre at 11 where Slopes gives 10 compares as 1.
        foreach (var slot in _grid.Near(shape.Center, shape.HalfBounds() with { Y = float.PositiveInfinity }))
        {
            var collider = _colliders[slot]!;
            if (levelShape.Touches(_levelShapes[slot]) && Answers(collider, layers, includeTriggers) && collider.Touches(shape))
                found.Add(collider);
        }
    }

    private void Place(int slot, in CollisionShape shape)
    {
        _shapes[slot] = shape;
        _levelShapes[slot] = shape.Lowered(Slopes.HeightAt(_colliders[slot]!.Transform.Position));
    }

    private bool TryMeet(in Sweep sweep, int slot, int layers, bool includeTriggers, out RayHit hit)
    {
        hit = default;
        if (!sweep.Nears(_shapes[slot]))
            return false;

        var collider = _colliders[slot]!;
        if (!Answers(collider, layers, includeTriggers) || !collider.IsMetBy(sweep, _shapes[slot], out var distance, out var normal))
            return false;

        // The distance is that of the ball's centre, so the point lies one radius back against the
        // normal: a ball of radius 0.5 stopped with its centre 0.5 above a flat floor gives a
        // point on the floor.
        hit = new RayHit(collider, sweep.At(distance) - normal * sweep.Radius, normal, distance);
        return true;
    }

    /// <summary>
    /// Read afresh for each question, so a change of layer or a collider switched off counts
    /// without MarkMoved. Layer 2 gives bit 4, which Layers.Default lacks.
    /// </summary>
    private static bool Answers(Collider collider, int layers, bool includeTriggers) =>
        (1 << collider.Object.Layer & layers) != 0 && (includeTriggers || !collider.IsTrigger) && collider.ActiveAndEnabled;

    private static bool IsBefore(in RayHit a, in RayHit b) =>
        a.Distance < b.Distance || (a.Distance == b.Distance && a.Collider.Id < b.Collider.Id);

    private void Refresh()
    {
        if (_moved.Count == 0)
            return;

        foreach (var collider in _moved)
        {
            if (collider.Slot == SpaceGrid.None)
                continue; // has left play since
            var shape = collider.Settle();
            // The slot stays the same; the arrays and the grid must both get the new shape, or the
            // search and the tests would disagree.
            Place(collider.Slot, shape);
            _grid.Move(collider.Slot, shape.Center, shape.Reach);
        }

        _moved.Clear();
    }
}
