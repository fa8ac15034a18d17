using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes;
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

    public static bool SupportsLevelUpgradeNotification(EquipmentGroup group) => group is not (EquipmentGroup.Pets or EquipmentGroup.Mounts);

    public static bool CanUpgradeEquipment(int currentLevel, int maxLevel, long currentGold, long requiredGold, long currentMaterial, long requiredMaterial) =>
        currentLevel < maxLevel && currentGold >= requiredGold && currentMaterial >= requiredMaterial;

    /// <summary>Whether the wallet pays for the piece's next level.</summary>
    public static bool CanUpgradeEquipment(UniqueEquipmentSaveData piece)
    {
        if (piece.Row is not { Available: true } row || !SupportsLevelUpgradeNotification(row.GetEquipmentGroup()))
            return false;

        var scroll = EquipmentData.GetUpgradeMaterialCurrencyType(row.GetEquipmentGroup());
        return CanUpgradeEquipment(
                piece.Level, UniqueEquipmentSaveData.GetMaxLevelForTier(piece.Tier),
                CurrencySaveData.GetCurrencySave(CurrencyType.Gold).amount, EquipmentData.GetUpgradeGoldNeed(piece.Level + 1),
                scroll == CurrencyType.Gold ? long.MaxValue : CurrencySaveData.GetCurrencySave(scroll).amount, EquipmentData.GetUpgradeMaterialNeed(piece.Level + 1))
            && !piece.EquipmentBalancedUpdated(row).NeedsReset;
    }

    protected override bool ShouldShowNewNotification() => Pieces.Exists(static piece => piece.isNew);

    protected override bool ShouldShowUpgradeNotification() => Notification_HaveMergeables.HaveUniqueMergeables() || Pieces.Exists(CanUpgradeEquipment);

    // TODO(InventoryController_Unique): override ShouldShowLegacyNotification with HasEquipableEquipmentForEmptySlot(the party's LeaderHeroID)

    /// <summary>A shower of coins would go through the whole bag for each of them.</summary>
    private void MarkStale()
    {
        if (_refresh is not { IsRunning: true })
            _refresh = Start(RefreshSoon());
    }

    private IEnumerator<Wait> RefreshSoon()
    {
        yield return Wait.RealSeconds(RefreshDelaySeconds);
        RefreshView();
    }
}
