namespace Velmoor.Game.Actors;

/// <summary>Reads stats as the rules of a hit do: whoever is missing or has no stats counts as 0.</summary>
public static class ActorStats
{
    public static float OwnStat(this GameActor? actor, string tag) =>
        actor.OrNull()?.CombatUnit?.GetStatByTag(tag).GetFinalValueFloat() ?? 0f;

    /// <summary>The actor's value plus its owner's, such as that of a sword and of its hero.</summary>
    public static float CombinedStat(this GameActor? actor, string tag) => actor.OwnStat(tag) + (actor?.owner).OwnStat(tag);
}
