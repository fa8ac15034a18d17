using Velmoor.Engine.Ui;
using Velmoor.Game.Data;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Save.Rows;
using Velmoor.Game.Save.Views;
using Velmoor.Game.Startup;
using Velmoor.Game.Startup.Views;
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

        desk.Await(Task.Run(() =>
        {
            using var phone = Open();
            phone.Tap("HaveAccount");
            phone.Run(0.5f);
            LogIn(phone, Email, Password);
            phone.RunUntil(() => GameTimerManager.LocalTimeTick > 0);
            Assert.Equal(100, CurrencySaveData.GetCurrencySave(CurrencyType.Gold).amount);
            CurrencySaveData.GetCurrencySave(CurrencyType.Gold).ChangeAmount(50);
        }));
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
    private GameHost StartNew()
    {
        var game = Open();
        game.Tap("Start");
        game.RunUntil(() => GameTimerManager.LocalTimeTick > 0);
        game.Await(HostedServices.Database.Root().Child($"users/{SaveHandler.UserGuid}").UpdateAsync(new Dictionary<string, object?>
        {
            ["PartySave/PartySave/LeaderHeroID"] = 101,
            ["HeroSaves/101/Level"] = 1,
        }));
        return game;
    }

    private GameHost Open()
    {
        var game = new GameHost(new GameOptions { Begin = _ => HostedServices.Connect(new ServiceSettings(), server: _server) });
        var tables = new SceneObject("Tables").Add(new GameDataManager());
        tables.Initialize();
        tables.LoadGameData<GameTimerData>("GameTimerData");
        game.Instantiate("GameUi");
        SplashScreen.Open();
        game.Run(0.5f);
        return game;
    }
}
