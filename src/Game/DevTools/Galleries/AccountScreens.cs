/*
 * Shows the account's screens without the rest of the game's start-up. Build puts the data manager
 * and this component on one root, and OnStarted then prepares the tables and the interface. After
 * that it either opens FirstScreen or, when that is null, loads the save and leaves the rest to
 * ShowAccount, which answers the event for finished loading.
 */
using Velmoor.Game.Clock.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;

namespace Velmoor.Game.DevTools.Galleries;

/// <summary>
/// The screens of the account, at work: <c>account</c> begins like the game, <c>account:login</c> asks for a password and
/// <c>account:bind</c> shows who plays.
/// </summary>
public sealed class AccountScreens : Component
{
    /// <summary>None enters at once.</summary>
    public string? FirstScreen { get; init; }

    /// <summary>
    /// The event is static, so OnDeactivated must take the handler off again, or a second
    /// activation would open the screen twice.
    /// </summary>
    protected override void OnActivated() => GameManager.OnAllSaveLoadedCompleted += ShowAccount;

    protected override void OnStarted()
    {
        Get<GameDataManager>().Initialize();
        Get<GameDataManager>().LoadGameData<GameTimerData>("GameTimerData");
        Template.Named("GameUi").Instantiate();
        // The load isn't awaited; the account screen comes up when the event fires.
        if (FirstScreen is null)
            GameManager.LoadFirebaseSaveData().Forget();
        else
            UIController.PopupUI(Template.Named(FirstScreen), UILayers.Splash);
    }

    protected override void OnDeactivated() => GameManager.OnAllSaveLoadedCompleted -= ShowAccount;

    private static void ShowAccount() => UIController.PopupUI(Template.Named("AccountBind"), UILayers.Details);

    [Template("account", Labels = "Scene")]
    private static void BuildStart(SceneObject root) => Build(root, "SplashScreen");

    [Template("account:login", Labels = "Scene")]
    private static void BuildLogin(SceneObject root) => Build(root, "LoginView");

    [Template("account:bind", Labels = "Scene")]
    private static void BuildBinding(SceneObject root) => Build(root, firstScreen: null);

    private static void Build(SceneObject root, string? firstScreen)
    {
        KitGallery.AddWorld(root);
        // OnStarted fetches this manager from the same object, so it has to be added here.
        root.Add(new GameDataManager());
        root.Add(new AccountScreens { FirstScreen = firstScreen });
    }
}
