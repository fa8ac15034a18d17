using Velmoor.Game.Clock;
using Velmoor.Game.Startup.ServerGate;
using Velmoor.Game.Ui;

namespace Velmoor.Game.DevTools.WaysIn;

/// <summary>The screens of the start and of the account.</summary>
internal static class StartupScreens
{
    [ScreenScene("maintenance")]
    private static void OpenMaintenance() => MaintanceView.Open(GameTimeUtlity.ToTimeStamp(Time.UtcNow.AddHours(5.5)));

    [ScreenScene("update")]
    private static void OpenUpdate() => UpdateNotificationView.Open();

    [ScreenScene("login")]
    private static void OpenLogin() => UIController.PopupUI(Template.Named("LoginView"), UILayers.Overlays, fadeOtherUIs: true);

    [ScreenScene("account")]
    private static void OpenAccount() => UIController.PopupUI(Template.Named("AccountBind"), UILayers.Details);
}
