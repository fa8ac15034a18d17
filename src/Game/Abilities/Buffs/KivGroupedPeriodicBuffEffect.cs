using QV.Buffs;
using Velmoor.Game.Abilities.Rows;

namespace Velmoor.Game.Abilities.Buffs;

/// <summary>
/// A periodic attack whose doses share one timer, as fire and bleeding do. The actor carries one buff; its stacks are
/// how often it was applied or, where that isn't counted, how often it has ticked.
/// </summary>
/// <param name="consumeGrant">True once during each grant of the buff's key.</param>
internal sealed class KivGroupedPeriodicBuffEffect(Func<Buff, bool> consumeGrant) : KivPeriodicBuffEffect, IBuffStackCountProvider
{
    /// <summary>The row whose cap limits the applications; null when they aren't counted.</summary>
    private KivBuffData? _marker;

    private int _applications;
    private int _ticks;
    private int _maxTicks;

    public int? GetStackCount(Buff buff) => _marker is null ? _ticks : _applications;

    public override void OnApply(Buff buff)
    {
        var row = (KivBuffData)buff.RootBuffData!;
        _maxTicks = row.MaxStacks >= 1 ? row.MaxStacks : throw new ArgumentException("Periodic primary progress requires an authored cap.");
        row.StatusStackCount = row.AppliedStatusStacks ? () => _applications : () => _ticks;
        if (row.ReapplyStackKey.Length == 0)
            return;

        if (BuffEffects.ResolvePrivateRows(buff, row.ReapplyStackKey) is not [{ MaxStacks: >= 1 } marker])
            throw new ArgumentException("Grouped periodic Buff requires capped marker definitions.");
        if (marker is not { StatTag.Length: 0, IsPlainAndPermanent: true })
            throw new ArgumentException("Grouped periodic presentation must be an inert permanent marker.");

        _marker = marker;
        row.DisplayStackDefinition = () => marker;
        row.AddReapplyStack = AddApplication;
        row.RemoveExpiryStack = () => --_applications > 0;
        buff.OnBuffRefreshed += CountGrant; // the first comes at the end of this very apply
    }

    public override void OnRemove(Buff buff)
    {
        buff.OnBuffRefreshed -= CountGrant;
        (buff.RootBuffData as KivBuffData)?.TakeStateFrom(null);
    }

    protected override void CountTick() => _ticks = Math.Min(_ticks + 1, _maxTicks);

    private void CountGrant(Buff buff)
    {
        if (consumeGrant(buff))
            AddApplication();
    }

    private void AddApplication() => _applications = Math.Min(_applications + 1, _marker!.MaxStacks);
}
