using System.Security.Cryptography;
using Velmoor.Services.Embedded;

namespace Velmoor.Services.Accounts.Server;

/// <summary>The accounts in the embedded store. A guest has neither e-mail address nor password.</summary>
internal sealed class AccountTable
{
    private const string LettersAndDigits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";
    private const int TriesAllowed = 10;
    private const long TriesForgottenAfter = 15 * 60 * 1000;

    private readonly EmbeddedStore _store;
    private readonly TimeProvider _time;

    private long Now => _time.GetUtcNow().ToUnixTimeMilliseconds();

    public AccountTable(EmbeddedStore store, TimeProvider time)
    {
        _store = store;
        _time = time;
        store.Require("create table if not exists account_secret (secret blob not null)");
        store.Require("""
            create table if not exists accounts (
                uid text primary key, email text unique, password text, password_number integer not null,
                made_at integer not null, signed_in_at integer not null, tries integer not null, tried_at integer not null)
            """);
        store.Require("create table if not exists homes (uid text primary key, is_here integer not null)");
    }

    /// <inheritdoc cref="EmbeddedServer.FirstAccountId"/>
    public string? FirstId { get; set; }

    /// <summary>Signs every token. It never leaves the store.</summary>
    public byte[] FindOrMakeSecret() => _store.Write(store =>
    {
        if (store.Find("select secret from account_secret") is byte[] kept)
            return kept;

        var secret = RandomNumberGenerator.GetBytes(32);
        store.Execute("insert into account_secret values ($1)", secret);
        return secret;
    });

    public string Make(string? email, string? password) => _store.Write(store =>
    {
        RefuseTaken(email, store);
        var uid = FirstId is not null && store.Find("select uid from accounts limit 1") is null
            ? FirstId
            : RandomNumberGenerator.GetString(LettersAndDigits, 28);
        store.Execute("insert into accounts values ($1, $2, $3, 1, $4, $4, 0, 0)", uid, email, password, Now);
        return uid;
    });

    public string Link(string guest, string email, string password) => _store.Write(store =>
    {
        RefuseTaken(email, store);
        const string link =
            "update accounts set email = $2, password = $3, password_number = password_number + 1 where uid = $1 and email is null";
        return store.Execute(link, guest, email, password) == 1 ? guest : throw new RefusedException("USER_NOT_FOUND");
    });

    /// <summary>Finds the password to compare with. The try counts before the comparison, so that many at once don't get past the limit.</summary>
    public (string Uid, string Password) Try(string email) => _store.Write(store =>
    {
        const string count = """
            update accounts set tries = iif(tried_at between $2 - $3 and $2, tries + 1, 1), tried_at = $2 where email = $1
            """;
        store.Execute(count, email, Now, TriesForgottenAfter);
        var found = store.List(
            "select uid, password, tries from accounts where email = $1",
            row => (Uid: row.GetText(0), Password: row.GetText(1), Tries: row.GetNumber(2)),
            email);
        if (found.Count == 0)
            throw new RefusedException("EMAIL_NOT_FOUND");
        if (found[0].Tries > TriesAllowed)
            throw new RefusedException("TOO_MANY_ATTEMPTS_TRY_LATER");
        return (found[0].Uid, found[0].Password);
    });

    /// <summary>Brings back an account whose row was lost.</summary>
    public void MakeIfMissing(string uid) =>
        _store.Write(store => store.Execute("insert or ignore into accounts values ($1, null, null, 1, $2, $2, 0, 0)", uid, Now));

    public void NoteSignIn(string uid) =>
        _store.Write(store => store.Execute("update accounts set tries = 0, signed_in_at = $2 where uid = $1", uid, Now));

    /// <summary>Remembers where an account is played. Who has once played it on this data folder stays at home here.</summary>
    public void NoteHome(string uid, bool isHere)
    {
        if (IsAtHome(uid) is not { } wasHere || (isHere && !wasHere))
            _store.Write(store => store.Execute("insert or replace into homes values ($1, $2)", uid, isHere ? 1 : 0));
    }

    /// <summary>Whether an account was played on this data folder, and not only by visitors. Null where an older version has forgotten it.</summary>
    public bool? IsAtHome(string uid) => _store.Read(store => store.Find("select is_here from homes where uid = $1", uid)) is long isHere ? isHere == 1 : null;

    /// <summary>Changes with the password, and ends the refresh tokens of the old one.</summary>
    public long PasswordNumberOf(string uid) =>
        _store.Read(store => store.Find("select password_number from accounts where uid = $1", uid)) is long number
            ? number
            : throw new RefusedException("USER_NOT_FOUND");

    /// <returns>Null for a guest.</returns>
    public string? FindEmail(string uid) => _store.Read(store => store.Find("select email from accounts where uid = $1", uid)) as string;

    public (string? Email, long MadeAt, long SignedInAt) Find(string uid)
    {
        var found = _store.Read(store => store.List(
            "select email, made_at, signed_in_at from accounts where uid = $1",
            row => (row.GetValue(0) as string, row.GetNumber(1), row.GetNumber(2)),
            uid));
        return found.Count == 1 ? found[0] : throw new RefusedException("USER_NOT_FOUND");
    }

    public void Delete(string uid)
    {
        if (_store.Write(store => store.Execute("delete from accounts where uid = $1", uid)) == 0)
            throw new RefusedException("USER_NOT_FOUND");
    }

    private static void RefuseTaken(string? email, StoreTransaction store)
    {
        if (email is not null && store.Find("select 1 from accounts where email = $1", email) is not null)
            throw new RefusedException("EMAIL_EXISTS");
    }
}
