using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;

namespace Velmoor.Game.Gear.Companions;

/// <summary>A pet that bites, and fetches what lies around.</summary>
public sealed class Pet_CombatLooter : Pet_AttackBase
{
    public required PetItemCollector itemCollector { get; init; }
    public required Attack attack { get; init; }

    /// <summary>It bites, and no magic helps with that.</summary>
    protected override float OwnerAttack => owner.OwnStat("Attack");

    protected override bool TryHandlePriorityAction(HeroPlayer leader) => itemCollector.TryCollect(leader);

    protected override void Strike(CharacterActor foe) => attack.AttackHit(this, foe, Transform.Position);
}
