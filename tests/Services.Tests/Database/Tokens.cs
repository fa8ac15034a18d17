using Velmoor.Services.Embedded;

namespace Velmoor.Services.Tests.Database;

/// <summary>Signs in by name: the token is the uid. An expired one is Mira's, and renewed when it is refused.</summary>
internal sealed class Tokens(string? uid) : IIdTokens, ITokenReader
{
    public Task<string?> GetAsync(string? refused = null) => Task.FromResult(refused == "expired" ? "mira" : uid);

    public TokenHolder Read(string idToken) => idToken switch
    {
        "expired" => new TokenHolder(null, HasExpired: true),
        "forged" => default,
        _ => new TokenHolder(idToken),
    };
}
