using Velmoor.Game.Actors;
using Velmoor.Game.Heroes;

namespace Velmoor.Game.Attacks;

/// <summary>What attacks, launchers and actions ask about the actor that they work for.</summary>
public static class Attackers
{
    private const int LongestOwnerChain = 8;

    /// <summary>The key of the skill, when the actor is a skill of a hero.</summary>
    public static string? HeroSkillKey(this GameActor? actor) => actor.IsHeroSkill() ? ((SkillControllerBase)actor!).SkillKey : null;

    public static bool IsHeroSkill(this GameActor? actor) => SkillControllerBase.UsesOriginalPlayerCombat(actor.OrNull());

    /// <summary>It is dead, or a foe on its way home. Nobody at all is not.</summary>
    public static bool IsBarredFromAttacking(this GameActor? actor) =>
        actor.Exists() && (actor.IsDead || (actor is Enemy enemy && !enemy.CanEmitAttack()));

    /// <summary>The first target among the actor and its owners.</summary>
    public static GameActor? FindTargetInOwners(this GameActor? actor)
    {
        for (var i = 0; i < LongestOwnerChain && actor.Exists(); i++, actor = actor.owner)
        {
            if (actor.Target.Exists())
                return actor.Target;
        }

        return null;
    }

    /// <summary>The first character among the actor and its owners, else the last owner; and the first target met up to there.</summary>
    public static (GameActor? Shooter, GameActor? Target) FindShooter(this GameActor? actor)
    {
        GameActor? shooter = null;
        GameActor? target = null;
        for (var i = 0; i < LongestOwnerChain && actor.Exists() && shooter is not CharacterActor; i++, actor = actor.owner)
        {
            shooter = actor;
            target ??= actor.Target.OrNull();
        }

        return (shooter, target);
    }
}
