using Velmoor.Game.Actors;

namespace Velmoor.Game.Abilities;

/// <summary>Answers what abilities of both forms ask about statuses. Chances are percent.</summary>
public static class AbilityConditionResolver
{
    /// <summary>A corpse answers with what it died with.</summary>
    public static bool HasStatus(GameActor? actor, string key) =>
        actor.Exists() && (actor.HasStatus(key) || (actor.IsDead && actor.HadAbilityOnDeath(key)));

    /// <summary>A stat of an actor together with that of its owner.</summary>
    public static float SourceStat(GameActor? actor, string tag)
    {
        actor = actor.OrNull();
        return OwnStat(actor, tag) + (actor?.owner == actor ? 0f : OwnStat(actor?.owner, tag));
    }

    public static float GetStatusApplicationChanceBonus(GameActor? actor, string? statusKey) => statusKey switch
    {
        "Ignite" => SourceStat(actor, "IgniteChance"),
        "Poison" => SourceStat(actor, "PoisonChance"),
        "Freeze" or "Frost" => SourceStat(actor, "FreezeChance"),
        _ => 0f,
    };

    public static bool RollStatusChance(string statTag, string? statusKey, GameActor? actor)
    {
        if (actor.OrNull()?.CombatUnit is null)
            return false;

        var chance = OwnStat(actor, statTag);
        if (GameActor.IsStandardStatusKey(statusKey))
            chance += SourceStat(actor, "IncreaseDebuffChance") + GetStatusApplicationChanceBonus(actor, statusKey);
        return chance > Dice.Range(0f, 100f);
    }

    /// <summary>0 for somebody who is missing or has no stats.</summary>
    internal static float OwnStat(GameActor? actor, string tag) => actor.OrNull()?.CombatUnit?.GetStatByTag(tag).GetFinalValueFloat() ?? 0f;
}
