/*
 * Shows a pop-up with a text and one or two buttons, and turns the player's press into a result
 * that the caller can await. Build lays out the window and wires its buttons; OpenAsync puts it
 * up, fills in the texts and waits until Close has set _answer. Telling and asking share this path
 * and differ in whether NewGame is offered.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Startup.Damage;

/// <summary>Tells of a damaged save or asks whose it is, and stays until there is an answer.</summary>
public sealed class DamagedSaveView : PopUpView, IUIBackNavigationGuard
{
    private const string ViewName = "DamagedSaveView";

    private bool? _answer;

    public required Label Text { get; init; }
    public required KitButton NewGame { get; init; }
    public required KitButton PlayOn { get; init; }

    /// <summary>Until the player has read it.</summary>
    public static Task TellAsync(string text) => OpenAsync(text, "Damage/PlayOn", asks: false);

    /// <returns>False for a new game.</returns>
    public static Task<bool> AskAsync(string text, string yes) => OpenAsync(text, yes, asks: true);

    /// <summary>
    /// Back navigation is refused while OpenAsync still waits for a button.
    /// </summary>
    public bool CanCloseWithBackNavigation() => _answer is not null;

    private static async Task<bool> OpenAsync(string text, string yes, bool asks)
    {
        var view = UIController.PopupUI(Template.Named(ViewName), UILayers.Notices)!.Get<DamagedSaveView>(); // where the splash screen may lie too
        view.Text.Text = text;
        LocalizedText.Write(view.PlayOn.Caption!, yes);
        // With NewGame hidden only PlayOn is left, so a mere message ends with true, which
        // TellAsync drops.
        view.NewGame.Object.Active = asks;
        view._answer = null;
        while (view._answer is null)
            await Task.Yield();
        return view._answer.Value;
    }

    private void ChoosePlayOn() => Close(answer: true);

    private void ChooseNewGame() => Close(answer: false);

    private void Close(bool answer)
    {
        // Ends the loop in OpenAsync; a window closed without an answer would leave the caller
        // waiting.
        _answer = answer;
        UIController.CloseUIImmediately(Object);
    }

    [Template(ViewName)]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "Damage/Title");
        window.Icon("Crafting", 150f);
        var text = window.Text("", "Text", Letters.Centered);
        var buttons = window.Row();
        var view = window.AsPopup(new DamagedSaveView
        {
            Text = text,
            NewGame = buttons.Button("NewGame", "Damage/NewGame", Meaning.Plain),
            PlayOn = buttons.Button("PlayOn", "Damage/PlayOn", Meaning.Go),
        });
        view.NewGame.OnClick.Wire(view.ChooseNewGame);
        view.PlayOn.OnClick.Wire(view.ChoosePlayOn);
        // Nothing here wires this button to an answer, so it is hidden.
        window.Close.Object.Active = false;
    }
}
