using Velmoor.Game.Clock;
using Velmoor.Game.Save;
using Velmoor.Game.Startup.Announcements;
using Velmoor.Game.Startup.Damage;
using Velmoor.Game.Startup.Entry;
using Velmoor.Game.Startup.Profile;
using Velmoor.Game.Startup.Rating;
using Velmoor.Game.Startup.Records;
using Velmoor.Game.Startup.ServerGate;
using Velmoor.Game.Startup.Settings;
using Velmoor.Game.Startup.Views;
using Velmoor.Game.Ui;
using Velmoor.Services.Embedded;

namespace Velmoor.Game.DevTools.WaysIn;

/// <summary>The screens of the start and of the account.</summary>
internal static class StartupScreens
{
    [ScreenScene("maintenance")]
    private static void OpenMaintenance() => MaintanceView.Open(GameTimeUtlity.ToTimeStamp(Time.UtcNow.AddHours(5.5)));

    [ScreenScene("damaged-save")]
    private static void OpenDamagedSave() =>
        DamagedSaveView.TellAsync(DamagedSave.Describe(new StoreMishap(StoreLoss.SinceCopy, Time.UtcNow.AddMinutes(-40)))).Forget();

    [ScreenScene("lost-save")]
    private static void OpenLostSave() =>
        DamagedSaveView.AskAsync(Translate.T("Damage/Guest", "Mira", DamagedSave.AgeOf(Time.UtcNow.AddDays(-3))), "Damage/PlayOn").Forget();

    [ScreenScene("lost-play")]
    private static void OpenLostPlay() =>
        DamagedSaveView.TellAsync(Translate.T("Damage/PlayedElsewhere", DamagedSave.Describe(TimeSpan.FromMinutes(12)))).Forget();

    [ScreenScene("update")]
    private static void OpenUpdate() => UpdateNotificationView.Open();

    [ScreenScene("settings")]
    private static void OpenSettings() => SettingView.Open();

    [ScreenScene("name")]
    private static void OpenName() => NameChangeView.Open();

    [ScreenScene("pause")]
    private static void OpenPause() => PauseView.Open();

    [ScreenScene("rating")]
    private static void OpenRating() => RatingView.Open("FirstBossDefeated");

    [ScreenScene("announcement")]
    private static void OpenAnnouncement() => AnnouncementView.Open(string.Join('\n', Enumerable.Repeat("The well in Mossgate is open again.", 30)));

    [ScreenScene("blocked")]
    private static void OpenEntryBlock() => SplashScreen.Open().ConfigureForRemoteKickResume(
        $"{EntryBlock.StartFailed}\n\n{SupportBlock.Write(EntryBlock.StartupException, new TimeoutException(), "Database", "Stage: game start")}");

    [ScreenScene("login")]
    private static void OpenLogin() => UIController.PopupUI(Template.Named("LoginView"), UILayers.Overlays, fadeOtherUIs: true);

    [ScreenScene("account")]
    private static void OpenAccount() => UIController.PopupUI(Template.Named("AccountBind"), UILayers.Details);
}
