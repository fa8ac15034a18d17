using QV.Buffs;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Abilities.Buffs;

/// <summary>Holds a character still while it is stunned or frozen.</summary>
internal sealed class ControlBuffBinding(GameActor actor, bool freeze) : BuffEffect
{
    public override void OnApply(Buff buff)
    {
        // The blow that kills may still freeze: the fall goes on.
        if (actor.OrNull() is not CharacterActor { IsDead: false } character || (!freeze && actor.IsEliteOrBoss))
            return;

        character.StopAgent();
        if (freeze)
            character.View.HoldStill(true);
        else
            character.BeginNativeStunAnimation();
    }

    public override void OnRemove(Buff buff)
    {
        if (actor.OrNull() is CharacterActor character)
            Release(character);
    }

    /// <summary>Lets a character go, as far as nothing else holds it.</summary>
    public static void Release(CharacterActor character)
    {
        character.RefreshStillness();
        character.RefreshNativeStunAnimation(restore: false);
        if (!character.isStunned && character.Agent.IsOnMesh)
            character.Agent.IsStopped = false;
    }
}
