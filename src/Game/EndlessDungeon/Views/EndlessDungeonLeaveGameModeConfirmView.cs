using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.EndlessDungeon.Views;

/// <summary>Asks whether the run shall end here.</summary>
public sealed class EndlessDungeonLeaveGameModeConfirmView : PopUpView
{
    internal const string TemplateName = "LeaveGameModeConfirmView";

    public required Label CurrentLevelText { get; init; }

    public static void Show()
    {
        if (!EndlessDungeonFeature.Tracker.HasActiveRun || UIController.IsShowing(TemplateName))
            return;

        UIController.PopupUI(Template.Named(TemplateName), UILayers.Overlays, fadeOtherUIs: true)?.Get<EndlessDungeonLeaveGameModeConfirmView>()
            .CurrentLevelText.Text = Translate.T("Leader/LeaveConfirmText") + EndlessDungeonFeature.CurrentRunLevel;
    }

    private void HandleConfirmClicked() => EndlessDungeonRecordView.Show(EndlessDungeonRecordView.ViewMode.Settle);

    [Template(TemplateName)]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "Leaderboard/Leave_Title");
        var view = window.AsPopup(new EndlessDungeonLeaveGameModeConfirmView { CurrentLevelText = window.Text("", "Level", Letters.Caption) });
        window.Text("Leaderboard/Leave_Text", style: Letters.Centered);
        var buttons = window.Row("Buttons");
        view.CloseButtons.Add(buttons.Button("Cancel", "Leaderboard/Leave_Cancel", Meaning.Plain));
        buttons.Button("Confirm", "Leaderboard/Leave_Confirm", Meaning.Danger, icon: "Leave").OnClick.Wire(view.HandleConfirmClicked);
    }
}
