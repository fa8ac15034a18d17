/*
 * Turns a failed answer of the account service into an AccountException. Read gets the text under
 * error.message through MessageOf, picks the error by its first word, and falls back on the HTTP
 * status when the text says nothing known. The text itself goes on as the exception's message.
 */
using System.Net;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Velmoor.Services.Accounts;

/// <summary>Reads the service's refusals.</summary>
internal static class Refusal
{
    public static AccountException Read(HttpStatusCode status, string body)
    {
        var message = MessageOf(body);
        // Just the part before the first space is compared: "WEAK_PASSWORD : Password should
        // be..." gives WEAK_PASSWORD. The guarded arms come after the codes, so a 403 with a known
        // code keeps that code's error.
        var error = message.Split(' ', 2)[0] switch
        {
            "EMAIL_EXISTS" => AccountError.EmailAlreadyInUse,
            "INVALID_EMAIL" => AccountError.InvalidEmail,
            "INVALID_PASSWORD" => AccountError.WrongPassword,
            "INVALID_LOGIN_CREDENTIALS" => AccountError.InvalidCredential,
            "EMAIL_NOT_FOUND" or "USER_NOT_FOUND" => AccountError.UserNotFound,
            "WEAK_PASSWORD" => AccountError.WeakPassword,
            "USER_DISABLED" => AccountError.UserDisabled,
            "OPERATION_NOT_ALLOWED" or "ADMIN_ONLY_OPERATION" => AccountError.OperationNotAllowed,
            "CREDENTIAL_TOO_OLD_LOGIN_AGAIN" => AccountError.SignInTooOld,
            "TOO_MANY_ATTEMPTS_TRY_LATER" => AccountError.TooManyRequests,
            "INVALID_ID_TOKEN" or "INVALID_REFRESH_TOKEN" => AccountError.InvalidUserToken,
            "TOKEN_EXPIRED" => AccountError.UserTokenExpired,
            "MISSING_EMAIL" => AccountError.MissingEmail,
            "MISSING_PASSWORD" => AccountError.MissingPassword,
            "QUOTA_EXCEEDED" => AccountError.QuotaExceeded,
            _ when message.StartsWith("API key", StringComparison.OrdinalIgnoreCase) => AccountError.InvalidApiKey,
            _ when status == HttpStatusCode.Forbidden => AccountError.AppNotAuthorized,
            _ => AccountError.Failure,
        };
        return new AccountException(error, message.Length > 0 ? message : $"The account service is unavailable ({(int)status}).");
    }

    private static string MessageOf(string body)
    {
        try
        {
            // A missing property gives null and so an empty message. JSON of another shape, such
            // as a number for the message, throws InvalidOperationException and ends the same way.
            return JsonNode.Parse(body)?["error"]?["message"]?.GetValue<string>() ?? "";
        }
        catch (Exception notOurs) when (notOurs is JsonException or InvalidOperationException)
        {
            return ""; // a proxy's page
        }
    }
}
