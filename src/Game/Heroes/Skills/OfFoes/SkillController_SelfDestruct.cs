/*
 * Starts a flash before the cast, and at the action point launches the bomb where the character
 * stands and kills him. The kill message names the party's leader as attacker, though the
 * attacker's position in it is the owner's.
 */
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Responses;

namespace Velmoor.Game.Heroes.Skills.OfFoes;

/// <summary>Its owner glows, leaves a bomb and dies. The kill is the hero's.</summary>
public sealed class SkillController_SelfDestruct : SkillController_StylizedAnimationBase
{
    public required Template bombTemplate { get; init; }
    public RenderersFlashTo? flashTo { get; set; }

    public override void DoActionPointEvents()
    {
        base.DoActionPointEvents();
        SelfDestruct();
    }

    public void SelfDestruct()
    {
        if (characterActor is not { } character)
            return;

        var position = character.Transform.Position;
        // Launched before the kill, while the character who lends it his place and rotation still
        // lives.
        PoolingSystem.LaunchBullet(bombTemplate, position, character.Transform.Rotation, owner);
        // Without a party manager the kill has no attacker, and without an owner both positions
        // are the character's.
        character.KillGameActor(new AttackMessage
        {
            attacker = PartyManager.Instance?.LeaderHeroPlayer,
            defender = character,
            attackerPosition = owner.OrNull()?.Transform.Position ?? position,
            defenderPosition = position,
        });
    }

    protected override void OnBeforeSkillStart()
    {
        flashTo?.CharacterActor = characterActor;
        flashTo?.DoFlash();
    }
}
