using Velmoor.Game.Actors;

namespace Velmoor.Game.Items.Drops.Kinds;

/// <summary>Used up at a touch, even in the air. What it does is wired to <see cref="DropItem.OnPickUp"/>, and must stand running twice.</summary>
public abstract class InstantDropItem : DropItem
{
    public override void PickUpAction(GameActor? pickUpActor)
    {
        if (!this.Exists())
            return;

        OnPickUp.Invoke();
        Collect();
    }
}

public sealed class DropItem_Mana : InstantDropItem
{
    internal void FillMana()
    {
        if (Leader?.CombatUnit is { } stats)
            stats.GetStatByTag("Mana").SetBaseValue(stats.GetStatByTag("MaxMana").GetFinalValueFloat());
    }
}

public sealed class DropItem_MaxPotion : InstantDropItem
{
    internal void HealFully()
    {
        if (Leader is CharacterActor hero && hero.GetMaxHealth() - hero.GetCurrentHealth() is > 0 and var missing)
            hero.Heal(missing);
    }
}

public sealed class DropItem_Magnet : InstantDropItem
{
    internal void AttractLoot()
    {
        foreach (var drop in GetDropItems().Where(static drop => drop is not (InstantDropItem or DropItem_Potion)))
            drop.SetAutoPickUpOnLanding(true);
    }
}
