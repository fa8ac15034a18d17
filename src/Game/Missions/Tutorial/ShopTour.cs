using Velmoor.Game.Analytics;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Save;
using static Velmoor.Game.Missions.Tutorial.SkillShopTutorialStage;

namespace Velmoor.Game.Missions.Tutorial;

/// <summary>One of the two guided visits to the shop. They follow the same steps, each on its own fields of the tutorial record.</summary>
internal readonly record struct ShopTour(TutorialChestKind Kind)
{
    public static ShopTour Skill => new(TutorialChestKind.Skill);
    public static ShopTour Equipment => new(TutorialChestKind.Equipment);

    public bool IsEquipment => Kind == TutorialChestKind.Equipment;
    public int MissionId => IsEquipment ? EquipmentShopTutorialGate.UnlockMissionId : SkillShopTutorialGate.UnlockMissionId;

    public SkillShopTutorialStage CurrentStage =>
        TutorialSaveData.GetSave() is { } save ? SkillShopTutorialGate.ResolveStage(Stage(save), ChestPurchased(save)) : NotStarted;

    /// <summary>The player is in the shop, between the first step and the last.</summary>
    public bool IsActive => MainMissionSaveData.CurrentMissionId == MissionId && CurrentStage is > NotStarted and < ShopClosed;

    /// <summary>The player is to visit the shop before anything else. Not while the chest can't be bought: nobody is held up by that.</summary>
    public static bool IsAnyDue(int missionId) => IsDue(Skill, missionId) || IsDue(Equipment, missionId);

    public ref SkillShopTutorialStage Stage(TutorialSaveData save) => ref IsEquipment ? ref save.EquipmentShopStage : ref save.SkillShopStage;

    public ref bool ChestPurchased(TutorialSaveData save) =>
        ref IsEquipment ? ref save.EquipmentShopTutorialChestPurchased : ref save.SkillShopTutorialChestPurchased;

    public ref bool UsedFreeRecovery(TutorialSaveData save) =>
        ref IsEquipment ? ref save.EquipmentShopUsedFreeRecovery : ref save.SkillShopUsedFreeRecovery;

    private static bool IsDue(ShopTour tour, int missionId) =>
        missionId == tour.MissionId && tour.CurrentStage < ShopClosed && !TutorialChestPurchase.IsGuidanceDeferred(tour.Kind);

    /// <summary>Takes one step, from the stage before only; and none past the chest unless it was really bought.</summary>
    public bool TryAdvanceTo(SkillShopTutorialStage nextStage, string analyticsEvent)
    {
        if (!SaveHandler.IsInitialized)
            return false;
        var save = TutorialSaveData.GetOrCreateSave();
        if (Stage(save) != nextStage - 1 || (nextStage > TutorialChestPurchased && !ChestPurchased(save)))
            return false;

        Stage(save) = nextStage;
        ChestPurchased(save) |= nextStage == TutorialChestPurchased;
        SaveHandler.Set(save);
        GameAnalyticEventHandler.SendDesignEvent(analyticsEvent);
        TutorialSaveData.NotifyChestProgressChanged(IsEquipment);
        return true;
    }

    /// <summary>Leads a tour back to its chest when it has gone on without it.</summary>
    public void RepairStage()
    {
        if (TutorialSaveData.GetSave() is not { } save || Stage(save) == CurrentStage)
            return;
        Stage(save) = CurrentStage;
        SaveHandler.Set(save);
        TutorialSaveData.NotifyChestProgressChanged(IsEquipment);
    }
}
