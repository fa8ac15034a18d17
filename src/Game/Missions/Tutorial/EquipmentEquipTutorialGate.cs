using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Save;

namespace Velmoor.Game.Missions.Tutorial;

/// <summary>When the player is led to wear the piece from the shop's first chest.</summary>
public static class EquipmentEquipTutorialGate
{
    public static bool ShouldShow(
        int currentMissionId, bool tutorialCompleted, SkillShopTutorialStage equipmentShopStage,
        bool tutorialChestPurchased, bool hasEquipmentInBag) =>
        EquipmentShopTutorialGate.IsTutorialMission(currentMissionId) && equipmentShopStage == SkillShopTutorialStage.ShopClosed
        && !tutorialCompleted && tutorialChestPurchased && hasEquipmentInBag;

    public static bool IsPending()
    {
        var missionId = MainMissionSaveData.CurrentMissionId;
        if (!EquipmentShopTutorialGate.IsTutorialMission(missionId))
            return false;

        var save = TutorialSaveData.GetOrCreateSave();
        var hasEquipmentInBag = SaveHandler.GetAll<UniqueEquipmentSaveData>()
            .Exists(static piece => piece.EquipmentPosition == EquipmentPosition.Bag);
        return ShouldShow(
            missionId, save.EquipFirstEquipmentTutorialCompleted, EquipmentShopTutorialGate.GetCurrentStage(),
            save.EquipmentShopTutorialChestPurchased, hasEquipmentInBag);
    }
}
