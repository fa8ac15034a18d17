/*
 * Shows a notice that stops a player whose version is older than the one operators have set.
 * ServerStatusChecker opens it instead of offering Start, and Build lays out its buttons.
 */
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Startup.ServerGate;

/// <summary>Tells that this version is too old to come in, and leads to the store if there is one.</summary>
public sealed class UpdateNotificationView : PopUpView, IUIBackNavigationGuard
{
    public static void Open() => UIController.PopupUI(Template.Named("UpdateNotificationView"), UILayers.Overlays);

    /// <summary>
    /// Going back would lead past the notice, so it is refused here, and Build hides the close
    /// button for the same reason.
    /// </summary>
    public bool CanCloseWithBackNavigation() => false;

    private void GoToShop() => App.OpenAddress(Links.Current.Store);

    [Template("UpdateNotificationView")]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "Startup/Update_Title");
        window.Icon("Cloud", 150f);
        window.Text("Startup/Update", style: Letters.Centered);
        var view = window.AsPopup(new UpdateNotificationView());
        var buttons = window.Row();
        buttons.Button("Quit", "Startup/Quit", Meaning.Plain).OnClick.Wire(App.Quit);
        // Without a store address the button would lead nowhere, so only Quit is offered.
        if (Links.Current.Store.Length > 0)
            buttons.Button("GoToShop", "Startup/GoToShop", Meaning.Go).OnClick.Wire(view.GoToShop);
        window.Close.Object.Active = false;
    }
}
