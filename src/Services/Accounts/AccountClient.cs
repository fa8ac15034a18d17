using System.Net.Http.Json;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;

namespace Velmoor.Services.Accounts;

/// <summary>Speaks the account service's public protocol, and hands the other clients the tokens that they sign with.</summary>
public sealed class AccountClient : IAccounts, IIdTokens
{
    private static readonly TimeSpan TimeLimit = TimeSpan.FromSeconds(30);

    private readonly Lock _gate = new();
    private readonly HttpClient _http;
    private readonly AccountAddresses _addresses;
    private readonly TimeProvider _time;
    private readonly SessionFile _file;
    private readonly Action<string> _report;
    private Session? _session;
    private Session? _unknown; // the service doesn't know it now, but perhaps another day
    private Task<string?>? _renewal;
    private int _signIns; // tells an answer that another sign-in has overtaken it

    public Account? Current => _session?.Account;
    public bool NeedsPassword => _session is { IsRevoked: true };
    public bool IsAccountGone => _session is null && _unknown is not null;
    public bool HasLostSignIn => _session is null && _file.WasDamaged;
    public bool SendsMail => _addresses.IsHosted;

    /// <summary>This device's sign-in was damaged or missing, and its copy has taken its place.</summary>
    public bool HasMendedSignIn => _file.WasMended;

    /// <summary>Makes a refresh token for an account whose save lies in this player's own folder. It needs no proof.</summary>
    internal Func<string, string?>? OwnKeys { get; init; }

    /// <summary>Whether an account has a save. A guest's key that was replaced is taken up again only for one.</summary>
    internal Func<AccountClient, Task<bool>> HasSave { get; init; } = _ => Task.FromResult(true);

    /// <param name="sessionFile">Keeps the sign-in over restarts; null keeps it in memory.</param>
    /// <param name="report">Hears what a player or developer should know. No secret ever reaches it.</param>
    public AccountClient(HttpClient http, AccountAddresses addresses, TimeProvider time, string? sessionFile, Action<string> report)
    {
        _http = http;
        _addresses = addresses;
        _time = time;
        _file = new SessionFile(sessionFile, addresses.IsHosted, report);
        _report = report;
        _session = _file.Read();
    }

    public async Task<Account> SignInAsGuestAsync()
    {
        SameThread.FromHere();
        if (Current is { IsGuest: true } guest)
            return guest;
        if (TakeOverFromFile() is { } known)
            return known;

        var signIns = _signIns;
        var answer = await AskAsync<SignedIn>("signUp", []);
        return (signIns == _signIns ? TakeOverFromFile() : Current) ?? Enter(answer, email: null); // who signed in meanwhile stays
    }

    public async Task<Account> SignUpAsync(string email, string password)
    {
        SameThread.FromHere();
        var request = Credentials(email, password);
        if (Current is { IsGuest: true })
            request["idToken"] = await OwnTokenAsync() ?? throw new AccountException(AccountError.UserTokenExpired, "The guest is signed out.");
        return Enter(await AskAsync<SignedIn>("signUp", request), email);
    }

    public async Task<Account> SignInAsync(string email, string password)
    {
        SameThread.FromHere();
        var signIns = _signIns;
        var answer = await AskAsync<SignedIn>("signInWithPassword", Credentials(email, password));
        if (signIns != _signIns && Current?.Id != answer.LocalId)
            throw new AccountException(AccountError.Failure, "Somebody else has signed in meanwhile.");
        return Enter(answer, email);
    }

    /// <summary>The player has heard that the sign-in was damaged.</summary>
    internal void ForgetDamage() => _file.ForgetDamage();

    /// <summary>Goes back to an account whose sign-in this device has lost.</summary>
    internal Account Return(Account account)
    {
        var key = OwnKeys?.Invoke(account.Id) ?? throw new AccountException(AccountError.UserNotFound, "No save of this account lies here.");
        Enter(new Session(account, key));
        return account;
    }

