namespace Velmoor.Services.Accounts;

/// <summary>One sign-in. Only the refresh token outlives the process, in the <see cref="SessionFile"/>.</summary>
internal sealed record Session(Account Account, string RefreshToken, string? IdToken = null, DateTimeOffset IssuedAt = default)
{
    // Tokens live an hour. A clock that was set back makes the age negative, and then nothing is known of it.
    public bool IsFresh(DateTimeOffset now) => IdToken != null && now - IssuedAt is { Ticks: >= 0, TotalMinutes: < 55 };

    /// <summary>Says who, and keeps the tokens out of every log.</summary>
    public override string ToString() => Account.Id;
}
