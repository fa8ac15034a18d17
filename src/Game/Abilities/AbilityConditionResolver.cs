/*
 * Tells whether an actor has a status and rolls whether it manages to apply one. RollStatusChance
 * sums percentages from the actor's stats, takes the share of a particular status from
 * GetStatusApplicationChanceBonus, and compares the sum with a random number.
 */
using Velmoor.Game.Actors;

namespace Velmoor.Game.Abilities;

/// <summary>Answers what abilities of both forms ask about statuses. Chances are percent.</summary>
public static class AbilityConditionResolver
{
    /// <summary>A corpse answers with what it died with.</summary>
    public static bool HasStatus(GameActor? actor, string key) =>
        actor.Exists() && (actor.HasStatus(key) || (actor.IsDead && actor.HadAbilityOnDeath(key)));

    public static float GetStatusApplicationChanceBonus(GameActor? actor, string? statusKey) => statusKey switch
    {
        "Ignite" => actor.CombinedStat("IgniteChance"),
        "Poison" => actor.CombinedStat("PoisonChance"),
        "Freeze" or "Frost" => actor.CombinedStat("FreezeChance"),
        _ => 0f,
    };

    public static bool RollStatusChance(string statTag, string? statusKey, GameActor? actor)
    {
        if (actor.OrNull()?.CombatUnit is null)
            return false;

        var chance = actor.OwnStat(statTag);
        // Other statuses roll on the stat of the tag alone.
        if (GameActor.IsStandardStatusKey(statusKey))
            chance += actor.CombinedStat("IncreaseDebuffChance") + GetStatusApplicationChanceBonus(actor, statusKey);
        // A sum of 0 or less fails; 25 succeeds for numbers below 25.
        return chance > Dice.Range(0f, 100f);
    }
}
