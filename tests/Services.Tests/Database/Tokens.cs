using Velmoor.Services.Embedded;

namespace Velmoor.Services.Tests.Database;

/// <summary>Signs in by name: the token is the uid.</summary>
internal sealed class Tokens(string? uid) : IIdTokens, ITokenReader
{
    public string? Uid { get; set; } = uid;

    public Task<string?> GetAsync(string? refused = null) => Task.FromResult(Uid);

    public TokenHolder Read(string idToken) => idToken switch
    {
        "expired" => new TokenHolder(null, HasExpired: true),
        "forged" => default,
        _ => new TokenHolder(idToken),
    };
}
