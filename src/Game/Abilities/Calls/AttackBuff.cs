/*
 * Grants a buff through the AttackBuffScope of the hit being resolved and can hold leases on it
 * between hits. Execute asks the scope for the grant, Retain takes leases into _abortedCarry, and
 * the next Execute, a landed hit or CleanupState gives them back. Bind has to come first: a null
 * _owner means that the ability isn't at work, and Retain and Execute look at it again after
 * granting because a grant can end the ability.
 */
using Velmoor.Game.Abilities.Buffs;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Gear;

namespace Velmoor.Game.Abilities.Calls;

/// <summary>Grants a buff for the hit that is being resolved. When that one doesn't land, the buff waits for the next.</summary>
internal sealed class AttackBuff(string key, string sourceKey, Func<AbilityContext, GameActor?> findRecipient) : AbilityEffect, IAttackBuffGrantor
{
    private readonly List<BuffGrantLease> _abortedCarry = [];
    private GameActor? _owner;
    private bool _hasLandedHit;

    /// <summary>Once a hit has landed, all later ones get two stacks.</summary>
    public bool CarryAfterHit { get; init; }

    /// <summary>Nothing waits for the next hit.</summary>
    public bool CurrentHitOnly { get; init; }

    /// <summary>The value counts once for everybody who grants the ability.</summary>
    public bool PerSource { get; init; }

    public string BuffKey => key;
    public string AbilityKey => sourceKey;

    public override void Bind(GameActor owner)
    {
        _owner = owner;
        owner.RetainAttackScopedAbility();
        owner.OnAttackAfterHit.Add(AfterHit);
    }

    public override void Rebind(GameActor source, AffixSave? save)
    {
        // Goes through a copy, so that the loop survives a change to the list while a lease is
        // rebound.
        foreach (var lease in _abortedCarry.ToArray())
            lease.Rebind(source, save);
    }

    public override void CleanupState()
    {
        _owner?.OnAttackAfterHit.Remove(AfterHit);
        _owner?.ReleaseAttackScopedAbility();
        // Cleared before the leases go, so that a Retain reached from their disposal takes no new
        // ones.
        _owner = null;
        ReleaseRetained();
        AttackBuffScope.Current?.Release(this);
    }

    public void Retain(AttackBuffRequest request, IReadOnlyList<KivBuffData> rows, int stackCount)
    {
        // The tests are repeated for each stack, since acquiring the first may already end the
        // ability or remove the recipient.
        for (var i = 0; i < stackCount && !CurrentHitOnly && _owner is not null && request.Recipient.Exists(); i++)
            _abortedCarry.Add(request.Recipient.AcquireBuff(key, request.Source, sourceKey, request.Save, reportExecution: false, rows));
        if (_owner is null)
            ReleaseRetained(); // the ability ended during the grant
    }

    public void ReleaseRetained()
    {
        // The list is emptied before any lease is disposed of: a call that leads back here then
        // finds nothing to release twice.
        var leases = _abortedCarry.ToArray();
        _abortedCarry.Clear();
        foreach (var lease in leases)
            lease.Dispose();
    }

    protected override void Execute(AbilityContext context)
    {
        var scope = FindScope(context.Attacker, context.Defender)
            ?? throw new InvalidOperationException("GrantBuffForAttack requires an active matching AttackHit scope.");
        // Has to be read before ReleaseRetained empties the list. With CarryAfterHit, one live
        // lease from an aborted hit is enough for 2 stacks; with neither lease nor landed hit it
        // stays at 1.
        var stacks = CarryAfterHit && (_hasLandedHit || _abortedCarry.Exists(static lease => !lease.Disposed)) ? 2 : 1;
        ReleaseRetained();
        // Three sources give a multiplier of 3, and a count of 0 still gives 1.
        var multiplier = PerSource ? Math.Max(1, context.Owner.CountCanonicalAbilitySources(sourceKey)) : 1;
        var lease = scope.Grant(new AttackBuffRequest(this, findRecipient(context), context.SourceActor, context.Save, stacks, multiplier));
        // CleanupState ran during the grant and couldn't know this lease, so it is given back
        // here.
        if (_owner is null)
            lease?.Dispose();
    }

    private static AttackBuffScope? FindScope(GameActor? attacker, GameActor? defender) =>
        AttackBuffScope.Current is { } scope && scope.Attacker == attacker && scope.Defender == defender ? scope : null;

    private void AfterHit(AttackMessage message)
    {
        FindScope(message.attacker, message.defender)?.Release(this);
        ReleaseRetained();
        _hasLandedHit = true;
    }
}
