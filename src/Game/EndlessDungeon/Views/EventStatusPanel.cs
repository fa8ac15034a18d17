using Velmoor.Engine.Ui;
using Velmoor.Game.Clock.Records;
using Velmoor.Game.EndlessDungeon.Runs;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.EndlessDungeon.Views;

/// <summary>A line on the map that invites a player who has a free run, and no cleared level in this season.</summary>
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
        RefreshView();
    }

    protected override void OnDeactivated()
    {
        GameTimerSaveData.OnGameTimerSaveDataChanged -= RefreshView;
        EndlessDungeonFeature.OnCurrentSeasonRecordChanged -= RefreshView;
        GameManager.OnAllSaveLoadedCompleted -= RefreshView;
        MainMissionSaveData.OnMainMissionProgressChanged -= RefreshView;
    }

    public static void Add(Pane window) => window.Object.Add(new EventStatusPanel
    {
        EventStatusText = window.Text("Leaderboard/AreaViewHint_TodayNoRecord", "EventStatus", Letters.Centered with { Weight = 900 }),
    });

    private void RefreshView() => EventStatusText.Object.Active = ShouldDisplayNoRecordHint();
}
