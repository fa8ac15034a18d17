/*
 * Signs a player in to an existing account and has this device take it over, or asks for a
 * password reset mail. Login checks readiness and input, then ExecuteLoginAsync runs SignInAsync,
 * TryClaimAsync and StartAccount in that order, each only if the one before it succeeded. The
 * first two show their own failure hint and report back with null or false, so the caller only has
 * to free the button. The reset goes its own way through SendPasswordResetEmail and
 * RequestResetAsync. The input fields and the state of the service come from the base class.
 */
using System.Net.Mail;
using Velmoor.Engine.Ui;
using Velmoor.Game.Startup;
using Velmoor.Game.Startup.Views;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;
using Velmoor.Services.Accounts;

namespace Velmoor.Game.Save.Views;

/// <summary>Lets a player go on with an account that is bound to an e-mail address.</summary>
public sealed class LoginView : AccountBindBase
{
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

    /// <returns>What is missing; null when both are there.</returns>
    private static string? GetLoginValidationHintKey(string email, string password) =>
        email.Length == 0 ? "PleaseEnterEmail" : string.IsNullOrWhiteSpace(password) ? "AccountBindFailed_EmptyFields" : null;

    /// <returns>What is wrong with the address; null for a good one.</returns>
    private static string? GetPasswordResetValidationHintKey(string email) =>
        email.Length == 0 ? "PleaseEnterEmail" : HasValidEmailFormat(email) ? null : "InvalidEmailFormat";

    /// <summary>Only the bare address counts, not one with a name before it.</summary>
    internal static bool HasValidEmailFormat(string email) =>
        MailAddress.TryCreate(email, out var address) && address.Address.Equals(email, StringComparison.OrdinalIgnoreCase);

    /// <summary>
    /// Null means that it failed and that the player has already been told, so callers must not
    /// show a second hint.
    /// </summary>
    private static async Task<Account?> SignInAsync(string email, string password)
    {
        try
        {
            var signIn = HostedServices.Accounts.SignInAsync(email, password);
            var account = await ServiceTimeout.Login.AwaitWithTimeoutAsync(signIn, "Firebase Auth sign-in");
            Log.Info($"User logged in successfully: {account.Id}");
            return account;
        }
        catch (TimeoutException late)
        {
            Log.Error($"[LoginView] Firebase Auth sign-in timed out. {late}");
            LoginFailures.ShowLoginFailureHint("Unknown", "AUTH-NETWORK-TIMEOUT", late);
        }
        catch (AccountException refusal)
        {
            LoginFailures.HandleLoginError(refusal);
        }
        catch (Exception failure)
        {
            Log.Error($"[LoginView] Non-Firebase exception during Firebase Auth. Message: {failure.Message}\n{failure}");
            LoginFailures.ShowLoginFailureHint("Unknown", "AUTH-EXCEPTION", failure);
        }

        return null;
    }

    /// <summary>From here on this device plays the account, and no other.</summary>
    private static async Task<bool> TryClaimAsync(Account account)
    {
        // False means that the hint has been shown. The sign-in itself has succeeded by now, and a
        // null session id counts as a failure just like an exception.
        try
        {
            if (await SaveHandler.ClaimAccountAsync(account.Id) is not null)
                return true;
            Log.Error("[LoginView] Account session claim returned an empty session id.");
            LoginFailures.ShowLoginFailureHint("Unknown", "SESSION-EMPTY");
        }
        catch (Exception failure)
        {
            Log.Error($"[LoginView] Account session claim failed after Firebase Auth succeeded. Message: {failure.Message}\n{failure}");
            // The code comes from DatabaseFailures and not from AuthFailures, since signing in is
            // no longer what failed.
            LoginFailures.ShowLoginFailureHint("Unknown", DatabaseFailures.GetSessionDiagnosticCode(failure), failure);
        }

        return false;
    }

    /// <summary>
    /// Catches whatever fails, since its caller lets the task go and would not see an exception.
    /// </summary>
    private static async Task RequestResetAsync(string email)
    {
        try
        {
            // Kept in a variable because two look at the same request: the waiting note and the
            // time limit.
            var request = HostedServices.Accounts.SendPasswordResetAsync(email, Terms.Language);
            WaitingNote.TellOfAsync(request).Forget();
            await ServiceTimeout.Login.AwaitWithTimeoutAsync(request, "password reset request");
            HintViewManager.PlayMessage("CheckYourEmail");
        }
        catch (Exception failure)
        {
            LoginFailures.HandleResetError(failure);
        }
    }

