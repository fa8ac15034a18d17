using Velmoor.Engine.Input;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.Save;
using Velmoor.Game.Save.Views;
using Velmoor.Game.Startup.Entry;
using Velmoor.Game.Startup.ServerGate;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Motion;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Startup.Views;

/// <summary>
/// The title, and the way into the game: a bar while something loads, then Start, or a login for an account from elsewhere.
/// It also tells why entry is blocked, and offers to take the account back from another device.
/// </summary>
public sealed class SplashScreen : Component, IUIBackNavigationGuard
{
    private const string SplashScreenPrefabKey = "SplashScreen";
    private const string NoPlayerId = "--- --- ---";
    private const float GameManagerStartupWeight = 0.9f;

    private string _message = "";
    private bool _hasGatePassed;
    private bool _offersStartWhenFull;

    public required TitleCurtain Curtain { get; init; }
    public required LoadingBar Bar { get; init; }

    /// <summary>The bar with its wheel.</summary>
    public required SceneObject Loading { get; init; }

    public required SceneObject MessagePanel { get; init; }
    public required Label Message { get; init; }

    /// <summary>What support asks for, under a message that has it.</summary>
    public required Label Codes { get; init; }

    public required SceneObject SupportPanel { get; init; }
    public required Button StartButton { get; init; }
    public required Button LoginButton { get; init; }
    public required Button QuitButton { get; init; }
    public required Label PlayerId { get; init; }

    protected override void OnCreated()
    {
        ShowLoading();
        SetUDID();
    }

    protected override void OnActivated()
    {
        GameManager.BroadCastAnyHandlerLoaded += ShowSaveProgress;
        ServerStatusChecker.OnServerCheckUpCompleted += ShowStartButton;
        GameManager.OnSaveDataCloned += SetUDID;
        LoginView.OnLoginSuccess += ShowLoading;
        GameManager.OnEntryBlocked += ShowEntryBlockedMessage;
        GameManager.OnStartupLoadingProgress += SetStartupLoadingProgress;
    }

    protected override void OnFrameUpdate()
    {
        if (!Loading.Active || !UIController.IsOnTop(Object)) // the bar has run, or waits under a notice
            Curtain.Lift();

        Bar.AdvanceLoadingFill(Time.UnscaledDelta);
        if (_offersStartWhenFull && Bar.Fill == 1f)
            ShowChoice(HostedServices.Accounts.IsAccountGone ? Translate.T(EntryBlock.NoLongerThere) : "", canStart: true);
        if (Controls.WasConfirmPressed && StartButton.ActiveAndEnabled && Taps.IsTouchable(StartButton.Object)) // a login may lie over it
            StartButton.Click();
    }

    protected override void OnDeactivated()
    {
        GameManager.BroadCastAnyHandlerLoaded -= ShowSaveProgress;
        ServerStatusChecker.OnServerCheckUpCompleted -= ShowStartButton;
        GameManager.OnSaveDataCloned -= SetUDID;
        LoginView.OnLoginSuccess -= ShowLoading;
        GameManager.OnEntryBlocked -= ShowEntryBlockedMessage;
        GameManager.OnStartupLoadingProgress -= SetStartupLoadingProgress;
    }

    internal static SceneObject? Shown => UIController.GetShowingUI(SplashScreenPrefabKey);

    /// <summary>Opens it, unless it is open.</summary>
    public static SplashScreen Open()
    {
        var layer = GameManager.HasCompletedSaveLoad ? UILayers.Notices : UILayers.Splash; // in a running game any screen may be open
        var popup = Shown ?? UIController.PopupUI(Template.Named(SplashScreenPrefabKey), layer, fadeOtherUIs: true)!;
        return popup.Get<SplashScreen>();
    }

    public static void Close() => UIController.CloseUIImmediately(Shown);

    public bool CanCloseWithBackNavigation() => false;

    public void ConfigureForRemoteKickResume(string message) => ShowChoice(message, canStart: true);

    /// <summary>Under the message that is shown.</summary>
    public void OfferAnotherTry() => ShowChoice(_message, canStart: true);

    /// <summary>This run has come to its end: the player can only quit.</summary>
    public void ConfigureForEnd(string message) => ShowChoice(message, canStart: false);

    private void SetStartupLoadingProgress(float progress) => Bar.FillTo(GameManagerStartupWeight * progress);

    private void ShowSaveProgress(string recordType, float progress)
    {
        _offersStartWhenFull = false;
        Bar.FillTo(progress);
        LocalizedText.Write(Bar.Bar.Caption, "Startup/OpeningAccount");
    }

    private void ShowStartButton()
    {
        _hasGatePassed = _offersStartWhenFull = true;
        Bar.FillTo(1f);
    }

    /// <summary>Start stays while it can help: when nobody got in yet, and to take the account back.</summary>
    private void ShowEntryBlockedMessage(string message) =>
        ShowChoice(message, canStart: SessionGuard.IsAwaitingRemoteKickResume || (_hasGatePassed && !SaveHandler.IsInitialized));

    private void ShowLoading()
    {
        Bar.Empty();
        Loading.Active = true;
        MessagePanel.Active = false;
        StartButton.Object.Active = LoginButton.Object.Active = QuitButton.Object.Active = false;
    }

