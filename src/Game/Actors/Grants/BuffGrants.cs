/*
 * Turns a key into rows and passes them through the actor's buff container, either as a plain
 * grant or on behalf of a lease. The container calls back for the definition, group, effect and
 * duration and when a buff is added; what those callbacks need to know of the grant is in
 * _running, set for the length of one container call. A lease ends up attached to a slot, which
 * ties it to one buff: a new one if the container adds it, otherwise a stack that is already
 * there. RebindValues changes the values of an active buff without a new grant.
 */
using QV.Buffs;
using Velmoor.Game.Abilities;
using Velmoor.Game.Abilities.Buffs;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Gear;

namespace Velmoor.Game.Actors.Grants;

/// <summary>Puts the game's buff rows into an actor's container, each grant with its own values, and knows who holds them.</summary>
internal sealed class BuffGrants
{
    private readonly GameActor _host;
    private readonly Action<Buff> _onValuesChanged;
    private readonly Func<Buff, bool> _consumeGrantRefresh;
    private readonly List<OwnedBuffSlot> _slots = [];
    /// <summary>
    /// Null between grants. GrantBuffInternal alone sets it and puts the former value back.
    /// </summary>
    private RunningGrant? _running;
    /// <summary>
    /// Buffs whose refresh was already counted in the running grant; null until the first one is.
    /// </summary>
    private HashSet<Buff>? _refreshedByGrant;

    public BuffContainer Container { get; }

    public BuffGrants(GameActor host, Action<Buff> onValuesChanged)
    {
        _host = host;
        _onValuesChanged = onValuesChanged;
        _consumeGrantRefresh = ConsumeGrantRefresh;

        Container = new BuffContainer(host, ResolveBuffDefinition, CreateEffect, ResolveBuffGroup, ResolveDuration)
        {
            CreateBuff = SpareBuffs.Take,
        };
        Container.OnBuffAdded += RegisterOwnedBuff;
        Container.OnBuffRemoved += SpareBuffs.Keep;
    }

    /// <summary>
    /// Returns null when the container hands back no buff; the grant has then gone through
    /// ReapplyAtCap. Throws if the key resolves to no rows.
    /// </summary>
    public Buff? Grant(string key, GameActor? source, string? sourceKey, AffixSave? save) =>
        GrantBuffInternal(new RunningGrant(Resolve(key, source, save), source, sourceKey, save, Lease: null), reportExecution: true);

    /// <summary>
    /// Rows passed in must be non-empty and all carry the key of the lease, because Resolve and its
    /// check are skipped for them. Any exception disposes the lease before it travels on, so a
    /// failed grant leaves no live lease behind.
    /// </summary>
    public BuffGrantLease Acquire(BuffGrantLease lease, GameActor? source, bool reportExecution, IReadOnlyList<KivBuffData>? rows)
    {
        try
        {
            rows ??= Resolve(lease.Key, source, lease.Save);
            if (rows.Count == 0 || rows.Any(row => row.Key != lease.Key))
                throw new InvalidOperationException("Resolved Buff grant must contain only its requested key: " + lease.Key);

            GrantBuffInternal(new RunningGrant(rows, source, lease.SourceKey, lease.Save, lease), reportExecution);
            // RegisterOwnedBuff has attached the lease by now if a buff was added. A null slot
            // means that none was, for example at the cap, so the lease has to share a stack.
            if (lease is { Disposed: false, Slot: null })
                ShareExistingStack(lease);
            return lease;
        }
        catch
        {
            lease.Dispose();
            throw;
        }
    }

    /// <summary>
    /// Returns false for a buff that is null, no longer active or not built from a KivBuffData row,
    /// and throws if the new rows differ in stack group, periodic policy or expiry policy.
    /// </summary>
    public bool RebindValues(Buff? buff, GameActor? source, AffixSave? save)
    {
        if (buff?.RootBuffData is not KivBuffData current || !Container.ActiveBuffs.Contains(buff))
            return false;

        var rows = Resolve(buff.BuffKey, source, save);
        var next = rows[0];
        Require(next.StackBuffKey == current.StackBuffKey, "Buff value rebinding cannot change its stack group: ");
        Require(
            next.ReapplyStackKey == current.ReapplyStackKey && next.QueryStacksOnTick == current.QueryStacksOnTick,
            "Buff value rebinding cannot change periodic stack policy: ");
        Require(
            next.OnDurationExpired == current.OnDurationExpired && next.IndependentStackTimers == current.IndependentStackTimers,
            "Buff rebinding cannot change expiration policy: ");
        // Comes after the three checks, so that a mismatch throws before any state is taken over.
        next.TakeStateFrom(current);
        if (!buff.RebindValues(next, rows, source.OrNull() ?? _host))
            return false;

        _onValuesChanged(buff);
        return true;

        void Require(bool condition, string fault)
        {
            if (!condition)
                throw new InvalidOperationException(fault + buff.BuffKey);
        }
    }

    /// <summary>
    /// Never returns an empty list, which is why the callers may read the first row unchecked.
    /// </summary>
    private IReadOnlyList<KivBuffData> Resolve(string key, GameActor? source, AffixSave? save) =>
        BuffDefinitionResolver.Resolve(CombatRows.AllBuffs, key, _host, source.OrNull() ?? _host, save) is { Count: > 0 } rows
            ? rows
            : throw new InvalidOperationException("Missing native BuffData: " + key);

