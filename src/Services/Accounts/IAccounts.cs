namespace Velmoor.Services.Accounts;

/// <summary>
/// Who plays on this device. A sign-in lasts until the next one, over restarts too. Everything the service refuses
/// comes as an <see cref="AccountException"/>.
/// </summary>
public interface IAccounts
{
    /// <summary>The guest or e-mail account signed in here; null before the first sign-in, and once the service no longer knows it.</summary>
    Account? Current { get; }

    /// <summary>The service has ended this device's sign-in, as after a change of the password. Signing in again helps.</summary>
    bool NeedsPassword { get; }

    /// <summary>The service no longer knows the account that was signed in here, as after its deletion on another device.</summary>
    bool IsAccountGone { get; }

    /// <summary>The sign-in on this device was damaged at this start. Its account is still there, so tell the player before making a guest.</summary>
    bool HasLostSignIn { get; }

    /// <summary>Without a hosted project nobody sends mails, and a player who asks for one has to be told.</summary>
    bool SendsMail { get; }

    /// <summary>Makes a guest account, or keeps the one that is signed in. It lives on this device alone: the guest has no password.</summary>
    Task<Account> SignInAsGuestAsync();

    /// <summary>Makes an e-mail account. A guest keeps their id: the account gets the e-mail address and the password.</summary>
    Task<Account> SignUpAsync(string email, string password);

    Task<Account> SignInAsync(string email, string password);

    /// <param name="language">Of the mail, such as "de".</param>
    Task SendPasswordResetAsync(string email, string? language = null);

    /// <summary>Deletes the signed-in account for good. What it owns in the database can't be deleted any more afterwards.</summary>
    Task DeleteAsync();
}

/// <param name="Id">The <c>auth.uid</c> of the database's rules.</param>
/// <param name="Email">None for a guest.</param>
public sealed record Account(string Id, string? Email)
{
    public bool IsGuest => Email is null;
}
