using System.Net;
using Velmoor.Engine.Ui;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Save.Views;
using Velmoor.Game.Startup;
using Velmoor.Game.Startup.Views;
using Velmoor.Game.Tests.Startup;
using Velmoor.Game.Ui;
using Velmoor.Services;
using Velmoor.Services.Embedded;

namespace Velmoor.Game.Tests.Save;

/// <summary>One account on several devices, as players sign in and out of it.</summary>
public sealed class LoginTests : IDisposable
{
    private const string Email = "mira@mill.example", Password = " blue door ";

    private readonly EmbeddedServer _server = new(TimeProvider.System);

    public void Dispose() => _server.Dispose();

    [Fact]
    public void A_bound_account_goes_on_elsewhere_and_can_be_taken_back()
    {
        using var desk = StartNew();
        CurrencySaveData.GetCurrencySave(CurrencyType.Gold).ChangeAmount(100);
        Bind(desk, Email, Password);
        Assert.Equal(Hint("AccountBindSuccess"), Message());
        Assert.Equal("Linked Account: " + Email, Scene.Get<AccountBind>().LinkedEmail.Text);
        Assert.Equal(HostedServices.Accounts.Current!.Id, SaveHandler.UserGuid);
        Scene.Get<AccountBind>().CloseView();

        Devices.PlayOnAnother(() =>
        {
            using var phone = Open();
            phone.Tap("HaveAccount");
            phone.Run(0.5f);
            LogIn(phone, Email, Password);
            phone.RunUntil(() => MissionScene.IsPlaying);
            Assert.Equal(100, CurrencySaveData.GetCurrencySave(CurrencyType.Gold).amount);
            CurrencySaveData.GetCurrencySave(CurrencyType.Gold).ChangeAmount(50);
        });
        desk.RunUntil(() => UIController.IsShowing("SplashScreen"), withinSeconds: 5f);
        Assert.Equal(Hint("RemoteLoginKicked"), Scene.Get<SplashScreen>().Message.Text);
        CurrencySaveData.GetCurrencySave(CurrencyType.Gold).ChangeAmount(-1); // too late
        Assert.Equal(0f, TimeScale.Current);

        desk.Run(0.5f);
        desk.Tap("Start");
        desk.RunUntil(() => !UIController.IsShowing("SplashScreen"), withinSeconds: 5f);
        Assert.Equal(150, CurrencySaveData.GetCurrencySave(CurrencyType.Gold).amount);
        CurrencySaveData.GetCurrencySave(CurrencyType.Gold).ChangeAmount(1);
        Assert.True(desk.Await(SaveHandler.FlushPendingWritesAsync()).CompletedSuccessfully);
    }

    [Fact]
    public void A_player_who_was_signed_out_elsewhere_does_not_play_on_in_vain()
    {
        using var desk = StartNew();
        Bind(desk, Email, Password);
        Devices.PlayOnAnother(() =>
        {
            using var phone = Open();
            phone.Await(HostedServices.Accounts.SignInAsync(Email, Password));
            phone.Await(HostedServices.Accounts.DeleteAsync());
        });

        desk.Step(3600f); // so long a device that is signed in needs no other proof
        desk.Expect("Firebase write failed");
        CurrencySaveData.GetCurrencySave(CurrencyType.Gold).ChangeAmount(1);
        desk.RunUntil(() => UIController.IsShowing("SplashScreen"), withinSeconds: 5f);
        desk.Run(0.5f);
        Assert.Equal((Translate.T("Account/Deleted"), false), (Starting.Message, Starting.OffersStart));
        desk.Tap("Quit");
        Assert.True(desk.WantsToQuit);
    }

