using QV.Buffs;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Rows;

namespace Velmoor.Game.Abilities.Buffs;

/// <summary>Hurts or heals by the clock. A shared buff ticks at once, a stack with a timer of its own after one interval.</summary>
internal class KivPeriodicBuffEffect : BuffEffect
{
    private const float Rounding = 0.001f; // a tick that is due as the buff ends doesn't come

    public override void OnApply(Buff buff)
    {
        if (buff.RootBuffData is KivBuffData { IndependentStackTimers: true, HasExpiryPolicy: true } row)
            row.LastTickTime = Time.Now;
    }

    public override void Tick(Buff buff, float deltaTime)
    {
        if (!buff.CanProcessRuntimeEffect() || buff is not { RootBuffData: KivBuffData row, Receiver: GameActor receiver })
            return;

        var due = row.LastTickTime + row.GetTickIntervalSeconds(1f);
        if (Time.Now <= due || (buff.HasDuration && due > Time.Now - deltaTime + buff.RemainingDuration - Rounding))
            return;

        var isFirst = !row.HasTicked;
        row.LastTickTime = Time.RecentOrNow(due);
        row.HasTicked = true;
        CountTick();
        if (isFirst && row.ShowAfterFirstTick)
            BuffVisuals.Replay(buff);
        receiver.NotifyNativeAbilityExecuted(row.Key);
        if (buff.RootBuffData is null)
            return; // a listener took it off

        if (row.TickAttackKey.Length > 0)
            Strike(row, buff.SourceActor as GameActor, receiver);
        else
            Heal(row, receiver);
    }

    protected virtual void CountTick() { }

    /// <summary>Past dodging and blocking, and as hard with five stacks as with one.</summary>
    private static void Strike(KivBuffData row, GameActor? source, GameActor receiver)
    {
        if (!source.Exists()
            || Attack.CreateAttackMessage(source, receiver, CombatRows.Find<AttackData>(row.TickAttackKey), source.Transform.Position) is not { } hit)
            return;

        hit.isDamageOverTime |= AttackMessage.IsDamageOverTimeKey(row.Key) || AttackMessage.IsDamageOverTimeKey(row.TickAttackKey);
        hit.combatMessageGroupKey = null;
        receiver.TakeDamage(hit);
    }

    private static void Heal(KivBuffData row, GameActor receiver)
    {
        var amount = (row.AuthoredDefinition ?? row).TickValue; // worked out anew for each tick
        (receiver as CharacterActor)?.Heal(AbilityValueResolver.ResolveInt(amount, receiver, row.GrantSave, row.GrantSave?.Key ?? row.Key));
    }
}
