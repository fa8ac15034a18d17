using QV.GameActors;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Items.Drops.Kinds;

/// <summary>Heals whoever touches it. It never flies.</summary>
public sealed class DropItem_Potion : DropItem
{
    private const float HealedShare = 0.2f;

    public override void PickUpAction(GameActor? pickUpActor)
    {
        if (!IsDropItemLanded || !this.Exists() || pickUpActor is not CharacterActor { CombatUnit: { } stats } character)
            return;

        var recovery = stats.GetStatByTag("PotionRecovery").GetFinalValueFloat() / 100f + 1f;
        character.Heal((int)MathF.Ceiling(recovery * (character.GetMaxHealth() * HealedShare)));
        OnPickUp.Invoke();
        Collect();
    }
}