    [Fact]
    public void Who_comes_back_to_an_account_that_was_deleted_elsewhere_hears_of_it_and_can_begin_anew()
    {
        using var folder = new AccountFolder();
        var path = folder.Options.DataFolder;
        using (var desk = StartNew(path))
            Bind(desk, Email, Password);
        Devices.PlayOnAnother(() =>
        {
            using var phone = Open();
            phone.Await(HostedServices.Accounts.SignInAsync(Email, Password));
            phone.Await(HostedServices.Database.Root().Child($"users/{HostedServices.Accounts.Current!.Id}").RemoveAsync());
            phone.Await(HostedServices.Accounts.DeleteAsync());
        });

        using var game = Open(path);
        Assert.Equal(Translate.T("Account/NoLongerThere"), Starting.Message);
        Assert.True(Scene.Get<SplashScreen>().LoginButton.Object.Active);
        game.PressStart();
        Assert.True(GameManager.Instance!.isNewSave);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // the game was killed as it began to move
    public void A_save_moves_to_an_address_that_has_none_yet(bool hasBegun)
    {
        MakeAccount(hasSave: false);
        using var game = StartNew();
        if (hasBegun)
        {
            // The rules take no membership twice, so the first copy must make way.
            var membership = new { CampKey = "red", Revision = 1, Sequence = 1, Score = 0, SwitchCount = 0, OperationId = "join", SeasonKey = 202001 };
            var login = game.Await(HostedServices.Host.VisitAsync(accounts => accounts.SignInAsync(Email, Password)));
            game.Await(login.Database.Root().Child($"users/{login.Account.Id}").UpdateAsync(new Dictionary<string, object?>
            {
                ["PlayerSave/Player/Email"] = "",
                ["Session/CopyOf"] = SaveHandler.UserGuid,
                ["CampCombatMembership/202001"] = membership,
            }));
            game.Await(Shop.Account().Child("CampCombatMembership/202001").SetValueAsync(membership));
        }

        CurrencySaveData.GetCurrencySave(CurrencyType.Gold).ChangeAmount(100);
        Bind(game, Email, Password);
        Assert.Equal((Hint("AccountBindSuccess"), Email), (Message(), HostedServices.Accounts.Current!.Email));
        Assert.Equal(100, Shop.Stored(game, HostedServices.Accounts.Current.Id).Gold);
        Assert.Equal(HostedServices.Accounts.Current.Id, Scene.Get<AccountBind>().SaveId.Get<Label>().Text);
    }

    [Fact]
    public void A_full_save_moves_too()
    {
        MakeAccount(hasSave: false);
        using var game = Starting.AtSplash(Devices.On(_server) with { FailsOnErrors = false }).PressStart();
        game.Step();
        game.Tap("Skip");
        FullAccount.Overfill(game, "OnionRing", amount: 9);

        Bind(game, Email, Password);

        Assert.Equal((Hint("AccountBindSuccess"), Email), (Message(), HostedServices.Accounts.Current!.Email));
    }

    [Fact]
    public void A_player_who_never_heard_that_their_account_is_bound_finds_all_of_it_by_logging_in()
    {
        var folder = Directory.CreateTempSubdirectory("velmoor");
        using (var game = StartNew(folder.FullName))
        {
            CurrencySaveData.GetCurrencySave(CurrencyType.Gold).ChangeAmount(100);
            game.Step();
            HostedServices.Host.Faults.LosesAnswers = true;
            Bind(game, Email, Password);
            HostedServices.Host.Faults.LosesAnswers = false;
        }

        using (var game = Open(folder.FullName))
        {
            game.Expect("DB-AUTH-TOKEN");
            game.Tap("Start");
            game.RunUntil(() => Scene.Get<SplashScreen>().LoginButton.Object.Active);
            game.Tap("HaveAccount");
            game.Run(0.5f);
            LogIn(game, Email, Password);
            game.RunUntil(() => MissionScene.IsPlaying);
            Assert.Equal(100, CurrencySaveData.GetCurrencySave(CurrencyType.Gold).amount);
        }

        folder.Delete(recursive: true);
    }

    [Fact]
    public void A_binding_that_takes_long_lets_the_player_go_on_and_still_ends_well()
    {
        using var game = StartNew();
        HostedServices.Host.Faults.Delay = TimeSpan.FromSeconds(6);
        Bind(game, Email, Password);
        Assert.False(game.Get<UIController>().GeneralBlackScreen.Active);
        CurrencySaveData.GetCurrencySave(CurrencyType.Gold).ChangeAmount(7);

        game.RunUntil(() => game.Get<AccountBind>().Linked.Active, withinSeconds: 120f);
        Assert.True(game.Await(SaveHandler.FlushPendingWritesAsync()).CompletedSuccessfully);
        Assert.Equal(7, Shop.Stored(game, HostedServices.Accounts.Current!.Id).Gold);
    }

    [Theory]
    [InlineData("", Password, "AccountBindFailed_EmptyFields")]
    [InlineData(Email, " ", "AccountBindFailed_EmptyFields")]
    [InlineData("mira at the mill", Password, "InvalidEmailFormat")]
    [InlineData("pim@mill.example", "1234", "PasswordTooWeak")]
    [InlineData(Email, "red door", "WrongPassword")]
    [InlineData(Email, Password, "EmailAlreadyRegisted")] // its own save stays as it is
    [InlineData(Email, Password, "EmailTaken")] // this one is not stored yet, and nobody may be told to delete it
    [InlineData("pim@mill.example", Password, "NoConnection")]
    [InlineData("pim@mill.example", Password, "DatabaseFull")]
    public void Whoever_cannot_bind_their_save_hears_why_and_plays_on(string email, string password, string hint)
    {
        MakeAccount(hasSave: true);
        using var game = StartNew();
        if (hint == "WrongPassword")
            game.Expect(hint);
        if (hint == "EmailTaken")
            _server.Publish($"users/{SaveHandler.UserGuid}/PlayerSave", "null");
        var faults = HostedServices.Host.Faults;
        (faults.IsOffline, faults.Refusal) = (hint == "NoConnection", hint == "DatabaseFull" ? HttpStatusCode.InsufficientStorage : null);
        Bind(game, email, password);
        Assert.Equal(Hint(hint), Message());
        Assert.False(game.Get<UIController>().GeneralBlackScreen.Active);

        (faults.IsOffline, faults.Refusal) = (false, null);
        CurrencySaveData.GetCurrencySave(CurrencyType.Gold).ChangeAmount(7);
        Assert.True(game.Await(SaveHandler.FlushPendingWritesAsync()).CompletedSuccessfully);
        Assert.Equal(7, Shop.Stored(game).Gold);
    }

    [Theory]
    [InlineData(false, "AccountBindSuccess")]
    [InlineData(true, "InvalidEmailFormat")]
    public void An_address_needs_a_dot_only_where_mails_are_sent(bool isHosted, string hint)
    {
        using var game = isHosted ? ConnectToProject() : StartNew();
        Bind(game, "a@b", Password);
        Assert.Equal(Hint(hint), Message());

        static GameHost ConnectToProject()
        {
            var project = new ServiceSettings { DatabaseUrl = "http://127.0.0.1:9", AccountsUrl = "http://127.0.0.1:9" }; // nobody answers
            var game = new GameHost(new GameOptions { Begin = _ => HostedServices.Connect(project) });
            game.Instantiate("GameUi");
            return game;
        }
    }

    [Theory]
    [InlineData("", Password, "PleaseEnterEmail")]
    [InlineData(Email, "", "AccountBindFailed_EmptyFields")]
    [InlineData("mira at the mill", Password, "InvalidEmailFormat", "AUTH-INVALID-EMAIL", "InvalidEmail (11)")]
    [InlineData(Email, "blue door", "WrongPassword", "AUTH-CREDENTIAL", "WrongPassword (12)")]
    [InlineData("pim@mill.example", Password, "WrongPassword", "AUTH-CREDENTIAL", "UserNotFound (14)")]
    [InlineData(Email, Password, "Unknown", "AUTH-NETWORK", "NetworkRequestFailed (19)")]
    [InlineData(Email, Password, "Unknown", "AUTH-NETWORK-TIMEOUT", "n/a")]
    [InlineData(Email, Password, "Unknown", "AUTH-SERVICE", "Failure (1)")]
    public void Whoever_cannot_log_in_hears_why_and_what_support_asks_for(string email, string password, string hint, string code = "", string answer = "")
    {
        MakeAccount(hasSave: true);
        using var game = Open();
        if (code.Length > 0)
            game.Expect(code == "AUTH-NETWORK-TIMEOUT" ? "sign-in timed out" : "auth failure");
        HostedServices.Host.Faults.IsOffline = code == "AUTH-NETWORK";
        HostedServices.Host.Faults.Refusal = code == "AUTH-SERVICE" ? HttpStatusCode.ServiceUnavailable : null;
        HostedServices.Host.Faults.Delay = TimeSpan.FromSeconds(code == "AUTH-NETWORK-TIMEOUT" ? 25 : 0);
        game.Tap("HaveAccount");
        game.Run(0.5f);
        LogIn(game, email, password);
        game.RunUntil(() => Scene.Find<HintMessage>() is not null && Scene.Get<LoginView>().LoginButton.Interactable);

        Assert.StartsWith(Hint(hint), Message());
        Assert.Contains(code.Length > 0 ? $"Support: {code} / 20260504-12" : "", Message());
        Assert.Contains(answer, Message());
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)] // as somebody new
    public void Whoever_gets_in_after_all_leaves_the_error_behind(bool logsIn)
    {
        MakeAccount(hasSave: true);
        using var game = Open();
        game.Expect("auth failure");
        game.Tap("HaveAccount");
        game.Run(0.5f);
        LogIn(game, Email, "blue door");
        game.RunUntil(() => Scene.Find<HintMessage>() is not null);
        if (logsIn)
        {
            LogIn(game, Email, Password);
        }
        else
        {
            Scene.Get<LoginView>().CloseView();
            game.Run(0.5f);
            game.Tap("Start");
        }

        game.Run(0.5f);
        Assert.Null(Scene.Find<HintMessage>());
    }

