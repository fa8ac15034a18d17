using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Details;
using Velmoor.Game.Gear.Inventory;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Hud.Badges;

/// <summary>Shows while equipment is new, can be made better, or would fill an empty place on the leader.</summary>
public sealed class Notification_HaveNewUnique : SplitMenuNotificationBase
{
    private const float RefreshDelaySeconds = 0.2f;

    private Routine? _refresh;

    protected override bool LegacyNotificationHasPriorityOverUpgrade => true;
    protected override bool LegacyNotificationCanCoexistWithNew => true;

    private static List<UniqueEquipmentSaveData> Pieces => SaveHandler.GetAll<UniqueEquipmentSaveData>();

    protected override void OnActivated()
    {
        UIController.OnPressBack += MarkStale;
        ItemSystem.OnEquipmentCollectionChanged += MarkStale;
        UniqueEquipmentSaveData.OnEquipPositionChanged += MarkStale;
        UniqueEquipmentSaveData.OnSaveDataChanged += MarkStale;
        UniqueEquipmentSaveData.OnSalvaged += MarkStale;
        CurrencySaveData.OnAmountChanged += MarkStale;
        PartyManager.OnHeroBuilt += MarkStale;
        RefreshView();
    }

    protected override void OnDeactivated()
    {
        UIController.OnPressBack -= MarkStale;
        ItemSystem.OnEquipmentCollectionChanged -= MarkStale;
        UniqueEquipmentSaveData.OnEquipPositionChanged -= MarkStale;
        UniqueEquipmentSaveData.OnSaveDataChanged -= MarkStale;
        UniqueEquipmentSaveData.OnSalvaged -= MarkStale;
        CurrencySaveData.OnAmountChanged -= MarkStale;
        PartyManager.OnHeroBuilt -= MarkStale;
    }

    /// <summary>Whether the wallet pays for the piece's next level, and somebody can use it.</summary>
    public static bool CanUpgradeEquipment(UniqueEquipmentSaveData piece) =>
        piece.Row is { } row && EquipmentLevels.CanUpgradeEquipment(piece, row.GetEquipmentGroup())
        && !piece.EquipmentBalancedUpdated().NeedsReset && EquipmentActions.FitsAnyHero(row);

    protected override bool ShouldShowNewNotification() => Pieces.Exists(static piece => piece.isNew);

    /// <summary>Of levels only the weapon's count: nobody feels the few points of health that one of clothes or a ring brings.</summary>
    protected override bool ShouldShowUpgradeNotification() =>
        Notification_HaveMergeables.HaveUniqueMergeables()
        || (HeroSaveData.Find(PartySaveData.LeaderID)?.FindWeapon() is { } weapon && CanUpgradeEquipment(weapon));

    protected override bool ShouldShowLegacyNotification() =>
        PartySaveData.GetExistingPartySaveData() is { } party && InventoryController_Unique.HasEquipableEquipmentForEmptySlot(party.LeaderHeroID);

    /// <summary>A shower of coins would go through the whole bag for each of them.</summary>
    private void MarkStale()
    {
        if (ActiveAndEnabled && _refresh is not { IsRunning: true }) // not while the game closes
            _refresh = Start(RefreshSoon());
    }

    private IEnumerator<Wait> RefreshSoon()
    {
        yield return Wait.RealSeconds(RefreshDelaySeconds);
        RefreshView();
    }
}
