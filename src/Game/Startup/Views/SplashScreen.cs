using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.Save;
using Velmoor.Game.Save.Views;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Startup.Views;

/// <summary>The way into the game: with this device's account, or with one that is bound to an e-mail address.</summary>
public sealed class SplashScreen : PopUpView, IUIBackNavigationGuard
{
    public required Label Message { get; init; }
    public required Button StartButton { get; init; }
    public required Button LoginButton { get; init; }
    public required FirebaseUDIDView SaveId { get; init; }

    public static void Open() => UIController.PopupUI(Template.Named("SplashScreen"), UILayers.Splash);

    public bool CanCloseWithBackNavigation() => false;

    protected override void OnActivated()
    {
        base.OnActivated();
        GameManager.OnAllSaveLoadedCompleted += Leave;
        GameManager.OnEntryBlocked += ShowEntryBlockedMessage;
        LoginView.OnLoginSuccess += HideStartPanel;
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        StartButton.OnClick.Add(() => StartAsync().Forget());
        LoginButton.OnClick.Add(() => UIController.PopupUI(Template.Named("LoginView"), UILayers.Overlays, fadeOtherUIs: true));
        ShowStartPanel();
        if (SessionGuard.IsAwaitingRemoteKickResume)
            LocalizedText.Write(Message, "HintMessage/RemoteLoginKicked");
    }

    protected override void OnDeactivated()
    {
        base.OnDeactivated();
        GameManager.OnAllSaveLoadedCompleted -= Leave;
        GameManager.OnEntryBlocked -= ShowEntryBlockedMessage;
        LoginView.OnLoginSuccess -= HideStartPanel;
    }

    private async Task StartAsync()
    {
        if (!SessionGuard.IsAwaitingRemoteKickResume)
        {
            HideStartPanel();
            await GameManager.LoadFirebaseSaveData();
        }
        else if (await SessionGuard.ResumeAfterRemoteKickAsync())
        {
            Leave();
        }
    }

    /// <summary>Only a new player can log in, or one who must: a guest would lose what they have. A game opens one account.</summary>
    private void ShowStartPanel()
    {
        StartButton.Object.Active = true;
        LoginButton.Object.Active = !SaveHandler.IsInitialized && HostedServices.Accounts is ({ Current: null } or { NeedsPassword: true });
        SaveId.Object.Active = HostedServices.Accounts.Current is not null;
    }

    private void HideStartPanel()
    {
        StartButton.Object.Active = false;
        LoginButton.Object.Active = false;
    }

    private void ShowEntryBlockedMessage(string message)
    {
        LocalizedText.Write(Message, message);
        if (!SaveHandler.IsInitialized) // nobody got in yet, so it can be tried again
            ShowStartPanel();
    }

    private void Leave() => UIController.CloseUIImmediately(Object);

    [Template("SplashScreen")]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "Velmoor");
        var message = window.Text("Account/Welcome", "Message", Letters.Centered);
        var start = window.Button("Start", "Account/Start", Meaning.Go);
        var login = window.Button("HaveAccount", "Account/HaveAccount", Meaning.Plain);
        var id = window.Text("", "SaveId", Letters.Small with { Align = TextAlign.Center }, Palette.FadedInk).Object.Add(new FirebaseUDIDView());
        window.AsPopup(new SplashScreen { Message = message, StartButton = start, LoginButton = login, SaveId = id });
        window.Close.Object.Active = false; // there is nothing behind it yet
    }
}
