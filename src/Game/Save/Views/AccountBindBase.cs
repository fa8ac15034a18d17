using Velmoor.Engine.Ui;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;
using Velmoor.Services;
using Velmoor.Services.Accounts;

namespace Velmoor.Game.Save.Views;

/// <summary>A screen that asks for an e-mail address and a password.</summary>
public abstract class AccountBindBase : PopUpView
{
    /// <summary>The account service may take so long. Its answer counts even later, but nobody waits for it any more.</summary>
    protected const float TimeoutSeconds = 20f;

    public required TextInput EmailInput { get; init; }
    public required TextInput PasswordInput { get; init; }

    /// <summary>Without the blanks that slip in around an address. A password is sent as it was typed.</summary>
    protected string Email => EmailInput.Text.Trim();

    /// <summary>Why nobody can sign in yet, for support; null when all is ready.</summary>
    protected string? NotReadyCode { get; private set; } = "AUTH-INIT-PENDING";

    protected override void OnStarted()
    {
        base.OnStarted();
        GetReadyAsync().Forget();
    }

    /// <summary>What the player is told, as a term below "HintMessage/".</summary>
    protected static string GetHintKey(AccountException refusal) => refusal.Error switch
    {
        AccountError.InvalidCredential or AccountError.WrongPassword or AccountError.UserNotFound => "WrongPassword",
        AccountError.EmailAlreadyInUse => "EmailAlreadyRegisted",
        AccountError.InvalidEmail => "InvalidEmailFormat",
        AccountError.WeakPassword => "PasswordTooWeak",
        _ => "Unknown",
    };

    /// <summary>Both fields; Enter leads from one to the other.</summary>
    protected static (TextInput Email, TextInput Password) AddFields(Pane pane)
    {
        var email = pane.Input("Email", "Account/Email", maxLength: 254);
        var password = pane.Input("Password", "Account/Password");
        password.IsSecret = true;
        email.Next = password;
        return (email, password);
    }

    private async Task GetReadyAsync()
    {
        var status = await HostedServices.Host.StartAsync();
        NotReadyCode = status == ServiceStatus.Available ? null : $"AUTH-DEPENDENCY-{status.ToString().ToUpperInvariant()}";
    }
}