    /// <summary>Takes over the sign-in of another window on the same data folder, which may have changed since this one started.</summary>
    /// <param name="only">The account that it must be of.</param>
    /// <returns>False when there is no other.</returns>
    internal bool ReadAgain(Account? only = null)
    {
        lock (_gate)
        {
            if (_file.Read() is not { } kept || kept.RefreshToken == (_session ?? _unknown)?.RefreshToken || (only ?? kept.Account).Id != kept.Account.Id)
                return false;
            _session = kept;
            _signIns++;
            return true;
        }
    }

    /// <summary>
    /// Makes sure that the service knows who is signed in here. Where another one has answered for a while, as after a start of the
    /// database on a wrong folder, that may be somebody whom the present guest has replaced.
    /// </summary>
    public async Task FindPlayerAsync()
    {
        SameThread.FromHere();
        var signIns = _signIns;
        if ((_session ?? _unknown) is not { IsRevoked: false } present || await OwnTokenAsync() is not null)
            return;

        foreach (var kept in (Session[])[present, .. _file.ReadReplaced()])
        {
            var visitor = OpenAnother();
            visitor._session = kept;
            if (await visitor.OwnTokenAsync() is null || !await HasSave(visitor))
                continue;
            if (signIns == _signIns) // who signed in meanwhile stays
                Enter(visitor._session);
            return;
        }
    }

    /// <summary>Writes the sign-in once more, after its file was deleted under the running game.</summary>
    internal void KeepAgain()
    {
        if (_session is { } session)
            KeepOrReport(session);
    }

    /// <summary>A client for another account of the same service. It forgets its sign-in with the process.</summary>
    internal AccountClient OpenAnother() => new(_http, _addresses, _time, sessionFile: null, _report) { OwnKeys = OwnKeys };

    /// <summary>Takes over another client's sign-in.</summary>
    /// <returns>A client that still has the former one.</returns>
    internal AccountClient Become(AccountClient other)
    {
        var former = OpenAnother();
        former._session = _session;
        Enter(other._session!);
        return former;
    }

    public async Task SendPasswordResetAsync(string email, string? language = null)
    {
        SameThread.FromHere();
        await AskAsync<JsonElement>("sendOobCode", new JsonObject { ["requestType"] = "PASSWORD_RESET", ["email"] = email }, language);
    }

    public async Task DeleteAsync()
    {
        SameThread.FromHere();
        if (await OwnTokenAsync() is not { } token)
            throw new AccountException(AccountError.UserNotFound, "Nobody is signed in.");

        await AskAsync<JsonElement>("delete", new JsonObject { ["idToken"] = token });
        var deleted = Current!.Id;
        lock (_gate)
            _session = null;
        _file.Delete(deleted);
    }

    /// <exception cref="HttpRequestException">The account service can't renew the token now; asking again later may help.</exception>
    public Task<string?> GetAsync(string? refused = null)
    {
        lock (_gate)
        {
            if (_session is not { IsRevoked: false } session)
                return Task.FromResult<string?>(null);
            if (session.IdToken != refused && session.IsFresh(_time))
                return Task.FromResult(session.IdToken);
            if (_renewal is null or { IsCompleted: true })
                _renewal = RenewAsync(session); // all who ask meanwhile wait for this one
            return _renewal;
        }
    }

    private static JsonObject Credentials(string email, string password) => new() { ["email"] = email, ["password"] = password };

    private async Task<string?> OwnTokenAsync()
    {
        try
        {
            return await GetAsync();
        }
        catch (HttpRequestException trouble)
        {
            throw new AccountException(AccountError.NetworkRequestFailed, trouble.Message, trouble);
        }
    }

