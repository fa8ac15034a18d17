/*
 * Keeps a stat buff on its recipient for the length of one hit. AttackBuffScope binds a lease when
 * an effect grants it and disposes of it when the hit is over. Bind resolves and checks the rows,
 * takes off what was on, and puts on the new stacks through a private Buff. When the hit did not
 * land, RetainAfterAbortedHit ends the lease and hands its rows to the grantor, and
 * RollbackRetention takes that back. Once Disposed is true it stays so.
 */
using QV.Buffs;
using QV.GameActors;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Actors;
using Velmoor.Game.Gear;

namespace Velmoor.Game.Abilities.Buffs;

/// <summary>An effect that grants one buff for single hits.</summary>
internal interface IAttackBuffGrantor
{
    string BuffKey { get; }
    string AbilityKey { get; }

    /// <summary>The hit did not land: the grantor may keep the buff by its own means.</summary>
    /// <param name="rows">Those of one stack.</param>
    void Retain(AttackBuffRequest request, IReadOnlyList<KivBuffData> rows, int stackCount);

    /// <summary>
    /// Undoes Retain, and has to cope with one that threw partway.
    /// </summary>
    void ReleaseRetained();
}

internal readonly record struct AttackBuffRequest(
    IAttackBuffGrantor Grantor, GameActor? Recipient, GameActor? Source, AffixSave? Save, int StackCount, int ValueMultiplier);

/// <summary>A buff for one hit. It changes the recipient's stats without being among its buffs, so nothing shows it.</summary>
internal sealed class AttackBuffLease : IDisposable
{
    private readonly Buff _buff = new();
    private IReadOnlyList<KivBuffData> _rows = [];
    private bool _isApplying;
    private bool _isRetained;

    public AttackBuffRequest Request { get; private set; }
    public int StackCount { get; private set; }
    public bool Disposed { get; private set; }

    /// <summary>Applies the buff, in place of what it applied so far.</summary>
    public void Bind(AttackBuffRequest request, int stacksSoFar)
    {
        var rows = ResolveRows(request);
        // A MaxStacks of 0 means no cap.
        var cap = rows[0].MaxStacks == 0 ? int.MaxValue : rows[0].MaxStacks;
        // A carried lease gains one stack up to the cap, unless the request asks for more. With a
        // cap of 3 and a request of 1, 2 stacks become 3, and 3 stay 3. A request above the cap
        // throws below.
        var stacks = Math.Max(request.StackCount, Math.Min(stacksSoFar + 1, cap));
        Require(stacks <= cap, "Attack Buff stack count exceeds its authored cap: ", request);
        Require(stacks == 1 || AreAdditive(rows), "Carried attack Buffs require additive stats: ", request);

        // Comes after the checks, so a request that is refused leaves the earlier buff in place.
        _buff.Remove();
        (Request, _rows, StackCount) = (request, rows, stacks);
        // A lease that has ended records the request but puts nothing on.
        if (!Disposed)
            Apply();
    }

    public void RetainAfterAbortedHit()
    {
        if (Disposed)
            return;

        // The buff comes off before the grantor keeps its own, or the stats would count twice for
        // a while.
        Dispose();
        // Set before the call, so that a Retain that throws is rolled back too.
        _isRetained = true;
        Request.Grantor.Retain(Request, _rows, StackCount);
    }

    public void RollbackRetention()
    {
        if (!_isRetained)
            return;

        _isRetained = false;
        Request.Grantor.ReleaseRetained();
    }

    public void Dispose()
    {
        // During Apply only the mark is set, and the finally block there removes the buff once the
        // rows are on.
        Disposed = true;
        if (!_isApplying)
            _buff.Remove();
    }

    /// <summary>Throws unless a buff can be granted for single hits.</summary>
    private static IReadOnlyList<KivBuffData> ResolveRows(AttackBuffRequest request)
    {
        var (recipient, multiplier) = (request.Recipient, request.ValueMultiplier);
        var rows = BuffDefinitionResolver.Resolve(CombatRows.AllBuffs, request.Grantor.BuffKey, recipient, request.Source ?? recipient, request.Save);
        Require(rows.Count > 0, "Missing attack BuffData: ", request);
        Require(rows.All(IsStatOnly), "Attack Buffs require an indefinite stat-only payload: ", request);
        if (multiplier == 1)
            return rows;

        // The multiplier scales the value itself, which is allowed for additive stats only.
        Require(AreAdditive(rows), "Per-source attack Buffs require additive stats: ", request);
        return [.. rows.Select(row => row.CopyForGrant(row.AuthoredDefinition!, save: null, row.Values with { Value = Multiplied(row) }))];

        // Multiplied as long and then held at the limits of int: 2000000000 times 2 gives
        // 2147483647 instead of wrapping to a negative number.
        string Multiplied(KivBuffData row) => int.CreateSaturating((long)row.GetStatValue() * multiplier).ToString();
    }

    /// <summary>
    /// Timed rows, ticks, speeds and visuals are refused, since a lease puts on stats alone and
    /// ends with the hit.
    /// </summary>
    private static bool IsStatOnly(KivBuffData row) => row is
    {
        IsPlainAndPermanent: true, StatTag.Length: > 0, AnimationSpeedPercent: "", TickInterval: <= 0, TickValue: "", SecondaryValue: "",
        BuffStartVisualPrefabPath: "", BuffEndVisualPrefabPath: "",
    };

    private static bool AreAdditive(IReadOnlyList<KivBuffData> rows) => rows.All(row => row.GetCalculationType() == CalculationType.Additive);

    private static void Require(bool condition, string fault, AttackBuffRequest request)
    {
        if (!condition)
            throw new InvalidOperationException(fault + request.Grantor.BuffKey);
    }

    private void Apply()
    {
        _isApplying = true; // a listener of the stat may end the lease before all rows are on
        try
        {
            // The rows are repeated once per stack: 2 rows at 3 stacks make a group of 6.
            List<KivBuffData> group = [.. Enumerable.Repeat(_rows, StackCount).SelectMany(rows => rows)];
            _buff.Apply(group[0], Request.Recipient!, Request.Source, Request.Grantor.AbilityKey, group: group);
        }
        catch
        {
            // Makes the finally block take off whatever was put on before the fault.
            Disposed = true;
            throw;
        }
        finally
        {
            _isApplying = false;
            if (Disposed)
                _buff.Remove();
        }
    }
}
