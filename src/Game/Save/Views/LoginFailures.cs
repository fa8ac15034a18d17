/*
 * Turns a failed login or password reset into a log line and a hint that carries a support code.
 * HandleLoginError chooses by the kind of refusal, HandleResetError by the type of exception, and
 * both end in ShowLoginFailureHint. LoginView also calls that one directly for failures that need
 * no sorting, such as a time-out or a failed claim.
 */
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;
using Velmoor.Services.Accounts;

namespace Velmoor.Game.Save.Views;

/// <summary>What the login screen tells when it fails: a hint for the player, and below it a block for support.</summary>
internal static class LoginFailures
{
    private const float LoginFailureDisplayDurationSeconds = 12f; // long enough to write the support block down

    /// <param name="hintKey">A term below "HintMessage/".</param>
    public static void ShowLoginFailureHint(string hintKey, string supportCode, Exception? failure = null)
    {
        // A full database replaces the caller's hint, while the support code below it stays the
        // caller's.
        var hint = Translate.T("HintMessage/" + (HostedServices.Host.IsDatabaseFull ? "DatabaseFull" : hintKey));
        HintViewManager.PlayRawMessage(
            $"{hint}\n\n<size=70%><color=#E8C69A>{SupportBlock.Write(supportCode, failure)}</color></size>",
            LoginFailureDisplayDurationSeconds,
            expandToFit: true,
            replaceActiveDiagnostic: true);
    }

    public static void HandleLoginError(AccountException refusal)
    {
        Log.Error($"[LoginView] Firebase auth failure. Code: {(int)refusal.Error}, Message: {refusal.Message}");
        // Asked before the credential check, so a malformed address is not reported as a wrong
        // password.
        if (refusal.Error == AccountError.InvalidEmail)
        {
            Log.Info("[LoginView] Mapping to HintMessage/InvalidEmailFormat.");
            ShowLoginFailureHint("InvalidEmailFormat", "AUTH-INVALID-EMAIL", refusal);
        }
        else if (AuthFailures.IsCredentialMismatch(refusal))
        {
            Log.Info("[LoginView] Mapping to HintMessage/WrongPassword (credential mismatch).");
            ShowLoginFailureHint("WrongPassword", "AUTH-CREDENTIAL", refusal);
        }
        else
        {
            var code = AuthFailures.GetLoginDiagnosticCode(refusal);
            Log.Info($"[LoginView] Mapping non-credential auth failure to HintMessage/Unknown with supportCode='{code}'.");
            ShowLoginFailureHint("Unknown", code, refusal);
        }
    }

    public static void HandleResetError(Exception failure)
    {
        // The player's hint is "Unknown" in all three cases, so only the code and the log tell
        // them apart.
        var (line, code) = failure switch
        {
            TimeoutException => ($"Password reset timed out: {failure}", "RESET-NETWORK-TIMEOUT"),
            AccountException refusal =>
                ($"Failed to send password reset email: {refusal.Message}", AsResetCode(AuthFailures.GetLoginDiagnosticCode(refusal))),
            _ => ($"Password reset failed: {failure}", "RESET-EXCEPTION"),
        };
        Log.Error(line);
        ShowLoginFailureHint("Unknown", code, failure);
    }

    /// <summary>
    /// Lets a reset share the codes of the login: "AUTH-INIT-PENDING" becomes "RESET-INIT-PENDING".
    /// A code without "AUTH-" comes back unchanged.
    /// </summary>
    public static string AsResetCode(string authCode) => authCode.Replace("AUTH-", "RESET-", StringComparison.Ordinal);
}
