using Velmoor.Engine.Ui;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Heroes.Views.Skills;

/// <summary>One of the leader's skill slots: locked, empty or filled. It warns when his weapon can't cast what is in it.</summary>
public class SkillCard_Equipped : SkillCardBase
{
    public required SceneObject LockPanel { get; init; }
    public required SceneObject EquipmentNotMatchWarning { get; init; }

    public int SlotIndex { get; private set; }

    protected int UnlockLevel => SkillSlots.GetSkillSlotUnlockPlayerLevel(SlotIndex);
    protected int UnlockMission => SkillSlots.GetSkillSlotUnlockQuestNumber(SlotIndex);

    public void SetCardIndex(int index) => SlotIndex = index;

    public virtual bool IsCurrentSlotUnlocked() => SkillSlots.IsSkillSlotUnlocked(SlotIndex);

    public override void RefreshView()
    {
        base.RefreshView();
        var weapon = PartyManager.Instance?.LeaderHeroPlayer?.uniqueWeapon?.EquipmentData;
        SetMissingEquipmentWarning(weapon is not null && SkillData?.EquipmentTypeCanCastThisSkill(weapon) == false);
        SetLockPanel(!IsCurrentSlotUnlocked());
    }

    public void SetLockPanel(bool isShown) => LockPanel.Active = isShown;

    public void SetMissingEquipmentWarning(bool isShown) => EquipmentNotMatchWarning.Active = isShown;

    /// <summary>Says what opens the slot.</summary>
    protected void OnLockPanelButtonPress()
    {
        if (UnlockLevel >= 1)
            HintViewManager.PlayMessage("UnlockAtPlayerLevel", UnlockLevel);
        else
            HintViewManager.PlayMessage("UnlockAtQuest", UnlockMission);
    }

    protected static SceneObject AddWarning(Card card)
    {
        var veil = new Panel { Look = Palette.Track with { Radius = 27f }, Color = Color.White.WithAlpha(0.6f), CatchesPointer = false };
        card.Object.AddChild("WrongWeapon", veil);
        Kit.Icon(veil.Object, "Icon", "Warning", 66f).Color = Color.Hex(0xFF8A6A);
        return veil.Object;
    }
}
