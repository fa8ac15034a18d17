using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Startup.Settings;

/// <summary>Holds the game while the player is elsewhere.</summary>
public sealed class PauseView : PopUpView
{
    public static void Open() => UIController.PopupUI(Template.Named("PauseView"), UILayers.Prompts, fadeOtherUIs: true);

    private void OpenSettings()
    {
        UIController.CloseUIImmediately(Object);
        SettingView.Open();
    }

    [Template("PauseView")]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "Settings/Pause_Title");
        var view = window.AsPopup(new PauseView());
        window.Text("Settings/Pause", style: Letters.Centered);
        window.Button("Resume", "Settings/Resume", Meaning.Go, icon: "Play").OnClick.Wire(view.CloseView);
        window.Button("Settings", "Settings/Title", Meaning.Plain, icon: "Settings").OnClick.Wire(view.OpenSettings);
    }
}
