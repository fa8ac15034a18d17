using System.Runtime.ExceptionServices;
using Velmoor.Game.Abilities.Buffs;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks.Rows;

namespace Velmoor.Game.Abilities;

/// <summary>
/// Brackets one hit, for buffs that last no longer than it. Open it before the hit is resolved, call
/// <see cref="CompleteReturnedHit"/> when that gave a record, and always dispose it. A hit within a hit has a scope within a scope.
/// </summary>
public sealed class AttackBuffScope : IDisposable
{
    private readonly AttackBuffScope? _parent;
    private readonly List<AttackBuffLease> _leases = [];
    private bool _isDisposed;

    [field: ThreadStatic]
    public static AttackBuffScope? Current { get; private set; }

    public GameActor Attacker { get; }
    public GameActor Defender { get; }
    public AttackData? AttackData { get; }

    public AttackBuffScope(GameActor attacker, GameActor defender, AttackData? attackData)
    {
        (Attacker, Defender, AttackData) = (attacker, defender, attackData);
        _parent = Current;
        Current = this;
    }

    /// <summary>Null when nothing could grant a buff for this hit.</summary>
    public static AttackBuffScope? OpenIfNeeded(GameActor? attacker, GameActor? defender, AttackData? attackData) =>
        attacker is not null && defender is not null
        && (Current is not null || attacker.HasAttackScopedAbilities || attacker.owner is { HasAttackScopedAbilities: true })
            ? new AttackBuffScope(attacker, defender, attackData)
            : null;

    /// <summary>A hit that landed has released its buffs. Those that are left were dodged or blocked, and may be kept for the next.</summary>
    public void CompleteReturnedHit()
    {
        var leases = _leases.ToArray();
        try
        {
            foreach (var lease in leases)
                lease.RetainAfterAbortedHit();
        }
        catch (Exception fault)
        {
            if (TryEach(leases, static lease => lease.RollbackRetention()) is { Count: > 0 } more)
                throw new AggregateException([fault, .. more]);
            throw;
        }
    }

    public void Dispose()
    {
        if (_isDisposed)
            return;

        _isDisposed = true;
        var faults = TryEach([.. Enumerable.Reverse(_leases)], static lease => lease.Dispose());
        _leases.Clear();
        Current = _parent;
        if (faults.Count > 0)
            ExceptionDispatchInfo.Throw(faults[0]);
    }

    /// <summary>The same grant twice in a hit gives the same lease. In a hit within a hit, the outer lease gets one more stack.</summary>
    internal AttackBuffLease? Grant(AttackBuffRequest request)
    {
        if (Current != this)
            throw new InvalidOperationException("No active attack Buff scope.");
        if (!request.Recipient.Exists())
            return null;
        if (FindLeaseOf(request.Grantor, request.Recipient) is { } same)
            return same;

        AttackBuffLease? carried = null;
        for (var outer = _parent; outer is not null && carried is null; outer = outer._parent)
            carried = outer.FindLeaseOf(request.Grantor, recipient: null);

        var lease = carried ?? new AttackBuffLease();
        lease.Bind(request, stacksSoFar: carried?.StackCount ?? 0);
        if (carried is null)
            _leases.Add(lease);
        return lease;
    }

    /// <summary>Ends what one effect has granted, here and in the scopes around.</summary>
    internal void Release(IAttackBuffGrantor grantor)
    {
        for (var scope = this; scope is not null; scope = scope._parent)
        {
            while (scope.FindLeaseOf(grantor, recipient: null) is { } lease)
                lease.Dispose();
        }
    }

    private static List<Exception> TryEach(AttackBuffLease[] leases, Action<AttackBuffLease> step)
    {
        var faults = new List<Exception>();
        foreach (var lease in leases)
        {
            try
            {
                step(lease);
            }
            catch (Exception fault)
            {
                faults.Add(fault);
            }
        }

        return faults;
    }

    private AttackBuffLease? FindLeaseOf(IAttackBuffGrantor grantor, GameActor? recipient) =>
        _leases.Find(lease => !lease.Disposed && lease.Request.Grantor == grantor && (recipient is null || lease.Request.Recipient == recipient));
}
