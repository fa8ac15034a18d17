using static Velmoor.Game.Missions.Tutorial.SkillShopTutorialStage;

namespace Velmoor.Game.Missions.Tutorial;

/// <summary>When the player is led to the shop for a first chest of equipment.</summary>
public static class EquipmentShopTutorialGate
{
    /// <summary>The mission that pays the key.</summary>
    public const int RewardMissionId = 5;

    public const int UnlockMissionId = 6;

    public static bool IsTutorialMission(int currentMissionId) => currentMissionId == UnlockMissionId;

    public static bool ShouldGuideShopButton(int currentMissionId, SkillShopTutorialStage stage) =>
        IsTutorialMission(currentMissionId) && stage < ShopClosed;

    public static bool ShouldUseEquipmentTutorialChest(int currentMissionId, SkillShopTutorialStage stage) =>
        IsTutorialMission(currentMissionId) && stage == ShopOpened;

    public static bool ShouldKeepEquipmentLocked(int currentMissionId, SkillShopTutorialStage stage) =>
        ShouldGuideShopButton(currentMissionId, stage);

    public static SkillShopTutorialStage GetCurrentStage() => ShopTour.Equipment.CurrentStage;

    public static bool IsCurrentStage(SkillShopTutorialStage stage) => stage == GetCurrentStage();

    public static bool IsActive() => ShopTour.Equipment.IsActive;
}
