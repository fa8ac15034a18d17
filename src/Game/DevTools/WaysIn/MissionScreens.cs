/*
 * Opens the screens of missions, dialogues and lessons by scene name, and lets an account count
 * earlier dialogues as heard. HearDialoguesUpTo works on the loaded mission and dialogue tables
 * and writes to the tutorial save. The dialogue and dailies scenes search the tables for the
 * longest texts, to show the layouts at their fullest. The pointer and wanted scenes use objects
 * of the running game, which must already be in the scene.
 */
using Velmoor.Game.Data;
using Velmoor.Game.Levels;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Dailies;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Rows;
using Velmoor.Game.Missions.Tutorial.Dialogue;
using Velmoor.Game.Missions.Tutorial.Highlight;
using Velmoor.Game.Missions.Wanted;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;

namespace Velmoor.Game.DevTools.WaysIn;

/// <summary>The screens of missions and lessons.</summary>
internal static class MissionScreens
{
    /// <summary>Marks all as heard that was said until this mission had begun, so that a scene does not start paused.</summary>
    public static void HearDialoguesUpTo(int missionID)
    {
        // Pairs of foe and difficulty name from the main missions before this one; a row without a
        // tier counts as tier 0. Foe talks are looked up here by text, so the tier in their
        // trigger key must be spelled like the enum name.
        var beaten = MainMissionSaveData.Rows!
            .Where(row => row.ID < missionID && MainMissionSequence.IsMainMission(row))
            .Select(row => (row.DataID, $"{(ChapterDifficulty)(row.GetTier() ?? 0)}"))
            .ToHashSet();
        foreach (var line in GameDataManager.Instance.GetAllGameData<TutorialDialogueData>()!)
        {
            // What happens at the start of a mission counts for the current one too, what happens
            // at its end does not. For mission 7, MissionStarted:7 and MissionCompleted:6 are
            // past, but MissionCompleted:7 is still to come. An id that is no number makes
            // int.Parse throw.
            var isPast = line.TriggerKey.Split(':') switch
            {
                ["MissionStarted" or "MissionAreaReached", var id] => int.Parse(id) <= missionID,
                ["MissionObjectiveReached" or "MissionCompleted", var id] => int.Parse(id) < missionID,
                [FoeTalks.Met or FoeTalks.Beaten, var foe, var tier] => beaten.Contains((foe, tier)),
                [""] => true, // for a hero who is hurt, as he may be at once here
                _ => false,
            };
            if (isPast)
                TutorialSaveData.GetOrCreateSave().MarkDialogueAsPlayed(line.ResolvedSequenceKey);
        }
    }

    [ScreenScene("dialogue")]
    private static void OpenDialogue()
    {
        var rows = GameDataManager.Instance.GetAllGameData<TutorialDialogueData>()!;
        // Length is measured on the translated text, so the chosen line can differ by language.
        // Without a row that has a portrait, MaxBy gives null and the scene fails.
        var longest = rows.Where(row => row.PortraitPath.Length > 0).MaxBy(row => Translate.T(row.MessageTerm).Length)!;
        var panel = UIController.PopupUI(Template.Named(nameof(TutorialPanel)), UILayers.Prompts)!.Get<TutorialPanel>();
        panel.PlaySequence([longest.ToDialogueLine()], onFinished: null);
        panel.Advance();
    }

    [ScreenScene("move-hint")]
    private static void OpenMoveHint() => UIController.PopupUI(Template.Named("Tutorial_DragToMove"), UILayers.Overlays);

    [ScreenScene("pointer")]
    private static void OpenPointer() => UIController.PopupUI(Template.Named("Tutorial_SharedButton"), UILayers.Overlays)!
        .Get<SharedButtonTutorialOverlay>().BindToTarget(Scene.Get<WantedButton>().Button, TutorialPointerMode.FromCenter);

    [ScreenScene("dailies")]
    private static void OpenDailies()
    {
        // Old dailies go first, so that the list read back below holds only the ones created here.
        SaveHandler.RemoveAll<DailyMissionSaveData>();
        var longest = MainMissionSaveData.Rows!.Where(static row => row.ID >= DailyMissionSystem.FirstDailyMissionId)
            .OrderByDescending(static row => row.GetMissionObjectiveText().Length);
        foreach (var row in longest.Take(DailyMissionSystem.MissionsPerDay))
            DailyMissionSaveData.CreateNewDailyMissionSave(row.ID);
        var missions = SaveHandler.GetAll<DailyMissionSaveData>();
        // All reach their objective and then the last one is completed, so the view shows both
        // states together. At least one daily must have been created, or the index throws.
        missions.ForEach(static mission => mission.SetToObjectiveReached());
        missions[^1].MissionComplete();
        // Adds the experience of one card, to match the one mission completed above.
        DailyMissionProgressSaveData.GetDailyMissionProgressSaveData().AddDailyExperience(DailyMissionCard.DailyExperienceReward);
        UIController.PopupUI(Template.Named(nameof(DailyMissionView)), UILayers.Screens);
    }

    [ScreenScene("wanted")]
    private static void OpenWanted() => Scene.Get<MainObjectiveFeature>().HandleMenuButtonClicked();
}
