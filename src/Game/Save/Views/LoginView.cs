using System.Net.Mail;
using Velmoor.Engine.Ui;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;
using Velmoor.Services.Accounts;

namespace Velmoor.Game.Save.Views;

/// <summary>Lets a player go on with an account that is bound to an e-mail address.</summary>
public sealed class LoginView : AccountBindBase
{
    private const float FailureSeconds = 12f; // long enough to write the support block down

    /// <summary>The account is this device's now, and is being loaded.</summary>
    [field: ThreadStatic]
    public static event Action? OnLoginSuccess;

    public required Button LoginButton { get; init; }
    public required Button ForgotPasswordButton { get; init; }

    protected override void OnStarted()
    {
        base.OnStarted();
        PasswordInput.OnEntered.Add(Login);
        LoginButton.OnClick.Add(Login);
        ForgotPasswordButton.OnClick.Add(SendPasswordResetEmail);
    }

    private static void ShowFailure(string hintKey, string supportCode, Exception? failure = null)
    {
        var block = SupportBlock.Write(supportCode, failure);
        Log.Error($"[LoginView] {hintKey}: {block.ReplaceLineEndings(" ")} {failure?.Message}");
        HintViewManager.PlayRawMessage(
            $"{Translate.T("HintMessage/" + hintKey)}\n\n<size=70%><color=#E8C69A>{block}</color></size>",
            FailureSeconds,
            expandToFit: true,
            replaceActiveDiagnostic: true);
    }

    private static string GetLoginDiagnosticCode(Exception failure) => failure switch
    {
        TimeoutException => "AUTH-NETWORK-TIMEOUT",
        AccountException refusal => refusal.Error switch
        {
            AccountError.InvalidCredential or AccountError.WrongPassword or AccountError.UserNotFound => "AUTH-CREDENTIAL",
            AccountError.UserDisabled => "AUTH-USER-DISABLED",
            AccountError.OperationNotAllowed => "AUTH-PROVIDER-DISABLED",
            AccountError.InvalidEmail => "AUTH-INVALID-EMAIL",
            AccountError.TooManyRequests => "AUTH-RATE-LIMIT",
            AccountError.NetworkRequestFailed => "AUTH-NETWORK",
            AccountError.InvalidApiKey or AccountError.AppNotAuthorized => "AUTH-APP-CONFIG",
            AccountError.QuotaExceeded => "AUTH-QUOTA",
            AccountError.KeychainError => "AUTH-KEYCHAIN",
            _ => "AUTH-SERVICE",
        },
        _ => "AUTH-EXCEPTION",
    };

    private static string AsResetCode(string code) => code.Replace("AUTH-", "RESET-", StringComparison.Ordinal);

    private void Login() => LoginAsync().Forget();

    private async Task LoginAsync()
    {
        if (!LoginButton.Interactable)
            return;
        if (NotReadyCode is not null)
        {
            ShowFailure("Unknown", NotReadyCode);
            return;
        }

        if (Email.Length == 0 || string.IsNullOrWhiteSpace(PasswordInput.Text))
        {
            ShowMistake(Email.Length == 0 ? "PleaseEnterEmail" : "AccountBindFailed_EmptyFields", Email.Length == 0 ? EmailInput : PasswordInput);
            return;
        }

        LoginButton.Interactable = false;
        if (await SignInAsync() is { } account && await TryTakeOverAsync(account))
            return;
        if (this.Exists())
            LoginButton.Interactable = true;
    }

    private async Task<Account?> SignInAsync()
    {
        try
        {
            return await HostedServices.Accounts.SignInAsync(Email, PasswordInput.Text).Within(TimeoutSeconds, "sign in");
        }
        catch (Exception failure)
        {
            ShowFailure(failure is AccountException refusal ? GetHintKey(refusal) : "Unknown", GetLoginDiagnosticCode(failure), failure);
            return null;
        }
    }

    /// <summary>From here on this device plays the account, and no other.</summary>
    private async Task<bool> TryTakeOverAsync(Account account)
    {
        try
        {
            await AccountSessionManager.ClaimSessionAsync(account.Id);
        }
        catch (Exception failure)
        {
            ShowFailure("Unknown", DatabaseFailures.GetSessionDiagnosticCode(failure), failure);
            return false;
        }

        CloseView();
        GameManager.LoadFirebaseSaveData().Forget();
        OnLoginSuccess?.Invoke();
        return true;
    }

    private void SendPasswordResetEmail() => SendPasswordResetEmailAsync().Forget();

    private async Task SendPasswordResetEmailAsync()
    {
        if (!MailAddress.TryCreate(Email, out var address) || !address.Address.Equals(Email, StringComparison.OrdinalIgnoreCase))
        {
            ShowMistake(Email.Length == 0 ? "PleaseEnterEmail" : "InvalidEmailFormat", EmailInput);
            return;
        }

        if (NotReadyCode is not null)
        {
            ShowFailure("Unknown", AsResetCode(NotReadyCode));
            return;
        }

        if (!HostedServices.Accounts.SendsMail)
        {
            HintViewManager.PlayMessage("NobodySendsMail");
            return;
        }

        try
        {
            await HostedServices.Accounts.SendPasswordResetAsync(Email, Terms.Language).Within(TimeoutSeconds, "reset password");
            HintViewManager.PlayMessage("CheckYourEmail");
        }
        catch (Exception failure)
        {
            ShowFailure("Unknown", AsResetCode(GetLoginDiagnosticCode(failure)), failure);
        }
    }

    /// <summary>Tells what is missing and leads there.</summary>
    private static void ShowMistake(string hintKey, TextInput input)
    {
        HintViewManager.PlayMessage(hintKey);
        input.Activate();
        input.MoveToEnd();
    }

    [Template("LoginView")]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "Account/Login_Title");
        window.Text("Account/LoginWhy", style: Letters.Centered);
        var (email, password) = AddFields(window);
        var login = window.Button("Login", "Account/Login", Meaning.Go);
        var forgot = window.Button("Forgot", "Account/Forgot", Meaning.Plain);
        window.AsPopup(new LoginView
        {
            EmailInput = email,
            PasswordInput = password,
            LoginButton = login,
            ForgotPasswordButton = forgot,
        });
    }
}
