namespace Velmoor.Services;

/// <summary>In whose name the clients send their requests.</summary>
public interface IIdTokens
{
    /// <summary>A token that stays valid for some minutes; null when nobody is signed in.</summary>
    /// <param name="refused">A token the service has just refused: it must not come back.</param>
    Task<string?> GetAsync(string? refused = null);
}
