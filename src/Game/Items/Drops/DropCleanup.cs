using Velmoor.Game.Items.Drops.Kinds;

namespace Velmoor.Game.Items.Drops;

/// <summary>The ways in which drops that lie around become fewer. None touches a drop whose pick-up has begun.</summary>
internal static class DropCleanup
{
    /// <summary>The older one takes the amounts of those near it.</summary>
    public static void MergeCurrencies(List<DropItem> drops, float radius)
    {
        for (var i = 0; i < drops.Count; i++)
        {
            if (drops[i] is not DropItemCurrency keeper)
                continue;

            var place = keeper.Transform.Position;
            for (var j = drops.Count - 1; j > i; j--)
            {
                if (drops[j] is DropItemCurrency other && Vector3.Distance(place, other.Transform.Position) <= radius && keeper.CanMergeWith(other))
                {
                    keeper.MergeAmountFrom(other);
                    other.DespawnByDropManager();
                }
            }
        }
    }

    public static void Expire(List<DropItem> drops, bool onlyPotions)
    {
        for (var i = drops.Count - 1; i >= 0; i--)
        {
            var drop = drops[i];
            var mayExpire = !onlyPotions || drop.DropManagerItemType == ItemType.Potion;
            if (mayExpire && drop is { IsPickUpTriggered: false, Record.HasExpired: true })
                drop.Expire();
        }
    }

    /// <summary>The oldest go first, which is the order of the list.</summary>
    public static void Limit(List<DropItem> drops, int most)
    {
        for (var i = 0; i < drops.Count && drops.Count > most; i++)
        {
            if (drops[i] is { IsPickUpTriggered: false, Record.ProtectFromCapacityCleanup: false })
                drops[i--].Expire();
        }
    }
}
