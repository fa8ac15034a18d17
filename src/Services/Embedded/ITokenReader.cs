namespace Velmoor.Services.Embedded;

/// <summary>Tells the embedded database who sent a request.</summary>
public interface ITokenReader
{
    TokenHolder Read(string idToken);
}

/// <summary>The user a token was issued to; none when it is not one of ours.</summary>
public readonly record struct TokenHolder(string? Uid, bool HasExpired = false);
