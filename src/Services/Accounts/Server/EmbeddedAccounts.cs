/*
 * Answers the account protocol's POST requests from the embedded store. Answer picks a handler by
 * path; the handler returns a JSON object or throws a RefusedException, which becomes a 400 with
 * the reason as its message. AccountTable holds the accounts, and one TokenSigner, keyed with the
 * store's secret, makes both kinds of token. An id token carries the second at which it ends,
 * while a refresh token carries the account's password number and lasts until that number changes
 * or the account is deleted.
 */
using System.Net;
using System.Net.Mail;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Web;
using Velmoor.Services.Embedded;

namespace Velmoor.Services.Accounts.Server;

/// <summary>The account service without a hosted project: the same protocol, and the accounts lie in the embedded store.</summary>
public sealed class EmbeddedAccounts : IEmbeddedService, ITokenReader
{
    /// <summary>
    /// Sets both the end inside the token and the expiresIn told to the client, so the two agree.
    /// </summary>
    private static readonly TimeSpan IdTokenLasts = TimeSpan.FromHours(1);

    private readonly AccountTable _accounts;
    private readonly TimeProvider _time;
    private readonly TokenSigner _signer;

    /// <summary>What a new password's hash costs. Only accounts that end with the process may have it cheap.</summary>
    public int PasswordRounds { get; init; } = PasswordHash.SlowRounds;

    internal string? FirstId
    {
        get => _accounts.FirstId;
        set => _accounts.FirstId = value;
    }

    public EmbeddedAccounts(EmbeddedStore store, TimeProvider time)
    {
        _accounts = new AccountTable(store, time);
        _time = time;
        // The table has to be constructed first, because its constructor creates the table that
        // the secret is read from. The secret is kept there, so tokens still read after a restart.
        _signer = new TokenSigner(_accounts.FindOrMakeSecret());
    }

    public static bool IsSignIn(Uri address) => address.AbsolutePath == "/v1/accounts:signInWithPassword";

    /// <summary>Whether an answer takes a tenth of a second of work, which needs nothing that others wait for.</summary>
    public static bool NeedsPasswordHash(Uri address, byte[] body)
    {
        try
        {
            // A guest's sign-up has no password and gives false. A body that can't be parsed gives
            // false too, and Answer then parses it again and sends the refusal.
            return (IsSignIn(address) || address.AbsolutePath == "/v1/accounts:signUp") && Parse(body).Password is not null;
        }
        catch (RefusedException)
        {
            return false;
        }
    }

    public bool Answers(string path) => path == "/v1/token" || path.StartsWith("/v1/accounts:", StringComparison.Ordinal);

    public HttpResponseMessage Answer(HttpRequestMessage request, byte[] body)
    {
        if (request.Method != HttpMethod.Post)
            return new HttpResponseMessage(HttpStatusCode.MethodNotAllowed);

        try
        {
            // Renewal is the one request with a form-encoded body; the others are parsed as JSON.
            // A path that Answers lets through by its prefix but that has no arm here is refused
            // with a 400.
            var answer = request.RequestUri!.AbsolutePath switch
            {
                "/v1/token" => Renew(HttpUtility.ParseQueryString(Encoding.UTF8.GetString(body))["refresh_token"]),
                "/v1/accounts:signUp" => SignUp(Parse(body)),
                "/v1/accounts:signInWithPassword" => SignIn(Parse(body)),
                "/v1/accounts:sendOobCode" => new JsonObject { ["email"] = Parse(body).Email }, // nobody here sends mails
                "/v1/accounts:lookup" => LookUp(HolderOf(Parse(body).IdToken)),
                "/v1/accounts:delete" => Delete(HolderOf(Parse(body).IdToken)),
                _ => throw new RefusedException("OPERATION_NOT_ALLOWED"),
            };
            // Sign-up and sign-in answer with localId, renewal with user_id, so these three note
            // the home. A lookup has its localId nested under users and doesn't count. The
            // option's presence alone marks a visitor, whatever its value.
            if ((answer["localId"] ?? answer["user_id"]) is { } signedIn)
                _accounts.NoteHome($"{signedIn}", isHere: !request.Options.TryGetValue(EmbeddedHandler.IsFromVisitor, out _));
            return Json(HttpStatusCode.OK, answer);
        }
        catch (RefusedException refused)
        {
            var error = new JsonObject { ["code"] = 400, ["message"] = refused.Message };
            return Json(HttpStatusCode.BadRequest, new JsonObject { ["error"] = error });
        }
    }

    /// <summary>
    /// Goes by the signature, the kind and the clock, without asking the table whether the account
    /// exists. The end is exclusive: a token made at second 1000 ends at 4600, so it holds at 4599
    /// and has expired at 4600.
    /// </summary>
    public TokenHolder Read(string idToken)
    {
        if (_signer.Read("id", idToken) is not { Uid: var uid, Number: var end })
            return default;
        return _time.GetUtcNow().ToUnixTimeSeconds() < end ? new TokenHolder(uid) : new TokenHolder(null, HasExpired: true);
    }

    /// <summary>A key to an account for the owner of this store, who needs no other proof. It never answers a request.</summary>
    /// <returns>The refresh token.</returns>
    public string Readmit(string uid)
    {
        // Must come first: the refresh token needs the row's password number, and without a row
        // that is refused as USER_NOT_FOUND. An existing row stays as it is.
        _accounts.MakeIfMissing(uid);
        return MakeRefreshToken(uid);
    }

    public string? FindEmail(string uid) => _accounts.FindEmail(uid);

    /// <inheritdoc cref="AccountTable.IsAtHome"/>
    public bool? IsAtHome(string uid) => _accounts.IsAtHome(uid);

