namespace Velmoor.Services.Accounts;

/// <summary>One sign-in. Only the refresh token outlives the process, in the <see cref="SessionFile"/>.</summary>
internal sealed record Session(Account Account, string RefreshToken)
{
    private static readonly TimeSpan FreshFor = TimeSpan.FromMinutes(55); // of the hour that a token lives

    public string? IdToken { get; private init; }

    /// <summary>The service takes this sign-in no more: the password was changed elsewhere.</summary>
    public bool IsRevoked { get; init; }

    private DateTimeOffset IssuedAt { get; init; }
    private long IssuedStamp { get; init; }

    public Session WithToken(string idToken, TimeProvider time) =>
        this with { IdToken = idToken, IssuedAt = time.GetUtcNow(), IssuedStamp = time.GetTimestamp() };

    /// <summary>The date also counts the time asleep, and the other clock can't be turned back.</summary>
    public bool IsFresh(TimeProvider time)
    {
        var age = time.GetUtcNow() - IssuedAt;
        return IdToken is not null && age >= TimeSpan.Zero && age < FreshFor && time.GetElapsedTime(IssuedStamp) < FreshFor;
    }

    /// <summary>Says who, and keeps the tokens out of every log.</summary>
    public override string ToString() => Account.Id;
}
