using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Views.Skills;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Save;

namespace Velmoor.Game.Hud.Badges;

/// <summary>Shows while a skill is new, can be paid its next level, or would fill an empty slot of the leader.</summary>
public sealed class Notification_OpenSkillView : SplitMenuNotificationBase
{
    protected override bool LegacyNotificationHasPriorityOverUpgrade => true;
    protected override bool LegacyNotificationCanCoexistWithNew => true;

    protected override void OnActivated()
    {
        CurrencySaveData.OnAmountChanged += RefreshView;
        PartyManager.OnHeroBuilt += RefreshView;
        ItemSystem.OnSkillCardCollectionChanged += RefreshView;
        SkillSaveData.OnSaveDataChanged += RefreshView;
        SkillInventoryView.OnSkillInventoryViewClosed += RefreshView;
        PartySaveData.OnPartySaveChanged += RefreshView; // a level may open a slot, and so may a mission
        MainMissionSaveData.OnMainMissionProgressChanged += RefreshView;
        RefreshView();
    }

    protected override void OnDeactivated()
    {
        CurrencySaveData.OnAmountChanged -= RefreshView;
        PartyManager.OnHeroBuilt -= RefreshView;
        ItemSystem.OnSkillCardCollectionChanged -= RefreshView;
        SkillSaveData.OnSaveDataChanged -= RefreshView;
        SkillInventoryView.OnSkillInventoryViewClosed -= RefreshView;
        PartySaveData.OnPartySaveChanged -= RefreshView;
        MainMissionSaveData.OnMainMissionProgressChanged -= RefreshView;
    }

    protected override bool ShouldShowNewNotification() => SaveHandler.GetAll<SkillSaveData>().Exists(static skill => skill.isNew);

    protected override bool ShouldShowUpgradeNotification() =>
        SaveHandler.GetAll<SkillSaveData>().Exists(static skill => skill.Row is not null && skill.FindLevelUpRefusal() is null);

    protected override bool ShouldShowLegacyNotification() => SkillSlots.HasSkillForFreeSlot();
}