    private void Login()
    {
        if (!LoginButton.Interactable) // Enter comes here too
            return;

        // Readiness comes before the input, so a complete form also gets the start-up code while
        // the service is not up. The exception is null unless starting it threw.
        if (NotReadyCode is not null)
        {
            Log.Warning("Firebase not initialized yet");
            LoginFailures.ShowLoginFailureHint("Unknown", NotReadyCode, InitializationException);
        }
        else if (GetLoginValidationHintKey(Email, PasswordInput.Text) is { } hintKey)
        {
            Log.Warning($"[LoginView] Validation failed before login. hintKey='{hintKey}'");
            ShowValidationHint(hintKey);
        }
        else
        {
            // The method runs up to its first wait before it returns, so the button is already off
            // when the note is set up. Both fields are passed as values, and later typing does not
            // reach this login.
            var login = ExecuteLoginAsync(Email, PasswordInput.Text);
            WaitingNote.TellOfAsync(login).Forget();
            login.Forget();
        }
    }

    private async Task ExecuteLoginAsync(string email, string password)
    {
        LoginButton.Interactable = false;
        // A failure hint is given 12 seconds, so the one from the last try could otherwise stand
        // over this one.
        HintViewManager.DropDiagnostic();
        // The claim needs the id of the signed-in account, hence the order. After success the
        // button stays off because StartAccount closes the window; after a failure it comes back,
        // provided that the window still exists.
        if (await SignInAsync(email, password) is { } account && await TryClaimAsync(account))
            StartAccount();
        else if (this.Exists())
            LoginButton.Interactable = true;
    }

    private void StartAccount()
    {
        try
        {
            // The event comes last, so its listeners run when the window has been told to close
            // and loading has been called.
            CloseView();
            // The load is not awaited. The catch below sees what these calls and the event's
            // listeners throw at once, not what fails later inside the load.
            GameManager.LoadFirebaseSaveData().Forget();
            OnLoginSuccess?.Invoke();
        }
        catch (Exception failure)
        {
            Log.Error($"[LoginView] Post-auth login startup failed. Message: {failure.Message}\n{failure}");
            LoginFailures.ShowLoginFailureHint("Unknown", "SESSION-STARTUP", failure);
        }
    }

    private void SendPasswordResetEmail()
    {
        // The address is checked before readiness here, the other way round from Login. "Ann
        // <a@b>" can be parsed, but its bare address "a@b" differs from the input, so it is
        // refused.
        if (GetPasswordResetValidationHintKey(Email) is { } hintKey)
        {
            ShowValidationHint(hintKey);
        }
        else if (NotReadyCode is not null)
        {
            Log.Warning("[LoginView] Forgot password requested before Firebase initialization.");
            // Start-up codes begin with "AUTH-" and are renamed so that support can tell a reset
            // from a login.
            LoginFailures.ShowLoginFailureHint("Unknown", LoginFailures.AsResetCode(NotReadyCode), InitializationException);
        }
        else if (!HostedServices.Accounts.SendsMail)
        {
            HintViewManager.PlayMessage("NobodySendsMail");
        }
        else
        {
            RequestResetAsync(Email).Forget();
        }
    }

    /// <summary>Tells what is missing and leads there.</summary>
    private void ShowValidationHint(string hintKey)
    {
        HintViewManager.PlayMessage(hintKey);
        // The login check returns this key only when an address is there and the password is
        // blank, so it alone leads to the password; the other keys are about the address.
        var input = hintKey == "AccountBindFailed_EmptyFields" ? PasswordInput : EmailInput;
        input.Activate();
        input.MoveToEnd();
    }

    [Template("LoginView")]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "Account/Login_Title");
        // With the database inside the game this asks for "Account/LoginWhy_Here" instead of
        // "Account/LoginWhy".
        window.Text(TermFor("Account/LoginWhy"), style: Letters.Centered);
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
