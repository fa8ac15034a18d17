using Velmoor.Game.Actors.Rows;
using Velmoor.Game.CampCombat;
using Velmoor.Game.CampCombat.Database;
using Velmoor.Game.CampCombat.Records;
using Velmoor.Game.Clock;
using Velmoor.Game.Data;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Rows;
using Velmoor.Game.Missions.Tutorial;
using Velmoor.Game.Save;
using Velmoor.Game.Startup.Announcements;
using Velmoor.Game.Startup.Entry;
using Velmoor.Game.Startup.Records;
using Velmoor.Game.Startup.Settings;

namespace Velmoor.Game.DevTools.WaysIn;

/// <summary>
/// Writes the records of a player who has just come to a main mission. Whatever else would greet such a player at the start
/// belongs here as seen, so that the game simply runs.
/// </summary>
internal static class AccountAtMission
{
    public const int UpgradeLesson = 2, SkillLesson = 4, EquipmentLesson = 6;

    /// <returns>The mission's area when the game would not begin there by itself.</returns>
    public static async Task<AreaData?> WriteAsync(int missionID)
    {
        var season = CampCombatSeason.GetKey(GameTimerManager.LocalTimeTick / 1000);
        await new FirebaseCampCombatRepository().SelectAsync(season, SaveHandler.UserGuid, null, CampCombatSeason.Red, CampCombatMember.NewOperationId());

        var player = PlayerSaveData.NewSave();
        player.HasCompletedInitialCampSelection = true;
        player.LastShownAnnouncementKey = (await Announcement.TryResolveAsync())?.Key ?? "";
        SaveHandler.Set(player);
        NewSave.CreateNewSave();

        var mission = MainMissionSaveData.GetSave()!;
        mission.ID = mission.LastObservedStartedMissionId = missionID;
        SaveHandler.Set(mission);

        var missions = MainMissionSaveData.Rows!.Where(MainMissionSequence.IsMainMission).OrderBy(row => row.ID).ToList();
        Turns.RememberAll();
        FinishLessons(missionID);
        OfferScreens.SeeOffersUpTo(missionID);
        CatchWanted(missions.Where(row => row.ID < missionID));
        BelongingsAtMission.Write(missions, missionID);
        FpsPreference.SetPreferredFps(FpsPreference.Fps60);
        SettingView.SetCameraShakeEnabled(true);
        return RoadAtMission.Write(missions, missionID);
    }

    /// <summary>The lesson of the mission itself is still to come, but its opening words were said.</summary>
    private static void FinishLessons(int missionID)
    {
        TutorialSaveData.CreateNewSave();
        var lessons = TutorialSaveData.GetSave()!;
        lessons.DragToMoveCompleted = true;
        lessons.FirstEnemyDefeatClaimed = missionID > MainMissionSaveData.Mission0Id;
        lessons.FirstWolfHit = missionID > MainMissionSaveData.Mission1Id;
        lessons.UpgradeAttackTutorialCompleted = lessons.ClaimMissionTutorialCompleted = missionID > UpgradeLesson;
        if (missionID > SkillLesson)
        {
            lessons.SkillShopStage = SkillShopTutorialStage.ShopClosed;
            lessons.SkillShopTutorialChestPurchased = lessons.EquipSkill102TutorialCompleted = true;
        }

        if (missionID > EquipmentLesson)
        {
            lessons.EquipmentShopStage = SkillShopTutorialStage.ShopClosed;
            lessons.EquipmentShopTutorialChestPurchased = lessons.EquipFirstEquipmentTutorialCompleted = true;
            lessons.EquipmentEquipped = lessons.OnboardingCompleted = true;
        }

        SaveHandler.Set(lessons);
        MissionScreens.HearDialoguesUpTo(missionID);
    }

    private static void CatchWanted(IEnumerable<MissionData> done)
    {
        var foes = done.Where(mission => mission.GetMissionObjective() == MissionObjective.DefeatSpecificEnemy)
            .Select(mission => GameDataManager.Instance.GetGameDataWithKey<CharacterData>(mission.DataID))
            .OfType<CharacterData>().Where(foe => foe.MainObjectiveOrder > 0).Distinct();
        foreach (var foe in foes)
        {
            SaveHandler.Set(new MainObjectiveProgressSaveData
            {
                KEY = foe.Key,
                EnemyID = foe.ID,
                Encountered = true,
                Defeated = true,
                RewardClaimed = true,
                DefeatPresentationSeen = true,
            });
        }
    }
}
