using QV.Buffs;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Abilities.Tables;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Abilities.Buffs;

/// <summary>Chooses what a buff does besides changing stats.</summary>
internal static class BuffEffects
{
    /// <summary>Null leaves the choice to the framework, which knows a few statuses by name.</summary>
    public static BuffEffect? Create(KivBuffData row, GameActor receiver, Func<Buff, bool> consumeGrant)
    {
        var type = row.GetRuntimeEffectType();
        var hasLifetimeRule = KivAbilityData.FindForBuff(row.Key) is not null;
        if (row.QueryStacksOnTick || row.ReapplyStackKey.Length > 0)
        {
            return row is { TickAttackKey.Length: > 0, QueryStacksOnTick: true, StackBuffKey.Length: 0 } && !hasLifetimeRule
                ? new KivGroupedPeriodicBuffEffect(consumeGrant)
                : throw new InvalidOperationException("Grouped periodic Buff requires an explicit tick/query definition: " + row.Key);
        }

        if (hasLifetimeRule)
        {
            return type == BuffCells.PlainEffect
                ? new KivBuffLifetimeEffect()
                : throw new InvalidOperationException("Buff end abilities require a stat/marker payload: " + row.Key);
        }

        if (row.IsPeriodic)
            return new KivPeriodicBuffEffect();
        return type is "Stun" or "Freeze" ? new ControlBuffBinding(receiver, freeze: type == "Freeze") : null;
    }

    /// <summary>The private rows that a buff keeps its stacks in, with the values of the buff's own grant.</summary>
    public static IReadOnlyList<KivBuffData> ResolvePrivateRows(Buff buff, string key) => BuffDefinitionResolver.Resolve(
        CombatRows.AllBuffs, key, buff.Receiver as GameActor, buff.SourceActor as GameActor, (buff.RootBuffData as KivBuffData)?.GrantSave);
}

internal static class BuffVisuals
{
    /// <summary>Plays the effect that shows a buff from its beginning.</summary>
    public static void Replay(Buff buff) => (buff.Receiver as CharacterActor).OrNull()?.View.ReplayNativeBuffVisual(buff);
}
