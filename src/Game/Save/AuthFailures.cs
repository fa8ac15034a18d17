using Velmoor.Services.Accounts;

namespace Velmoor.Game.Save;

/// <summary>
/// Tells the refusals of the account service apart. A hosted project may send reasons that have no number here, so their
/// words count too.
/// </summary>
internal static class AuthFailures
{
    public static bool ShouldShowWrongPasswordHint(AccountException refusal) => IsCredentialMismatch(refusal) || refusal.Mentions("password");

    /// <summary>The address is unknown, or the password is not its own.</summary>
    public static bool IsCredentialMismatch(AccountException refusal) =>
        NamesCredential(refusal) || refusal.Mentions("no user record", "email or password");

    /// <summary>Such as "AUTH-RATE-LIMIT".</summary>
    public static string GetLoginDiagnosticCode(AccountException refusal) => refusal.Error switch
    {
        AccountError.UserDisabled => "AUTH-USER-DISABLED",
        AccountError.OperationNotAllowed => "AUTH-PROVIDER-DISABLED",
        AccountError.InvalidEmail => "AUTH-INVALID-EMAIL",
        AccountError.TooManyRequests => "AUTH-RATE-LIMIT",
        AccountError.NetworkRequestFailed => "AUTH-NETWORK",
        AccountError.InvalidApiKey or AccountError.AppNotAuthorized => "AUTH-APP-CONFIG",
        AccountError.QuotaExceeded => "AUTH-QUOTA",
        AccountError.KeychainError => "AUTH-KEYCHAIN",
        _ when NamesCredential(refusal) => "AUTH-CREDENTIAL",
        _ when refusal.Mentions("too-many-requests", "too many requests", "rate limit") => "AUTH-RATE-LIMIT",
        _ when refusal.Mentions("network", "timeout") => "AUTH-NETWORK",
        _ when refusal.Mentions("service", "internal", "unavailable") => "AUTH-SERVICE",
        _ => "AUTH-FIREBASE",
    };

    /// <summary>Such as "WrongPassword (12)".</summary>
    public static string FormatAuthErrorCode(AccountError error) => $"{error} ({(int)error})";

    private static bool NamesCredential(AccountException refusal) =>
        refusal.Error is AccountError.InvalidCredential or AccountError.WrongPassword or AccountError.UserNotFound
        || refusal.Mentions("invalid_login_credentials", "invalid credential", "wrong-password", "user-not-found");
}