    [Theory]
    [InlineData("", "PleaseEnterEmail")]
    [InlineData("Mira <mira@mill.example>", "InvalidEmailFormat")]
    [InlineData(Email, "NobodySendsMail")]
    public void Whoever_forgot_their_password_hears_why_no_mail_comes(string email, string hint)
    {
        using var game = Open();
        game.Tap("HaveAccount");
        game.Run(0.5f);
        Scene.Get<LoginView>().EmailInput.Text = email;
        game.Tap("Forgot");
        Assert.Equal(Hint(hint), Message());
    }

    [Theory]
    [InlineData("Login", "AUTH-DEPENDENCY-STOREUNAVAILABLE")]
    [InlineData("Forgot", "RESET-DEPENDENCY-STOREUNAVAILABLE")]
    public void A_service_that_cannot_start_gives_its_code_for_support(string button, string code)
    {
        var folder = Directory.CreateTempSubdirectory("velmoor");
        File.WriteAllText(Path.Combine(folder.FullName, "services"), "a file where the folder should be");
        using (var game = new GameHost(new GameOptions { DataFolder = folder.FullName }))
        {
            game.Instantiate("GameUi");
            game.Expect("Could not resolve Firebase dependencies: StoreUnavailable");
            UIController.PopupUI(Template.Named("LoginView"), layer: 9);
            game.Run(0.5f);
            Scene.Get<LoginView>().EmailInput.Text = Email;
            game.Tap(button);
            Assert.Contains($"Support: {code} /", Message());
        }

        folder.Delete(recursive: true);
    }

