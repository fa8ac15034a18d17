using Velmoor.Engine.Areas;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Gear;
using Velmoor.Game.Heroes.Skills.Strikes;

namespace Velmoor.Game.Heroes.Skills.Swords;

/// <summary>Who may cast the skills of the sword, and whom they go for.</summary>
public static class SwordSkillTargets
{
    public static bool CanUse(GameActor? actor) =>
        actor.OrNull() is HeroBase { IsDead: false, isPaused: false, uniqueWeapon.Kind: EquipmentType.Sword };

    /// <summary>His own target if it is in range, else the nearest; of two that are equally near, the later.</summary>
    public static GameActor? Find(GameActor? actor, float range)
    {
        if (actor.OrNull() is not CharacterActor { CharacterData: { } row } fencer)
            return null;

        var least = range * range;
        if (SquaredDistanceTo(fencer.Target) <= least)
            return fencer.Target;

        GameActor? nearest = null;
        foreach (var candidate in GameActorContainer.AllGameActors) // asked in every frame, so no list is made
        {
            var distance = SquaredDistanceTo(candidate);
            if (distance <= least && candidate is CharacterActor { CharacterData: { } other } && row.TargetsAnyTagOf(other))
                (nearest, least) = (candidate, distance);
        }

        return nearest;

        float SquaredDistanceTo(GameActor? target) => SkillController_Thunderclap.HasValidEnemyTarget(fencer, target)
            ? Vector3.DistanceSquared(Slopes.Level(fencer.Transform.Position), Slopes.Level(target.Transform.Position))
            : float.PositiveInfinity;
    }
}
