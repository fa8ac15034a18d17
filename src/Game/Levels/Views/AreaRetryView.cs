/*
 * Asks the player to try again, with a button as the one way out. Open shows the template and
 * hands the callback to the new view; Retry closes the view and then runs that callback.
 */
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Levels.Views;

/// <summary>The way on when no area could be built, not even the first.</summary>
public sealed class AreaRetryView : PopUpView, IUIBackNavigationGuard
{
    private Action? _retry;

    public static void Open(Action retry) =>
        UIController.PopupUI(Template.Named("AreaRetryView"), UILayers.Overlays)?.Get<AreaRetryView>()._retry = retry;

    public bool CanCloseWithBackNavigation() => false;

    private void Retry()
    {
        // Closed before the callback runs, so that a view which the callback opens anew isn't
        // closed with this one.
        UIController.CloseUIImmediately(Object);
        _retry?.Invoke();
    }

    [Template("AreaRetryView")]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "Levels/RetryTitle");
        window.Close.Object.Active = false;
        window.Text("Levels/RetryText", style: Letters.Centered);
        var view = window.AsPopup(new AreaRetryView());
        window.Button("Retry", "Startup/TryAgain", Meaning.Go).OnClick.Wire(view.Retry);
    }
}
