/*
 * Fills an AttackMessage from a defender, an amount and, where there are any, a source and a buff.
 */
using QV.Buffs;
using Velmoor.Game.Attacks;

namespace Velmoor.Game.Actors.Health;

/// <summary>Writes the hit record for damage that no attack deals, such as a tick of poison.</summary>
internal static class EffectDamage
{
    public static AttackMessage CreateMessage(GameActor defender, int amount, GameActor? source, Buff? buff)
    {
        // With no source left the defender counts as his own attacker, so the positions below can
        // still be read.
        var attacker = source.OrNull() ?? defender;
        // Null without a buff or its row; statusEffectKey then falls back to the buff's key, as it
        // does for a type that is not standard.
        var effectType = buff?.RootBuffData?.GetRuntimeEffectType();
        return new AttackMessage
        {
            attacker = attacker,
            defender = defender,
            damage = amount,
            attackerPosition = attacker.Transform.Position,
            defenderPosition = defender.Transform.Position,
            attackPoint = defender.Transform.Position,
            isDamageOverTime = buff is not null,
            isPoison = effectType == "Poison",
            combatMessageGroupKey = buff?.BuffKey,
            statusEffectKey = GameActor.IsStandardStatusKey(effectType) ? effectType : buff?.BuffKey,
        };
    }
}