    private Buff? GrantBuffInternal(RunningGrant grant, bool reportExecution)
    {
        var outer = (_running, _refreshedByGrant); // whoever hears of this buff may grant another
        (_running, _refreshedByGrant) = (grant, null);
        try
        {
            var row = grant.Rows[0];
            // Has to be asked before the container grants, since HasBuff would afterwards be true
            // for a first application too. A key already held is reported again only without a
            // lease and with MaxStacks of at least 1.
            if (reportExecution && CountsAsExecution(row, grant.Lease))
                _host.NotifyNativeAbilityExecuted(row.Key);
            if (Container.Grant(row.Key, grant.Source, grant.SourceKey, row.RefreshesOnReapply) is { } buff)
                return buff;

            ReapplyAtCap(grant);
            return null;
        }
        finally
        {
            (_running, _refreshedByGrant) = outer;
        }
    }

    /// <summary>Periodic buffs report their ticks instead, and windows their stacks.</summary>
    private bool CountsAsExecution(KivBuffData row, BuffGrantLease? lease) =>
        (!Container.HasBuff(row.Key) || (lease is null && row.MaxStacks >= 1))
        && row.StackBuffKey.Length == 0
        && (!row.IsPeriodic || row.ReapplyStackKey.Length > 0);

    /// <summary>
    /// Runs when the container returned no buff, so the application must show its effect on the
    /// stacks already held.
    /// </summary>
    private void ReapplyAtCap(RunningGrant grant)
    {
        var row = grant.Rows[0];
        var stacks = StacksOf(row.Key);
        if (row is { HasExpiryPolicy: true, RefreshesOnReapply: false }) // no refresh has counted this application
        {
            foreach (var buff in stacks)
                (buff.RootBuffData as KivBuffData)?.AddReapplyStack?.Invoke();
        }

        // A leased grant stops here, because Acquire goes on to attach it to one of these stacks.
        if (grant.Lease is not null)
            return;
        // Only the first stack in container order is looked at. One created for a lease starts
        // with independent false, and this plain grant turns it over with its own source and save.
        if (stacks is [var oldest, ..] && SlotOf(oldest) is { Independent: false } slot)
            slot.MakeIndependent(grant.Source.OrNull() ?? _host, grant.Save);
        if (row.RestartVisualOnGrant)
            stacks.ForEach(BuffVisuals.Replay);
    }

    /// <summary>
    /// Called by the container in the middle of a grant. The key check passes over buffs of another
    /// key, and a buff from a plain grant gets no slot here.
    /// </summary>
    private void RegisterOwnedBuff(Buff buff)
    {
        if (_running?.Lease is { Disposed: false, Slot: null } lease && lease.Key == buff.BuffKey)
            new OwnedBuffSlot(_host, _slots, buff, independent: false).Attach(lease);
    }

    /// <summary>
    /// Spreads leases evenly: with stacks held by 2, 0 and 1 leases the second is taken, and a tie
    /// goes to the earlier one. A stack without a slot counts as 0 and gets one now. If no stack is
    /// left, the lease expires at once.
    /// </summary>
    private void ShareExistingStack(BuffGrantLease lease)
    {
        if (StacksOf(lease.Key).MinBy(buff => SlotOf(buff)?.LeaseCount ?? 0) is { } leastHeld)
            (SlotOf(leastHeld) ?? new OwnedBuffSlot(_host, _slots, leastHeld, independent: true)).Attach(lease);
        else
            lease.Expire();
    }

    private List<Buff> StacksOf(string key) => [.. Container.ActiveBuffs.Where(buff => buff.BuffKey == key)];
    private OwnedBuffSlot? SlotOf(Buff buff) => _slots.Find(slot => slot.Buff == buff);
    private BuffEffect? CreateEffect(QvBuffData row) => BuffEffects.Create((KivBuffData)row, _host, _consumeGrantRefresh);

    /// <summary>True once for each buff during a grant of its key: its refresh then stands for one more application.</summary>
    private bool ConsumeGrantRefresh(Buff buff) =>
        _running is { } grant && grant.Rows[0].Key == buff.BuffKey && (_refreshedByGrant ??= []).Add(buff);

    // The container asks for rows only during a grant, which has resolved them already.
    private QvBuffData ResolveBuffDefinition(string key) => _running!.Value.Rows[0];
    private IReadOnlyList<QvBuffData> ResolveBuffGroup(QvBuffData definition) => _running!.Value.Rows;

    /// <summary>
    /// A new stack that shares a timer takes over the time left on a running one: with 3 seconds
    /// left and a duration of 10 it gets 3. With 0 left it gets float.Epsilon, which keeps the
    /// duration positive. A buff already active, or a call outside a grant, gets the full duration.
    /// </summary>
    private float ResolveDuration(Buff buff, QvBuffData definition)
    {
        var row = (KivBuffData)definition;
        var duration = BuffDefinitionResolver.ResolveDuration(row, (buff.SourceActor as GameActor).OrNull() ?? _host);
        var joinsTimer = duration > 0f && row is { SharesTimer: true, RefreshesOnReapply: false } && _running is not null
            && !Container.ActiveBuffs.Contains(buff);
        return joinsTimer && FindTimedStack(row.Key) is { } running ? MathF.Max(running.RemainingDuration, float.Epsilon) : duration;
    }

    /// <summary>
    /// The first stack in container order that has a duration stands for the shared timer.
    /// </summary>
    private Buff? FindTimedStack(string key)
    {
        var buffs = Container.ActiveBuffs;
        for (var i = 0; i < buffs.Count; i++)
        {
            if (buffs[i].HasDuration && buffs[i].BuffKey == key)
                return buffs[i];
        }

        return null;
    }

    /// <summary>
    /// Rows is never empty, and its first row is the definition given to the container. Lease is
    /// null for a plain grant.
    /// </summary>
    private readonly record struct RunningGrant(
        IReadOnlyList<KivBuffData> Rows, GameActor? Source, string? SourceKey, AffixSave? Save, BuffGrantLease? Lease);
}
