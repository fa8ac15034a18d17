using Velmoor.Game.Actors;

namespace Velmoor.Game.Heroes.Skills.Transformations;

/// <summary>How the transformations keep a target for their hero. Only one with full mana gets a new one.</summary>
internal static class ManaTargeting
{
    private const float LosesAt = 15f;
    private const float LongestWalk = 8f;
    private const int FullMana = 100;

    public static void Refresh(CharacterActor? hero, bool canChoose)
    {
        if (hero is null)
            return;

        var position = hero.Transform.Position;
        if (hero.Target.OrNull() is { } target && (target.IsDead || Vector3.Distance(position, target.Transform.Position) > LosesAt))
            hero.SetTarget(null);
        if (canChoose && !hero.Target.Exists() && hero.GetStat("Mana").GetFinalValueInt() >= FullMana)
            hero.SetTarget(GameActorContainer.GetClosestCharacterActorWithinNavmeshPath(position, LongestWalk, hero));
    }
}
