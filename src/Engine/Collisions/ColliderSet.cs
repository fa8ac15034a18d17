namespace Velmoor.Engine.Collisions;

/// <summary>Colliders in the order of their ids, so that equal scenes give equal answers.</summary>
internal sealed class ColliderSet
{
    private const int FirstCapacity = 64; // else the set of a trigger in a crowd grows step by step, for minutes

    private readonly List<Collider> _colliders = [];

    public int Count => _colliders.Count;
    public Collider this[int index] => _colliders[index];

    public bool Contains(Collider collider) => Find(collider) >= 0;

    public bool Add(Collider collider)
    {
        var index = Find(collider);
        if (index >= 0)
            return false;
        _colliders.EnsureCapacity(FirstCapacity);
        _colliders.Insert(~index, collider);
        return true;
    }

    public bool Remove(Collider collider)
    {
        var index = Find(collider);
        if (index < 0)
            return false;
        _colliders.RemoveAt(index);
        return true;
    }

    public void Clear() => _colliders.Clear();

    /// <summary>Its index, or the complement of where it belongs.</summary>
    private int Find(Collider collider)
    {
        int low = 0, high = _colliders.Count - 1;
        while (low <= high)
        {
            var middle = (low + high) / 2;
            var id = _colliders[middle].Id;
            if (id == collider.Id)
                return middle;
            if (id < collider.Id)
                low = middle + 1;
            else
                high = middle - 1;
        }

        return ~low;
    }
}