    /// <summary>Somebody else has registered the address.</summary>
    private void MakeAccount(bool hasSave)
    {
        using var game = hasSave ? StartNew() : Open();
        if (hasSave)
            Bind(game, Email, Password);
        else
            game.Await(HostedServices.Accounts.SignUpAsync(Email, Password));
    }

    private static string Hint(string key) => Translate.T("HintMessage/" + key);

    private static string Message() => Scene.FindAll<HintMessage>()[^1].Message;

    private static void Bind(GameHost game, string email, string password)
    {
        UIController.PopupUI(Template.Named("AccountBind"), layer: 9);
        game.Run(0.5f);
        var view = Scene.Get<AccountBind>();
        (view.EmailInput.Text, view.PasswordInput.Text) = (email, password);
        game.Tap("Bind");
        game.RunUntil(() => view.BindButton.Interactable);
    }

    private static void LogIn(GameHost game, string email, string password)
    {
        var view = Scene.Get<LoginView>();
        (view.EmailInput.Text, view.PasswordInput.Text) = (email, password);
        game.Tap("Login");
    }

    /// <summary>A guest who has played as far as the first hero.</summary>
    private GameHost StartNew(string? dataFolder = null)
    {
        var game = Open(dataFolder).PressStart();
        game.Step();
        game.Tap("Skip"); // the ferryman's welcome
        return game;
    }

    private GameHost Open(string? dataFolder = null) => Starting.AtSplash(Devices.On(_server) with { DataFolder = dataFolder });
}
