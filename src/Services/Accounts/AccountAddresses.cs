namespace Velmoor.Services.Accounts;

/// <summary>Where the account service answers.</summary>
/// <param name="IsHosted">A project beyond this machine sends mails, and its sign-ins are worth sealing.</param>
public sealed record AccountAddresses(Uri Accounts, Uri Tokens, string ApiKey, bool IsHosted)
{
    public Uri Token => new(Tokens, $"/v1/token?key={Uri.EscapeDataString(ApiKey)}");

    public Uri Of(string verb) => new(Accounts, $"/v1/accounts:{verb}?key={Uri.EscapeDataString(ApiKey)}");
}
