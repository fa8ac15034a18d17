using Velmoor.Engine.Ui;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;
using Velmoor.Services;

namespace Velmoor.Game.Save.Views;

/// <summary>A screen that asks for an e-mail address and a password.</summary>
public abstract class AccountBindBase : PopUpView
{
    public required TextInput EmailInput { get; init; }
    public required TextInput PasswordInput { get; init; }

    /// <summary>Without the blanks that slip in around an address. A password is sent as it was typed.</summary>
    protected string Email => EmailInput.Text.Trim();

    /// <summary>Why nobody can sign in yet, for support; null when all is ready.</summary>
    protected string? NotReadyCode { get; private set; } = "AUTH-INIT-PENDING";

    /// <summary>What kept the service from starting, where it threw.</summary>
    protected Exception? InitializationException { get; private set; }

    protected override void OnStarted()
    {
        base.OnStarted();
        InitializeFirebase().Forget();
    }

    /// <summary>Where the database lies inside the game, an account opens only what is kept in the same folder.</summary>
    protected static string TermFor(string promise) => HostedServices.Host.IsInsideGame ? promise + "_Here" : promise;

    /// <summary>Both fields; Enter leads from one to the other.</summary>
    protected static (TextInput Email, TextInput Password) AddFields(Pane pane)
    {
        var email = pane.Input("Email", "Account/Email", maxLength: 254);
        var password = pane.Input("Password", "Account/Password");
        password.IsSecret = true;
        email.Next = password;
        return (email, password);
    }

    private async Task InitializeFirebase()
    {
        try
        {
            var status = await HostedServices.Host.StartAsync();
            if (status != ServiceStatus.Available)
            {
                NotReadyCode = $"AUTH-DEPENDENCY-{status.ToString().ToUpperInvariant()}";
                Log.Error($"Could not resolve Firebase dependencies: {status}");
                return;
            }

            NotReadyCode = null;
            Log.Info("Firebase initialized successfully.");
        }
        catch (Exception failure)
        {
            NotReadyCode = "AUTH-INIT-EXCEPTION";
            InitializationException = failure;
            Log.Error($"Firebase initialization failed: {failure}");
        }
    }
}