    private async Task<string?> RenewAsync(Session old, string? key = null)
    {
        SameThread.FromHere();
        Renewed answer;
        try
        {
            answer = await SendAsync<Renewed>(_addresses.Token, new FormUrlEncodedContent(
            [
                new("grant_type", "refresh_token"),
                new("refresh_token", key ?? old.RefreshToken),
            ]));
        }
        catch (AccountException refusal) when (refusal.Error == AccountError.UserTokenExpired && ReadAgain(only: old.Account))
        {
            return await RenewAsync(_session!); // another window has bound the guest to a login
        }
        catch (AccountException refusal) when (refusal.Error is AccountError.InvalidUserToken or AccountError.UserNotFound
            && key is null && OwnKeys?.Invoke(old.Account.Id) is { } newKey)
        {
            return await RenewAsync(old, newKey); // a damaged store has forgotten the account, but not its save
        }
        catch (AccountException refusal) when (refusal.Error
            is AccountError.InvalidUserToken or AccountError.UserTokenExpired or AccountError.UserNotFound or AccountError.UserDisabled)
        {
            _report($"Account {old.Account.Id} is signed out: {refusal.Message}");
            var isUnknown = refusal.Error is not (AccountError.UserTokenExpired or AccountError.UserDisabled);
            lock (_gate)
            {
                if (_session == old)
                {
                    _session = isUnknown ? null : old with { IsRevoked = true };
                    _unknown = isUnknown ? old : null; // the file stays, for the service may know them again another day
                }
            }

            return null;
        }
        catch (AccountException trouble)
        {
            throw new HttpRequestException(HttpRequestError.ConnectionError, trouble.Message, trouble);
        }

        var renewed = old.WithToken(answer.IdToken, _time) with { RefreshToken = answer.RefreshToken };
        lock (_gate)
        {
            if (_session != old)
                return _session?.IdToken; // somebody signed in meanwhile

            _session = renewed;
        }

        if (renewed.RefreshToken != old.RefreshToken)
            KeepOrReport(renewed);
        return renewed.IdToken;
    }

    private Account Enter(SignedIn answer, string? email)
    {
        var account = new Account(answer.LocalId, answer.Email ?? email);
        Enter(new Session(account, answer.RefreshToken).WithToken(answer.IdToken, _time));
        return account;
    }

    private void Enter(Session session)
    {
        Keep(session);
        lock (_gate)
        {
            _session = session;
            _signIns++;
        }
    }

    private Account? TakeOverFromFile() => _session is null && ReadAgain() ? Current : null;

    private void Keep(Session session)
    {
        try
        {
            _file.Write(session);
        }
        catch (Exception disk) when (disk is IOException or UnauthorizedAccessException)
        {
            throw new AccountException(AccountError.KeychainError, "The sign-in can't be kept on this device.", disk);
        }
    }

    private void KeepOrReport(Session session)
    {
        try
        {
            Keep(session);
        }
        catch (AccountException disk)
        {
            _report(disk.Message); // the player is signed in all the same, until the game closes
        }
    }

    private Task<T> AskAsync<T>(string verb, JsonObject request, string? language = null)
    {
        request["returnSecureToken"] = true;
        return SendAsync<T>(_addresses.Of(verb), JsonContent.Create(request), language);
    }

    private async Task<T> SendAsync<T>(Uri address, HttpContent content, string? language = null)
    {
        using var request = new HttpRequestMessage(HttpMethod.Post, address) { Content = content };
        if (language is not null)
            request.Headers.TryAddWithoutValidation("X-Firebase-Locale", language);
        using var limit = new CancellationTokenSource(TimeLimit, _time);
        try
        {
            using var answer = await _http.SendAsync(request, limit.Token);
            var body = await answer.Content.ReadAsStringAsync(limit.Token);
            if (!answer.IsSuccessStatusCode)
                throw Refusal.Read(answer.StatusCode, body);
            return JsonSerializer.Deserialize<T>(body, ServiceJson.Options) ?? throw new JsonException("An empty answer.");
        }
        catch (Exception network) when (network is HttpRequestException or OperationCanceledException)
        {
            throw new AccountException(AccountError.NetworkRequestFailed, "The network request to the account service failed.", network);
        }
        catch (JsonException notOurs)
        {
            throw new AccountException(AccountError.Failure, "The account service sent an answer that can't be read.", notOurs);
        }
    }

    private sealed record SignedIn(string LocalId, string IdToken, string RefreshToken, string? Email = null);

    private sealed record Renewed(
        [property: JsonPropertyName("id_token")] string IdToken,
        [property: JsonPropertyName("refresh_token")] string RefreshToken);
}
