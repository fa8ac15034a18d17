/*
 * Shows a popup with the player's stored name and takes a new one. Open asks for the template,
 * Build wires the field and the button, and the work is split in two: OnEndEdit checks and stores
 * the text when editing ends, while Confirm, reached from the field's OnEntered or the button,
 * only decides whether the window closes.
 */
using System.Globalization;
using Velmoor.Engine.Ui;
using Velmoor.Game.EndlessDungeon;
using Velmoor.Game.Startup.Records;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Startup.Profile;

/// <summary>Lets the player choose the name that others see. It counts as soon as the writing ends.</summary>
public sealed class NameChangeView : PopUpView
{
    private const int LongestName = 16;

    public required TextInput NameInputField { get; init; }

    protected override void OnActivated()
    {
        base.OnActivated();
        NameInputField.Text = PlayerSaveData.GetPlayerSaveData()?.playerName ?? "";
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        NameInputField.Activate();
    }

    public static void Open() => UIController.PopupUI(Template.Named("NameChangeView"), UILayers.Splash, fadeOtherUIs: true);

    /// <returns>Whether it will do as a name.</returns>
    public static bool CheckSwearList(string checkTarget) =>
        NameFilter.Current.Accepts(checkTarget, CultureInfo.CurrentUICulture.TwoLetterISOLanguageName);

    private void OnEndEdit(string text)
    {
        // An empty or blank text is refused as well, because the filter wants at least one visible
        // letter. The stored name then stays as it was.
        if (!CheckSwearList(text))
        {
            HintViewManager.PlayMessage("InvalidName");
            return;
        }

        PlayerSaveData.GetPlayerSaveData()?.SetName(text);
        // Started after SetName, so the new name is already in the record; nothing waits for the
        // sync.
        EndlessDungeonFeature.SyncCurrentPlayerLeaderboardNameAsync().Forget();
    }

    /// <summary>A refused name keeps the screen open, for another try.</summary>
    private void Confirm()
    {
        // Storing is left to OnEndEdit, which hands no result back, so the same check runs again
        // here.
        if (CheckSwearList(NameInputField.Text))
            CloseView();
        else
            NameInputField.Activate();
    }

    [Template("NameChangeView")]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "Settings/Name_Title");
        window.Text("Settings/Name", style: Letters.Centered);
        var view = window.AsPopup(new NameChangeView { NameInputField = window.Input("Name", maxLength: LongestName) });
        view.NameInputField.OnEndEdit.Wire(view.OnEndEdit);
        view.NameInputField.OnEntered.Wire(view.Confirm);
        window.Button("Done", "Settings/Done", Meaning.Go, icon: "Check").OnClick.Wire(view.Confirm);
    }
}
