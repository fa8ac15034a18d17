using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Collisions;

/// <summary>A shape that queries find, triggers feel and loose bodies bounce off. It moves and grows with its object.</summary>
public abstract class Collider : Component
{
    private readonly Action _markMoved; // made once: projectiles come and go by the hundred
    private bool _hasMoved;

    /// <summary>Felt but not solid: it tells the components of its own object who enters, stays and leaves.</summary>
    public bool IsTrigger { get; set; }

    /// <summary>Where the middle lies, as the object sees it.</summary>
    public Vector3 Center
    {
        get;
        set => Change(ref field, value);
    }

    /// <summary>The solid in the world, as it is now.</summary>
    public abstract CollisionShape Shape { get; }

    /// <summary>The upright box around the shape.</summary>
    public Bounds Bounds => new(Shape.Center, Shape.HalfBounds());

    internal int Slot { get; set; }

    /// <summary>Who is inside the trigger, as far as its object was told.</summary>
    internal Encounters Inside { get; }

    /// <summary>How many encounters others have with it.</summary>
    internal int TimesMet { get; set; }

    protected Collider()
    {
        Inside = new Encounters(this, Hook.OverlapBegin, Hook.OverlapStay, Hook.OverlapEnd);
        _markMoved = MarkMoved;
    }

    /// <summary>The nearest point of the solid; the given point itself when it is inside.</summary>
    public virtual Vector3 ClosestPoint(Vector3 point) => Shape.ClosestPoint(point);

    protected override void OnActivated()
    {
        Physics.Space.Add(this);
        Transform.OnMoved += _markMoved;
        OverlapWatch.Current.Add(this);
    }

    protected override void OnDeactivated()
    {
        Transform.OnMoved -= _markMoved;
        Physics.Space.Remove(this);
        OverlapWatch.Current.Remove(this);
    }

    /// <summary>For shapes that fill their <see cref="Shape"/> only in part.</summary>
    internal virtual bool Touches(in CollisionShape other) => true;

    /// <summary>The way out of the solid toward a point outside, and how far away the point is; zero when it is inside.</summary>
    internal virtual Vector3 NormalToward(Vector3 point, out float distance)
    {
        var offset = point - Shape.ClosestPoint(point);
        distance = offset.Length();
        return offset.Normalized();
    }

    internal virtual bool IsMetBy(in Sweep sweep, in CollisionShape shape, out float distance, out Vector3 normal) =>
        sweep.Meets(shape, out distance, out normal);

    /// <summary>Tells the components on the same object of an encounter. An end also reaches those that were just switched off.</summary>
    internal void CallHook(Hook hook, Collider other)
    {
        foreach (var component in Object.Answering(hook))
        {
            if (component.IsActivated || hook is Hook.OverlapEnd or Hook.ContactEnd)
                component.CallOverlap(hook, other);
        }
    }

    /// <summary>The shape as it stands in the world; from now on moves count again.</summary>
    internal CollisionShape Settle()
    {
        _hasMoved = false;
        return Shape;
    }

    /// <summary>Sets a value that changes the shape.</summary>
    private protected void Change<T>(ref T value, T changed)
    {
        value = changed;
        if (IsActivated)
            MarkMoved();
    }

    private void MarkMoved()
    {
        if (_hasMoved)
            return;
        _hasMoved = true;
        Physics.Space.MarkMoved(this);
    }
}
