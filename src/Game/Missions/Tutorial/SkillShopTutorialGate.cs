/*
 * Answers from a mission id and a stage handed in, while the last three methods read the saved
 * skill tour through ShopTour. That in turn resolves the stage of both tours with ResolveStage, so
 * a change there also moves the equipment tour.
 */
using static Velmoor.Game.Missions.Tutorial.SkillShopTutorialStage;

namespace Velmoor.Game.Missions.Tutorial;

/// <summary>When the player is led to the shop for a first book of skills.</summary>
public static class SkillShopTutorialGate
{
    public const int UnlockMissionId = 4;

    public static bool IsTutorialMission(int currentMissionId) => currentMissionId == UnlockMissionId;

    /// <summary>
    /// Relies on the numeric order of the stages.
    /// </summary>
    public static bool ShouldGuideShopButton(int currentMissionId, SkillShopTutorialStage stage) =>
        IsTutorialMission(currentMissionId) && stage < ShopClosed;

    public static bool ShouldUseSkillTutorialChest(int currentMissionId, SkillShopTutorialStage stage) =>
        IsTutorialMission(currentMissionId) && stage == ShopOpened;

    /// <summary>
    /// False in any other mission, even at NotStarted; in mission 4 it turns false once the stage
    /// reaches ShopClosed.
    /// </summary>
    public static bool ShouldKeepSkillsLocked(int currentMissionId, SkillShopTutorialStage stage) =>
        ShouldGuideShopButton(currentMissionId, stage);

    /// <summary>A stage past the chest counts only when the chest was bought.</summary>
    public static SkillShopTutorialStage ResolveStage(SkillShopTutorialStage savedStage, bool tutorialChestPurchased) =>
        savedStage < TutorialChestPurchased || tutorialChestPurchased ? savedStage : ShopOpened;

    public static SkillShopTutorialStage GetCurrentStage() => ShopTour.Skill.CurrentStage;

    public static bool IsCurrentStage(SkillShopTutorialStage stage) => stage == GetCurrentStage();

    public static bool IsActive() => ShopTour.Skill.IsActive;
}
