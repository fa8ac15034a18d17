using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Heroes.Views.Skills;
using Velmoor.Game.Items;
using Velmoor.Game.Save;

namespace Velmoor.Game.Hud.Badges;

/// <summary>Shows while a skill is new, or has the cards for its next level.</summary>
public sealed class Notification_OpenSkillView : SplitMenuNotificationBase
{
    protected override void OnActivated()
    {
        ItemSystem.OnSkillCardCollectionChanged += RefreshView;
        SkillSaveData.OnSaveDataChanged += RefreshView;
        SkillInventoryView.OnSkillInventoryViewClosed += RefreshView;
        RefreshView();
    }

    protected override void OnDeactivated()
    {
        ItemSystem.OnSkillCardCollectionChanged -= RefreshView;
        SkillSaveData.OnSaveDataChanged -= RefreshView;
        SkillInventoryView.OnSkillInventoryViewClosed -= RefreshView;
    }

    protected override bool ShouldShowNewNotification() => SaveHandler.GetAll<SkillSaveData>().Exists(static skill => skill.isNew);

    protected override bool ShouldShowUpgradeNotification() => SaveHandler.GetAll<SkillSaveData>().Exists(HasCardsForNextLevel);

    private static bool HasCardsForNextLevel(SkillSaveData skill) =>
        skill.Level < SkillData.MaxLevel && skill.Amount >= skill.Row?.GetLevelCardNeed(skill.Level);
}
