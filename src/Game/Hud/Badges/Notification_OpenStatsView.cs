using Velmoor.Game.Data;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Items.Records;

namespace Velmoor.Game.Hud.Badges;

/// <summary>Shows while the player can pay for an upgrade.</summary>
public sealed class Notification_OpenStatsView : SplitMenuNotificationBase
{
    private int _observedPlayerLevel;

    protected override void OnActivated()
    {
        CurrencySaveData.OnAmountChanged += RefreshView;
        PartySaveData.OnPartySaveChanged += HandlePartySaveChanged;
        UpgradeSaveData.OnUpgradeSaveDataChanged += RefreshView;
        RefreshView();
    }

    protected override void OnDeactivated()
    {
        CurrencySaveData.OnAmountChanged -= RefreshView;
        PartySaveData.OnPartySaveChanged -= HandlePartySaveChanged;
        UpgradeSaveData.OnUpgradeSaveDataChanged -= RefreshView;
    }

    protected override bool ShouldShowUpgradeNotification()
    {
        _observedPlayerLevel = PartySaveData.PlayerLevel;
        return GameDataManager.Instance.GetAllGameData<UpgradeData>()!
            .Any(static upgrade => upgrade.Available && UpgradeRules.FindRefusal(upgrade) == UpgradeRefusal.None);
    }

    /// <summary>Every kill changes the record, but few change the level.</summary>
    private void HandlePartySaveChanged()
    {
        if (PartySaveData.PlayerLevel != _observedPlayerLevel)
            RefreshView();
    }
}
