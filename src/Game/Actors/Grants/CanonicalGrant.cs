/*
 * Shares one running ability among its holders and disposes it when the last lets go. A holder
 * calls Acquire for a lease, and Begin then builds the ability with the source that leads at that
 * time. Disposing a lease leads to Release, which ends the grant or, if that lease led, binds the
 * ability to the next source. End can come from there, from the ability's callback or from the
 * actor's list.
 */
using Velmoor.Game.Abilities;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Gear;

namespace Velmoor.Game.Actors.Grants;

/// <summary>One running ability and all that hold it: leases, and maybe an innate source. Once ended, it is never used again.</summary>
/// <param name="forget">Takes it off the actor's list.</param>
internal sealed class CanonicalGrant(Action forget)
{
    private readonly List<Lease> _leases = [];
    private Lease? _current;
    private Lease? _innate;
    private bool _hasEnded;

    public KivAbility? Runtime { get; private set; }

    private Lease? Source => _current ?? _innate;

    public Lease Acquire(GameActor source, AffixSave? save)
    {
        var lease = new Lease(this, source, save);
        _leases.Add(lease);
        if (Source is null)
            _current = lease;
        return lease;
    }

    public void Begin(KivAbilityData definition, GameActor owner)
    {
        try
        {
            Runtime = new KivAbility(definition, owner, Source?.SourceActor, Source?.Save, End);
            if (_hasEnded)
                Runtime.Dispose(); // removed while it was being made
            else
                FollowSource();
        }
        catch
        {
            End();
            throw;
        }
    }

    public int CountSources() => _leases.Append(_innate).Select(lease => lease?.SourceActor).Where(actor => actor.Exists()).Distinct().Count();

    public void End()
    {
        if (_hasEnded)
            return;

        // Set before the rest, so that a call back into End from forget or Dispose returns at
        // once.
        _hasEnded = true;
        forget();
        _leases.Clear();
        _current = _innate = null;
        Runtime?.Dispose();
    }

    private void Release(Lease lease)
    {
        if (!_leases.Remove(lease))
            return;

        if (_leases.Count == 0 && _innate is null)
        {
            End();
        }
        else if (lease == _current)
        {
            // With leases A, B and C and no innate source, disposing A lets B lead, the oldest
            // left. With an innate source _current becomes null, and Source falls back to _innate.
            _current = _innate is null ? _leases[0] : null;
            FollowSource();
        }
    }

    private void FollowSource() => Runtime?.RebindSource(Source?.SourceActor, Source?.Save);

    internal sealed class Lease(CanonicalGrant grant, GameActor sourceActor, AffixSave? save) : IDisposable
    {
        public GameActor SourceActor => sourceActor;
        public AffixSave? Save => save;

        /// <summary>Its source keeps the ability after the lease is disposed.</summary>
        public void RetainInnate() => grant._innate = this;

        public void Dispose() => grant.Release(this);
    }
}