    private JsonObject SignUp(Request request)
    {
        // A guest is made only if all three are absent. As soon as one is given, both an e-mail
        // address and a password are required.
        if (request is { Email: null, Password: null, IdToken: null })
            return Enter(_accounts.Make(email: null, password: null), email: null);

        var email = ValidEmail(request);
        var password = GivenPassword(request);
        if (password.Length < 6)
            throw new RefusedException("WEAK_PASSWORD : Password should be at least 6 characters");

        // Read before the hash, so that a bad token is refused without the slow work. The hash in
        // turn is made before the table's write, which then doesn't hold its transaction open for
        // it.
        var guest = request.IdToken is null ? null : HolderOf(request.IdToken);
        var hash = PasswordHash.Make(password, PasswordRounds);
        // Link keeps the guest's id and raises the password number, say from 1 to 2, which ends
        // the guest's earlier refresh tokens. Enter has to run afterwards, so that the new token
        // carries 2.
        return Enter(guest is null ? _accounts.Make(email, hash) : _accounts.Link(guest, email, hash), email);
    }

    private JsonObject SignIn(Request request)
    {
        var email = ValidEmail(request);
        var password = GivenPassword(request);
        // Try has already counted this attempt and throws once there are too many, so a refused
        // attempt never reaches the slow comparison.
        var (uid, hash) = _accounts.Try(email);
        if (!PasswordHash.Fits(password, hash))
            throw new RefusedException("INVALID_PASSWORD");

        // Sets the count of tries back to 0, and so belongs after the password has fitted.
        _accounts.NoteSignIn(uid);
        var answer = Enter(uid, email);
        answer["registered"] = true;
        return answer;
    }

    private JsonObject Enter(string uid, string? email)
    {
        var answer = new JsonObject
        {
            ["localId"] = uid,
            ["idToken"] = MakeIdToken(uid),
            ["refreshToken"] = MakeRefreshToken(uid),
            ["expiresIn"] = Seconds(IdTokenLasts),
        };
        if (email is not null)
            answer["email"] = email;
        return answer;
    }

    private JsonObject Renew(string? refreshToken)
    {
        // A missing token is read as an empty one, which has no two halves and is refused here.
        if (_signer.Read("refresh", refreshToken ?? "") is not { Uid: var uid, Number: var passwordNumber })
            throw new RefusedException("INVALID_REFRESH_TOKEN");
        // A token signed with number 1 is refused once the account has number 2. For a deleted
        // account PasswordNumberOf itself throws USER_NOT_FOUND.
        if (passwordNumber != _accounts.PasswordNumberOf(uid))
            throw new RefusedException("TOKEN_EXPIRED");

        return new JsonObject
        {
            ["user_id"] = uid,
            ["id_token"] = MakeIdToken(uid),
            ["refresh_token"] = refreshToken,
            ["expires_in"] = Seconds(IdTokenLasts),
        };
    }

    private JsonObject LookUp(string uid)
    {
        var (email, madeAt, signedInAt) = _accounts.Find(uid);
        var user = new JsonObject
        {
            ["localId"] = uid,
            ["email"] = email,
            ["emailVerified"] = false,
            ["createdAt"] = $"{madeAt}",
            ["lastLoginAt"] = $"{signedInAt}",
            ["disabled"] = false,
        };
        return new JsonObject { ["users"] = new JsonArray(user) };
    }

    private JsonObject Delete(string uid)
    {
        _accounts.Delete(uid);
        return new JsonObject { ["kind"] = "deleted" };
    }

    private string MakeRefreshToken(string uid) => _signer.Sign("refresh", uid, _accounts.PasswordNumberOf(uid));

    private string MakeIdToken(string uid) => _signer.Sign("id", uid, (_time.GetUtcNow() + IdTokenLasts).ToUnixTimeSeconds());

    /// <summary>
    /// An expired token is told apart from an unreadable one, since the client gets a different
    /// error for each.
    /// </summary>
    private string HolderOf(string? idToken) => Read(idToken ?? "") switch
    {
        { Uid: { } uid } => uid,
        { HasExpired: true } => throw new RefusedException("TOKEN_EXPIRED"),
        _ => throw new RefusedException("INVALID_ID_TOKEN"),
    };

    private static string ValidEmail(Request request)
    {
        if (string.IsNullOrEmpty(request.Email))
            throw new RefusedException("MISSING_EMAIL");
        // TryCreate also takes a display name in front of the address; the comparison refuses that
        // form. Lower case makes sign-up and sign-in find the same row however the player types
        // it.
        return MailAddress.TryCreate(request.Email, out var address) && address.Address == request.Email
            ? request.Email.ToLowerInvariant()
            : throw new RefusedException("INVALID_EMAIL");
    }

    private static string GivenPassword(Request request) =>
        string.IsNullOrEmpty(request.Password) ? throw new RefusedException("MISSING_PASSWORD") : request.Password;

    private static Request Parse(byte[] body)
    {
        try
        {
            // Absent fields become null, which the handlers check for. A body of just null can't
            // become a struct and throws JsonException, like broken JSON.
            return JsonSerializer.Deserialize<Request>(body, JsonSerializerOptions.Web)!;
        }
        catch (JsonException)
        {
            throw new RefusedException("INVALID_REQUEST");
        }
    }

    private static string Seconds(TimeSpan span) => $"{(long)span.TotalSeconds}";

    private static HttpResponseMessage Json(HttpStatusCode status, JsonObject answer) =>
        new(status) { Content = new StringContent(answer.ToJsonString(), Encoding.UTF8, "application/json") };

    private readonly record struct Request(string? Email, string? Password, string? IdToken)
    {
        public override string ToString() => "an account request"; // it holds a password
    }
}
