using System.Collections.Frozen;
using Velmoor.Game.Gear.Details;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Missions.Tutorial;

namespace Velmoor.Game.Gear.Inventory;

public enum SortDirection
{
    Descending = 0,
    Ascending = 1,
}

public enum SortType
{
    ByRarity = 0,
    ByType = 1,
    BySocketCount = 2,
}

/// <summary>The order of the pieces in the bag.</summary>
public static class BagOrder
{
    /// <summary>Groups go by the alphabet. Comparing their names for every pair of pieces would be slow.</summary>
    private static readonly FrozenDictionary<string, int> GroupPlaces =
        Enum.GetNames<EquipmentGroup>().Order(StringComparer.Ordinal).Index().ToFrozenDictionary(group => group.Item, group => group.Index);

    /// <summary>All keys turn with the direction, but equal pieces keep their order in both.</summary>
    public static List<UniqueEquipmentSaveData> SortEquipmentList(
        IEnumerable<UniqueEquipmentSaveData> pieces, SortType type, SortDirection direction)
    {
        return [.. direction == SortDirection.Ascending ? pieces.OrderBy(KeyOf) : pieces.OrderByDescending(KeyOf)];

        (int, int, int, int) KeyOf(UniqueEquipmentSaveData piece)
        {
            var first = type switch { SortType.ByRarity => piece.Tier, SortType.BySocketCount => piece.SavedAffixes.Count, _ => 0 };
            return (first, GroupPlaces.GetValueOrDefault(piece.Row?.EquipmentGroup ?? "", -1), piece.Tier, piece.ID);
        }
    }

    /// <summary>
    /// The lesson points at the first card, which must be one that the hero can wear: that of the tutorial's chest, or else any. If the
    /// bag holds one for the same place that gives him more health, it is that.
    /// </summary>
    /// <returns>False when the bag holds none.</returns>
    public static bool TryPutLessonPieceFirst(List<UniqueEquipmentSaveData> bag, int heroID)
    {
        var wearable = bag.FindAll(piece => EquipmentActions.CanWear(piece, heroID) && !piece.EquipmentBalancedUpdated().NeedsReset);
        if ((wearable.Find(piece => piece.KEY == TutorialChestPurchase.EquipmentRewardKey) ?? wearable.FirstOrDefault()) is not { } taught)
            return false;

        var first = wearable.FindAll(piece => piece.Row!.EquipmentGroup == taught.Row!.EquipmentGroup).Prepend(taught)
            .MaxBy(piece => LevelGain.GetFiguresIn(piece, heroID).Health)!;

        bag.Remove(first);
        bag.Insert(0, first);
        return true;
    }
}