    private void ShowChoice(string message, bool canStart)
    {
        _offersStartWhenFull = false;
        Loading.Active = false;
        _message = message;
        (Message.Text, Codes.Text) = SupportBlock.Split(message);
        SupportPanel.Active = Codes.Text.Length > 0;
        MessagePanel.Active = QuitButton.Object.Active = message.Length > 0;
        StartButton.Object.Active = canStart;

        // Only a new player can log in, or one who must: a guest would lose what they have. A run opens one account.
        LoginButton.Object.Active = canStart && !SaveHandler.IsInitialized
            && HostedServices.Accounts is ({ Current: null } or { NeedsPassword: true });
        SetUDID();
    }

    private void SetUDID() => PlayerId.Text = HostedServices.Accounts.Current?.Id ?? NoPlayerId;

    private void StartButtonClicked()
    {
        HintViewManager.DropDiagnostic(); // why a login failed would lie over the first lesson
        ShowLoading();
        (SessionGuard.IsAwaitingRemoteKickResume ? SessionGuard.ResumeAfterRemoteKickAsync() : GameManager.LoadFirebaseSaveData()).Forget();
    }

    private void ShowLoginView() => UIController.PopupUI(Template.Named("LoginView"), UILayers.Overlays, fadeOtherUIs: true);

    [Template(SplashScreenPrefabKey)]
    private static void Build(SceneObject root)
    {
        root.Add(new Image { Color = Color.Clear }).Box.CoversWindow = true; // no finger reaches the stick
        var curtain = TitleCurtain.Add(root);
        AddName(root);

        var foot = root.AddChild("SafetyArea", new ColumnLayout { Spacing = 24f, Alignment = Spot.Bottom });
        var column = Kit.In(foot.Sized(width: 940f).At(Spot.Bottom, up: 110f).Object);
        var messagePanel = column.Panel("MessagePanel", Palette.Paper, padding: 42f);
        var texts = messagePanel.Column("Texts", spacing: 30f);
        var message = texts.Text("", "Message", Letters.Centered with { RichText = false });
        var support = texts.Column("Support");
        support.Text("Startup/ForSupport", "Note", Letters.Small with { Align = TextAlign.Center });
        var codes = support.Text("", "Codes", Letters.Centered with { Size = Letters.Smallest, RichText = false }, Palette.FadedInk);

        var loading = column.Row("Loading");
        var wheel = Kit.Icon(loading.Object, "LoadingIndicatorRoot", new PanelSprite(30f, Line: 9f), 60f); // the first SVG takes too long
        (wheel.Fill, wheel.Shadow) = (new Fill(0.75f, IsRound: true), Color.Clear);
        wheel.Object.Add(new UIRotator { RotationSpeed = -240f });
        var bar = loading.Bar("LoadingBar").Sized(720f, 66f);

        var start = column.Row("StartPanel").Button("Start", "Account/Start", Meaning.Go, icon: "Play").Sized(600f, 156f);
        start.Caption!.Style = Letters.Title;
        var others = column.Row("Others");
        var login = others.Button("HaveAccount", "Account/HaveAccount", Meaning.Plain).Sized(480f, 108f);
        var quit = others.Button("Quit", "Startup/Quit", Meaning.Plain).Sized(300f, 108f);

        AddSmallPrint(root, "Version", GameManager.GetDisplayVersionText()).At(Spot.BottomRight, -30f, 24f);
        var playerId = AddSmallPrint(root, "PlayerId", "").At(Spot.BottomLeft, 30f, 24f);
        playerId.CatchesPointer = true;
        playerId.Object.Add(new CopyTextToClip { Text = playerId, Button = playerId.Object.Add(new Button()) }); // for a letter to support
        var screen = root.Add(new SplashScreen
        {
            Curtain = curtain,
            Bar = bar.Object.Add(new LoadingBar { Bar = bar, Note = bar.Object.Add(new WaitingNote { Text = bar.Caption }) }),
            Loading = loading.Object,
            MessagePanel = messagePanel.Object,
            Message = message,
            Codes = codes,
            SupportPanel = support.Object,
            StartButton = start,
            LoginButton = login,
            QuitButton = quit,
            PlayerId = playerId,
        });
        start.OnClick.Wire(screen.StartButtonClicked);
        login.OnClick.Wire(screen.ShowLoginView);
        quit.OnClick.Wire(App.Quit);
    }

    private static void AddName(SceneObject root)
    {
        const string name = "Velmoor";
        var style = Letters.Title with { Size = 236f, Wrap = false };
        Kit.Label(root, "NameShadow", name, style, Palette.Dark, outline: 15f).Sized(1040f, 300f).At(Spot.Top, up: -96f);
        var letters = Kit.Label(root, "Name", name, style, Color.White, outline: 15f).Sized(1040f, 300f).At(Spot.Top, up: -80f);
        letters.LetterShades = [.. name.Select(_ => Shade.Down(Color.Hex(0xFFF8D0), Color.Hex(0xF5A032)))];

        var banner = root.AddChild("Banner", new Panel { Look = Palette.Banner }).Sized(840f, 96f).At(Spot.Top, up: -384f);
        Kit.Label(banner.Object, "Motto", "Account/Welcome", Letters.Caption, Palette.Cream, outline: 3.5f).Filling(new Margins(30f, 6f));
    }

    private static Label AddSmallPrint(SceneObject root, string name, string text) =>
        Kit.Label(root, name, text, Letters.Small with { Wrap = false }, Palette.Cream, outline: 3f).Sized(height: 40f);
}
