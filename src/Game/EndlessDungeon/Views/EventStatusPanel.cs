using Velmoor.Engine.Ui;
using Velmoor.Game.Clock.Records;
using Velmoor.Game.EndlessDungeon.Records;
using Velmoor.Game.EndlessDungeon.Runs;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.EndlessDungeon.Views;

/// <summary>A line on the map for a player whose run was cut off, who has a chest to claim, or a free run and no cleared level in this season.</summary>
public sealed class EventStatusPanel : Component
{
    public required Label EventStatusText { get; init; }

    public static bool ShouldDisplayNoRecordHint() =>
        GameManager.HasCompletedSaveLoad
        && MainMissionSaveData.GetSave()?.HasCompletedMissionObjective(EndlessDungeonFeature.UnlockMissionId) == true
        && FreeEntries.Amount > 0
        && EndlessDungeonFeature.GetHighestClearedRunLevel() < 1;

    protected override void OnActivated()
    {
        GameTimerSaveData.OnGameTimerSaveDataChanged += RefreshView;
        EndlessDungeonFeature.OnCurrentSeasonRecordChanged += RefreshView;
        GameManager.OnAllSaveLoadedCompleted += RefreshView;
        MainMissionSaveData.OnMainMissionProgressChanged += RefreshView;
        Log.Info("[EventStatusPanel] Registered its listeners.");
        RefreshView();
    }

    protected override void OnDeactivated()
    {
        GameTimerSaveData.OnGameTimerSaveDataChanged -= RefreshView;
        EndlessDungeonFeature.OnCurrentSeasonRecordChanged -= RefreshView;
        GameManager.OnAllSaveLoadedCompleted -= RefreshView;
        MainMissionSaveData.OnMainMissionProgressChanged -= RefreshView;
        Log.Info("[EventStatusPanel] Unregistered its listeners.");
    }

    public static void Add(Pane window) => window.Object.Add(new EventStatusPanel
    {
        EventStatusText = window.Text("Leaderboard/AreaViewHint_TodayNoRecord", "EventStatus", Letters.Centered with { Weight = 900 }),
    });

    private void RefreshView()
    {
        var hasChest = GameManager.HasCompletedSaveLoad && EndlessDungeonProgressSaveData.HasChestToClaim();
        var shouldDisplay = hasChest || ShouldDisplayNoRecordHint();
        var cutOff = GameManager.HasCompletedSaveLoad ? OpenRunSaveData.FindCutOff() : null;
        EndlessDungeonFeature.IsDoorSought |= hasChest || cutOff is not null || (shouldDisplay && !EndlessDungeonFeature.IsDoorKnown);
        if (cutOff is not null)
        {
            (EventStatusText.Object.Active, EventStatusText.Text) = (true, Translate.T("Leaderboard/CutOffRun", cutOff.RunLevel));
            return;
        }

        EventStatusText.Object.Active = shouldDisplay;
        LocalizedText.Write(EventStatusText, hasChest ? "Leaderboard/AreaViewHint_Chest" : "Leaderboard/AreaViewHint_TodayNoRecord");
        if (!GameManager.HasCompletedSaveLoad)
        {
            Log.Info("[EventStatusPanel] RefreshView deferred because save load has not completed yet.");
            return;
        }

        var mission = MainMissionSaveData.GetSave();
        Log.Info($"[EventStatusPanel] RefreshView result. shouldDisplay={shouldDisplay}, "
            + $"mainMissionId={mission?.ID ?? -1}, objectiveReached={mission?.ObjectiveReached ?? false}, "
            + $"unlockMissionId={EndlessDungeonFeature.UnlockMissionId}, remainingNormalEntry={FreeEntries.Amount}, "
            + $"highestClearedRunLevel={EndlessDungeonFeature.GetHighestClearedRunLevel()}, "
            + $"text='{(shouldDisplay ? EventStatusText.Text : "")}'");
    }
}
