using QV.Buffs;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Gear;

namespace Velmoor.Game.Actors.Grants;

/// <summary>One stack of a buff and the leases that hold it. The stack has the values of the oldest.</summary>
internal sealed class OwnedBuffSlot
{
    private readonly GameActor _host;
    private readonly List<OwnedBuffSlot> _hostSlots;
    private readonly List<BuffGrantLease> _leases = [];
    private GameActor _independentSource;
    private AffixSave? _independentSave;

    public Buff Buff { get; }
    public BuffGrantLease? Current { get; private set; }
    public int LeaseCount => _leases.Count;

    /// <summary>The stack was also granted without a lease, so it outlasts them.</summary>
    public bool Independent { get; private set; }

    private bool Live => _hostSlots.Contains(this) && _host.ActiveBuffs.Contains(Buff);
    private bool CanSpareLease => _leases.Count > (Current is null ? 0 : 1);

    public OwnedBuffSlot(GameActor host, List<OwnedBuffSlot> hostSlots, Buff buff, bool independent)
    {
        _host = host;
        _hostSlots = hostSlots;
        _independentSource = buff.SourceActor as GameActor ?? host;
        _independentSave = (buff.RootBuffData as KivBuffData)?.GrantSave;
        Buff = buff;
        Independent = independent;
        hostSlots.Add(this);
        buff.OnBuffRemoved += ExpireLeases;
    }

    public void Attach(BuffGrantLease lease)
    {
        _leases.Add(lease);
        lease.Slot = this;
        if (!Independent)
            Current ??= lease;
    }

    public void MakeIndependent(GameActor source, AffixSave? save)
    {
        Independent = true;
        _independentSource = source;
        _independentSave = save;
    }

    public void Rebind()
    {
        if (!Live)
            return;

        try
        {
            _host.RebindBuffValues(Buff, Current?.Source ?? _independentSource, Current is null ? _independentSave : Current.Save);
        }
        catch
        {
            _host.RemoveBuffInstance(Buff); // better none than one with the values of a source that has left
            throw;
        }
    }

    public void Release(BuffGrantLease lease)
    {
        _leases.Remove(lease);
        if (!Live)
        {
            ExpireLeases(Buff);
            return;
        }

        if (!Independent && _leases.Count == 0 && !TryTakeSpareLease())
        {
            _host.RemoveBuffInstance(Buff);
            return;
        }

        if (Current == lease)
        {
            Current = Independent ? null : _leases[0];
            Rebind();
        }

        if (_leases.Count == 0)
            Detach();
    }

    /// <summary>A lease that found the buff at its cap shares a stack, and now gets this one for itself.</summary>
    private bool TryTakeSpareLease()
    {
        var other = _hostSlots.Find(slot => slot != this && slot.Buff.BuffKey == Buff.BuffKey && slot.CanSpareLease && slot.Live);
        if (other is null)
            return false;

        var spare = other._leases[^1];
        other._leases.RemoveAt(other._leases.Count - 1);
        Attach(spare);
        return true;
    }

    private void ExpireLeases(Buff buff)
    {
        foreach (var lease in _leases)
            lease.Expire();
        _leases.Clear();
        Current = null;
        Detach();
    }

    private void Detach()
    {
        Buff.OnBuffRemoved -= ExpireLeases;
        _hostSlots.Remove(this);
    }
}
