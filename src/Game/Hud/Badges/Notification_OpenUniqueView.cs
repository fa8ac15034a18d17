using Velmoor.Game.Gear.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Hud.Badges;

/// <summary>One dot for equipment that is new or can be merged.</summary>
public sealed class Notification_OpenUniqueView : NotificationBase
{
    protected override void OnActivated()
    {
        ItemSystem.OnEquipmentCollectionChanged += RefreshView;
        UIController.OnPressBack += RefreshView;
        RefreshView();
    }

    protected override void OnDeactivated()
    {
        ItemSystem.OnEquipmentCollectionChanged -= RefreshView;
        UIController.OnPressBack -= RefreshView;
    }

    protected override bool ConditionPass() =>
        SaveHandler.GetAll<UniqueEquipmentSaveData>().Exists(static piece => piece.isNew) || Notification_HaveMergeables.HaveUniqueMergeables();
}
