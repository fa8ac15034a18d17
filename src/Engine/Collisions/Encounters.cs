using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Collisions;

/// <summary>Whom a collider has met, and the hooks that tell its object when that begins, goes on and ends.</summary>
internal sealed class Encounters(Collider owner, Hook begin, Hook stay, Hook end)
{
    private readonly ColliderSet _met = new();

    /// <summary>Compares with whom it meets now.</summary>
    public void Update(ColliderSet now)
    {
        while (FindLeaver(now) is { } leaver) // asked anew each time: a hook may end others
            End(leaver);

        for (var i = 0; i < now.Count; i++)
        {
            var other = now[i];
            if (other.Object == owner.Object || !other.ActiveAndEnabled || !owner.ActiveAndEnabled)
                continue; // an earlier hook may have switched one of them off

            var isNew = _met.Add(other);
            if (isNew)
                other.TimesMet++;
            owner.CallHook(isNew ? begin : stay, other);
        }
    }

    public void End(Collider other)
    {
        if (!_met.Remove(other))
            return;
        other.TimesMet--;
        owner.CallHook(end, other);
    }

    public void EndAll()
    {
        while (_met.Count > 0)
            End(_met[0]);
    }

    private Collider? FindLeaver(ColliderSet now)
    {
        for (var i = 0; i < _met.Count; i++)
        {
            if (!now.Contains(_met[i]))
                return _met[i];
        }

        return null;
    }
}
