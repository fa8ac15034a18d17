using Velmoor.Game.Gear.Merging;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Save;

namespace Velmoor.Game.Hud.Badges;

/// <summary>Shows while three pieces of equipment can be merged into one.</summary>
public sealed class Notification_HaveMergeables : NotificationBase
{
    protected override void OnActivated()
    {
        ItemSystem.OnEquipmentCollectionChanged += RefreshView;
        UniqueEquipmentSaveData.OnSaveDataChanged += RefreshView;
        RefreshView();
    }

    protected override void OnDeactivated()
    {
        ItemSystem.OnEquipmentCollectionChanged -= RefreshView;
        UniqueEquipmentSaveData.OnSaveDataChanged -= RefreshView;
    }

    /// <summary>The weapons that heroes hold are no food either.</summary>
    public static bool HaveUniqueMergeables()
    {
        if (!HaveUniqueMergeables(SaveHandler.GetAll<UniqueEquipmentSaveData>()))
            return false;

        var merge = new MergeSelection();
        merge.Clear();
        return merge.HasMergables;
    }

    /// <summary>A favourite may be the piece that stays, but not one of the two that are used up.</summary>
    public static bool HaveUniqueMergeables(IEnumerable<UniqueEquipmentSaveData> pieces) => pieces
        .GroupBy(static piece => (piece.ID, piece.Tier))
        .Any(static alike => alike.Count() >= 3 && alike.Count(static piece => !piece.Favourited) >= 2);

    protected override bool ConditionPass() => HaveUniqueMergeables();
}
