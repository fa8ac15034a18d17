using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Missions.Tutorial;

/// <summary>When the player is led to equip the skill from the shop's first book.</summary>
public static class Skill102EquipTutorialGate
{
    /// <summary>The mission that pays the book's key.</summary>
    public const int RewardMissionId = 3;

    public const int PostClaimMissionId = 4;
    public const int SkillId = 102;

    public static bool ShouldShow(
        int currentMissionId, bool tutorialCompleted, bool skillOwned, bool skillEquipped, bool skillShopTutorialCompleted) =>
        currentMissionId == PostClaimMissionId && skillOwned && skillShopTutorialCompleted && !tutorialCompleted && !skillEquipped;

    public static bool IsPending() => MainMissionSaveData.CurrentMissionId == PostClaimMissionId && ShouldShow(
        PostClaimMissionId,
        TutorialSaveData.GetOrCreateSave().EquipSkill102TutorialCompleted,
        skillOwned: SkillSaveData.Find(SkillId) is not null,
        skillEquipped: IsEquippedByLeader(),
        SkillShopTutorialGate.IsCurrentStage(SkillShopTutorialStage.ShopClosed));

    private static bool IsEquippedByLeader()
    {
        var leader = HeroSaveData.Find(PartySaveData.LeaderID);
        return leader is not null && leader.EquippedSkills.Exists(static skill => skill.SkillID == SkillId);
    }

    /// <summary>Only the topmost screen guides, and only with a free slot: without one the player must be able to make room.</summary>
    public static bool CanGuideOn(SceneObject screen) => UIController.IsOnTop(screen) && SkillSlots.GetFreeSlotIndex() >= 0;
}
