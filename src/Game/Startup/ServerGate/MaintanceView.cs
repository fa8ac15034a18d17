/*
 * Shows a notice that keeps the player out, with an estimate when the end time lies ahead. Open
 * creates the popup from the template and fills in the estimate; TryAgain closes it and has
 * ServerStatusChecker start over.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Clock;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Startup.ServerGate;

/// <summary>Tells that the service is closed or out of reach, and for how long if that is known.</summary>
public sealed class MaintanceView : PopUpView, IUIBackNavigationGuard
{
    private const long MillisecondsPerHour = 3_600_000;

    public required Label RemainingTimeText { get; init; }

    /// <param name="endTime">In Unix milliseconds.</param>
    public static MaintanceView Open(long endTime)
    {
        var view = UIController.PopupUI(Template.Named("MaintanceView"), UILayers.Overlays)!.Get<MaintanceView>();
        view.Show(endTime);
        return view;
    }

    /// <summary>
    /// With Build hiding the close button too, Quit and TryAgain are the buttons left to the
    /// player.
    /// </summary>
    public bool CanCloseWithBackNavigation() => false;

    private void Show(long endTime)
    {
        var now = GameTimeUtlity.ToTimeStamp(Time.UtcNow);
        // An end time of 0, or one that has passed, hides the estimate.
        RemainingTimeText.Object.Active = endTime > now;
        // Whole hours, rounded down: 90 minutes left reads "~1hr", and 50 minutes "~0hr".
        RemainingTimeText.Text = $"Estimate time: ~{(endTime - now) / MillisecondsPerHour}hr";
    }

    private void TryAgain()
    {
        // Closing comes first: a check that still waits for its answer sees that this notice is
        // gone and leaves the matter to the new check.
        UIController.CloseUIImmediately(Object);
        Scene.Get<ServerStatusChecker>().CheckStatus();
    }

    [Template("MaintanceView")]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "Startup/Maintenance_Title");
        window.Icon("Crafting", 150f);
        window.Text("Startup/Maintenance", style: Letters.Centered);
        var view = window.AsPopup(new MaintanceView { RemainingTimeText = window.Text("", "Estimate", Letters.Caption) });
        var buttons = window.Row();
        buttons.Button("Quit", "Startup/Quit", Meaning.Plain).OnClick.Wire(App.Quit);
        buttons.Button("TryAgain", "Startup/TryAgain", Meaning.Go).OnClick.Wire(view.TryAgain);
        window.Close.Object.Active = false;
    }
}
