/*
 * Ties an ability to the life of one buff: OnApply binds it, Tick drives it, a refresh passes it
 * the buff's present source, and OnRemove disposes of it. A row with a StackBuffKey also opens a
 * window, a private container that AddStack fills whenever the bound ability calls back. The row's
 * delegates read that container, so display, status count and expiry work on the private stacks. A
 * listener may remove the buff in the middle of AddStack, which is why the two paths share
 * _isRemoved.
 */
using QV.Buffs;
using QV.GameActors;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Abilities.Buffs;

/// <summary>
/// Runs the ability that belongs to a buff for as long as the buff lasts. If the buff is a window, the ability collects
/// stacks in it: they change the receiver's stats, but are none of its buffs.
/// </summary>
internal sealed class KivBuffLifetimeEffect : BuffEffect, IBuffStackCountProvider
{
    private KivAbility? _rule;
    private BuffContainer? _stacks;
    private KivBuffData? _stackRow;
    private bool _isRemoved;

    /// <summary>
    /// Null when there is no window, as opposed to 0 for a window that is still empty.
    /// </summary>
    public int? GetStackCount(Buff buff) => _stacks?.ActiveBuffs.Count;

    public override void OnApply(Buff buff)
    {
        var row = (KivBuffData)buff.RootBuffData!;
        var rule = KivAbilityData.FindForBuff(row.Key)
            ?? throw new InvalidOperationException("Missing AbilityData lifetime rule for Buff: " + row.Key);
        if (row.StackBuffKey.Length > 0)
            OpenWindow(buff, row);
        // The window has to be open by now: without _stacks the ability gets no callback and a
        // capacity of 0.
        _rule = KivAbility.BindBuffAbility(rule, buff, _stacks is null ? null : () => AddStack(buff), _stackRow?.MaxStacks ?? 0);
        buff.OnBuffRefreshed += FollowSource;
    }

    public override void Tick(Buff buff, float deltaTime) => _rule?.Tick();

    public override void OnRemove(Buff buff)
    {
        // Set before anything is torn down, so that an AddStack still running further up the call
        // chain neither grants nor refreshes afterwards.
        _isRemoved = true;
        buff.OnBuffRefreshed -= FollowSource;
        (buff.RootBuffData as KivBuffData)?.TakeStateFrom(null);
        try
        {
            _rule?.Dispose();
        }
        finally
        {
            _stacks?.Clear();
        }
    }

    private void OpenWindow(Buff buff, KivBuffData row)
    {
        if (row.StatTag.Length > 0)
            throw new ArgumentException("Event-stack window cannot apply an initial stat.");

        var group = BuffEffects.ResolvePrivateRows(buff, row.StackBuffKey);
        if (group is not [{ MaxStacks: >= 1 } first, ..])
            throw new ArgumentException("Missing capped Buff stack group.");
        if (!group.All(stack => stack.IsPlainAndPermanent && stack.GetCalculationType() == CalculationType.Additive))
            throw new ArgumentException("Event-stack payload must contain only permanent stats/markers.");

        _stackRow = first;
        _stacks = new BuffContainer(buff.Receiver!, _ => first, resolveGroup: _ => group);
        row.DisplayStackDefinition = () => first;
        row.StatusStackCount = () => _stacks.ActiveBuffs.Count;
        // True only if a stack went and something is still active, so taking the last one answers
        // false.
        row.RemoveExpiryStack = () => _stacks.Remove(first.Key, maxRemoveCount: 1) > 0 && _stacks.ActiveBuffs.Count > 0;
    }

    /// <summary>Each step tells listeners, and any of them may take the buff off.</summary>
    private void AddStack(Buff buff)
    {
        try
        {
            (buff.Receiver as GameActor)?.NotifyNativeAbilityExecuted(buff.BuffKey);
            if (!_isRemoved)
                _stacks!.Grant(_stackRow!.Key, buff.SourceActor, buff.SourceAbilityKey);
            if (buff.RootBuffData is KivBuffData { VisualOnStackEvent: true })
                BuffVisuals.Replay(buff);
            if (!_isRemoved)
                buff.Refresh();
        }
        finally
        {
            // A grant that was under way during OnRemove can put stacks into the container after
            // it was emptied there. Without this second clearing they would go on changing the
            // receiver's stats.
            if (_isRemoved)
                _stacks!.Clear();
        }
    }

    private void FollowSource(Buff buff) => _rule?.RebindSource(buff.SourceActor as GameActor, (buff.RootBuffData as KivBuffData)?.GrantSave);
}
