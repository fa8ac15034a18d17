/*
 * Names the reasons for a refusal and carries one of them in an exception, beside the message and
 * an optional cause. Each value is written out, so members can be added or reordered without
 * shifting the numbers that players quote.
 */
namespace Velmoor.Services.Accounts;

/// <summary>Why the account service refused. Players quote names and numbers to support.</summary>
public enum AccountError
{
    Failure = 1,
    InvalidCredential = 4,
    UserDisabled = 5,
    OperationNotAllowed = 7,
    EmailAlreadyInUse = 8,
    SignInTooOld = 9,
    InvalidEmail = 11,
    WrongPassword = 12,
    TooManyRequests = 13,
    UserNotFound = 14,
    InvalidUserToken = 17,
    UserTokenExpired = 18,
    NetworkRequestFailed = 19,
    InvalidApiKey = 20,
    AppNotAuthorized = 21,
    WeakPassword = 23,
    MissingEmail = 37,
    MissingPassword = 38,
    QuotaExceeded = 39,
    KeychainError = 50,
}

public sealed class AccountException(AccountError error, string message, Exception? cause = null) : Exception(message, cause)
{
    public AccountError Error => error;
}
