using System.Net;
using Velmoor.Services.Accounts;
using Velmoor.Services.Accounts.Server;
using Velmoor.Services.Embedded;

namespace Velmoor.Services.Tests.Accounts;

public sealed class AccountTests : IDisposable
{
    private readonly GameThread _game = new();
    private readonly EmbeddedStore _store = new();
    private readonly EmbeddedAccounts _server;
    private readonly EmbeddedHandler _line;
    private readonly TemporaryFolder _folder = new();
    private readonly List<string> _reports = [];

    public AccountTests()
    {
        _server = new EmbeddedAccounts(_store, _game.Clock) { PasswordRounds = 10 };
        _line = new EmbeddedHandler(_game.Clock, _server);
    }

    public void Dispose()
    {
        _game.Dispose();
        _store.Dispose();
        _folder.Dispose();
    }

    [Fact]
    public void No_second_window_and_no_late_answer_replaces_a_guest()
    {
        var (first, second) = (NewDevice("desk"), NewDevice("desk"));
        _line.Faults.Delay = TimeSpan.FromSeconds(25);
        var late = first.SignInAsGuestAsync();
        _line.Faults.Delay = TimeSpan.Zero;
        var guest = _game.Await(first.SignInAsGuestAsync());

        Assert.Equal(guest, _game.Await(second.SignInAsGuestAsync()));
        Assert.Equal(guest, _game.Await(late));
        Assert.Equal(guest, NewDevice("desk").Current);
    }

    [Fact]
    public void A_guest_keeps_their_id_when_they_get_a_login()
    {
        var phone = NewDevice("phone");
        var guest = _game.Await(phone.SignInAsGuestAsync());
        var guestToken = _game.Await(phone.GetAsync())!;
        var bound = _game.Await(phone.SignUpAsync("Mira@mill.example", "blue door "));

        var tablet = NewDevice("tablet");
        var signedIn = _game.Await(tablet.SignInAsync("mira@MILL.example", "blue door "));

        Assert.True(guest.IsGuest);
        Assert.Equal((guest.Id, false), (bound.Id, bound.IsGuest));
        Assert.Equal(guest.Id, signedIn.Id);
        Assert.Equal(new TokenHolder(guest.Id), _server.Read(guestToken));
        Assert.Equal(new TokenHolder(guest.Id), _server.Read(_game.Await(tablet.GetAsync())!));

        _game.Await(tablet.DeleteAsync());
        Assert.Null(tablet.Current);
        Assert.Null(_game.Await(phone.GetAsync(refused: _game.Await(phone.GetAsync()))));
        Assert.Null(phone.Current);
    }

    [Theory]
    [InlineData("mira@mill.example", "blue door", AccountError.EmailAlreadyInUse)]
    [InlineData("new@mill.example", "short", AccountError.WeakPassword)]
    [InlineData("new@mill.example", "", AccountError.MissingPassword)]
    [InlineData("Mira <new@mill.example>", "blue door", AccountError.InvalidEmail)]
    [InlineData("mill", "blue door", AccountError.InvalidEmail)]
    public void A_refused_sign_up_says_why_and_leaves_the_guest_signed_in(string email, string password, AccountError why)
    {
        _game.Await(NewDevice("phone").SignUpAsync("mira@mill.example", "blue door"));
        var tablet = NewDevice("tablet");
        var guest = _game.Await(tablet.SignInAsGuestAsync());

        Assert.Equal(why, Refused(() => tablet.SignUpAsync(email, password)));
        Assert.Equal(guest, tablet.Current);
        Assert.NotNull(_game.Await(tablet.GetAsync()));
    }

    [Fact]
    public void Guessing_a_password_ends_after_ten_tries()
    {
        _game.Await(NewDevice("phone").SignUpAsync("mira@mill.example", "blue door"));
        var thief = NewDevice("thief");

        Assert.Equal(AccountError.UserNotFound, Refused(() => thief.SignInAsync("nobody@mill.example", "blue door")));
        for (var i = 0; i < 10; i++)
            Assert.Equal(AccountError.WrongPassword, Refused(() => thief.SignInAsync("mira@mill.example", $"guess {i}")));
        Assert.Equal(AccountError.TooManyRequests, Refused(() => thief.SignInAsync("mira@mill.example", "blue door")));

        _game.Run(seconds: 16 * 60);
        Assert.Equal("mira@mill.example", _game.Await(thief.SignInAsync("mira@mill.example", "blue door")).Email);
    }

    [Fact]
    public void A_guest_is_still_signed_in_after_a_restart_without_network()
    {
        var guest = _game.Await(NewDevice("phone").SignInAsGuestAsync());

        _line.Faults.IsOffline = true;
        var restarted = NewDevice("phone");
        Assert.Equal(guest, restarted.Current);
        Assert.Throws<HttpRequestException>(() => _game.Await(restarted.GetAsync()));
        Assert.Equal(AccountError.NetworkRequestFailed, Refused(() => restarted.SignUpAsync("mira@mill.example", "blue door")));
        Assert.Equal(guest, restarted.Current);

        _line.Faults.IsOffline = false;
        var token = _game.Await(restarted.GetAsync());
        Assert.Equal(new TokenHolder(guest.Id), _server.Read(token!));
        if (!OperatingSystem.IsWindows())
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(_folder.File("phone")));
    }

    [Fact]
    public void A_guest_who_never_heard_that_they_got_a_login_opens_it_with_the_password()
    {
        var phone = NewDevice("phone");
        var guest = _game.Await(phone.SignInAsGuestAsync());
        _line.Faults.LosesAnswers = true;
        Assert.Equal(AccountError.NetworkRequestFailed, Refused(() => phone.SignUpAsync("mira@mill.example", "blue door")));
        _line.Faults.LosesAnswers = false;

        var restarted = NewDevice("phone");
        Assert.Null(_game.Await(restarted.GetAsync()));
        Assert.Equal((guest, true), (restarted.Current, restarted.NeedsPassword));
        Assert.Equal(AccountError.UserTokenExpired, Refused(() => restarted.SignUpAsync("odo@mill.example", "red door")));
        Assert.Equal((guest.Id, false), (_game.Await(restarted.SignInAsync("mira@mill.example", "blue door")).Id, restarted.NeedsPassword));
        Assert.NotNull(_game.Await(restarted.GetAsync()));
    }

    [Fact]
    public void Tokens_are_renewed_before_they_expire_and_one_request_serves_all()
    {
        var phone = NewDevice("phone");
        _game.Await(phone.SignInAsGuestAsync());
        var first = _game.Await(phone.GetAsync())!;
        Assert.Equal(first, _game.Await(phone.GetAsync()));

        _game.Run(seconds: 56 * 60);
        _line.Faults.Delay = TimeSpan.FromSeconds(1);
        var (one, other) = (phone.GetAsync(), phone.GetAsync());
        var second = _game.Await(one)!;
        Assert.Equal(second, _game.Await(other));
        Assert.NotEqual(first, second);

        _game.Run(seconds: 5 * 60);
        Assert.Equal(new TokenHolder(null, HasExpired: true), _server.Read(first));
        Assert.Equal(phone.Current!.Id, _server.Read(second).Uid);
    }

    [Fact]
    public void A_renewed_sign_in_outlasts_a_restart_where_each_refresh_token_counts_once()
    {
        var renewals = 0;
        var host = new Answers(request =>
        {
            if (!request.RequestUri!.AbsolutePath.EndsWith("/token", StringComparison.Ordinal))
                return Answer(200, """{"localId":"mira","idToken":"id","refreshToken":"refresh0"}""");
            var isNewest = request.Content!.ReadAsStringAsync().Result.EndsWith($"refresh{renewals}", StringComparison.Ordinal);
            return isNewest
                ? Answer(200, $$"""{"id_token":"id{{++renewals}}","refresh_token":"refresh{{renewals}}"}""")
                : Answer(400, """{"error":{"message":"TOKEN_EXPIRED"}}""");
        });
        var phone = NewDevice("phone", host);
        _game.Await(phone.SignInAsGuestAsync());

        _game.Run(seconds: 56 * 60);
        Assert.Equal("id1", _game.Await(phone.GetAsync()));
        Assert.Equal("id2", _game.Await(NewDevice("phone", host).GetAsync()));
    }

    [Fact]
    public void A_forged_token_opens_nothing()
    {
        var phone = NewDevice("phone");
        _game.Await(phone.SignInAsGuestAsync());
        var token = _game.Await(phone.GetAsync())!;
        var foreign = new EmbeddedAccounts(new EmbeddedStore(), _game.Clock);

        foreach (var forged in (string[])["", ".", "a.b", token[..^2], "x" + token, token.Split('.')[0] + ".", token + ".x"])
            Assert.Equal(default, _server.Read(forged));
        Assert.Equal(default, foreign.Read(token));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_guest_whom_the_service_has_lost_is_back_once_that_is_restored(bool beganAnew)
    {
        var guest = _game.Await(NewDevice("phone").SignInAsGuestAsync());
        using var empty = new EmbeddedStore();
        var elsewhere = new EmbeddedHandler(_game.Clock, new EmbeddedAccounts(empty, _game.Clock));
        var lost = NewDevice("phone", elsewhere);
        _game.Await(lost.FindPlayerAsync());
        Assert.Equal((null, true), (lost.Current, lost.IsAccountGone));
        var other = beganAnew ? _game.Await(lost.SignInAsGuestAsync()) : null;

        for (var change = 0; change < 2; change++)
        {
            var back = NewDevice("phone");
            _game.Await(back.FindPlayerAsync());
            Assert.Equal((guest, guest.Id), (back.Current, _server.Read(_game.Await(back.GetAsync())!).Uid));

            var there = NewDevice("phone", elsewhere);
            _game.Await(there.FindPlayerAsync());
            Assert.Equal(other, there.Current);
        }
    }

    [Fact]
    public void Who_logs_in_while_the_last_player_is_looked_for_stays()
    {
        var mira = _game.Await(NewDevice("tablet").SignUpAsync("mira@mill.example", "blue door"));
        _game.Await(NewDevice("phone").SignInAsGuestAsync());
        using var empty = new EmbeddedStore();
        var lost = NewDevice("phone", new EmbeddedHandler(_game.Clock, new EmbeddedAccounts(empty, _game.Clock)));
        _game.Await(lost.FindPlayerAsync());
        _game.Await(lost.SignInAsGuestAsync());

        var back = NewDevice("phone");
        _line.Faults.Delay = TimeSpan.FromSeconds(25);
        var late = back.FindPlayerAsync();
        _line.Faults.Delay = TimeSpan.Zero;
        _game.Await(back.SignInAsync("mira@mill.example", "blue door"));
        _game.Await(late);
        Assert.Equal(mira, back.Current);
    }

    [Fact]
    public void The_right_service_may_come_back_before_the_player_begins_anew()
    {
        var guest = _game.Await(NewDevice("phone").SignInAsGuestAsync());
        using var empty = new EmbeddedStore();
        var elsewhere = new EmbeddedAccounts(empty, _game.Clock);
        var isBack = false;
        var phone = NewDevice("phone", new Answers(request =>
            (isBack ? _server : elsewhere).Answer(request, request.Content!.ReadAsByteArrayAsync().Result)));
        _game.Await(phone.FindPlayerAsync());
        Assert.Null(phone.Current);

        isBack = true;
        _game.Await(phone.FindPlayerAsync());
        Assert.Equal(guest, phone.Current);
    }

    [Theory]
    [InlineData("{\"Id\":")]
    [InlineData("null")]
    [InlineData(null)]
    public void A_damaged_sign_in_is_taken_from_its_copy(string? content)
    {
        var guest = _game.Await(NewDevice("phone").SignInAsGuestAsync());
        var kept = File.ReadAllText(_folder.File("phone"));
        content ??= kept.Replace(guest.Id, guest.Id[1..] + "x");
        File.WriteAllText(_folder.File("phone"), content);

        var mended = NewDevice("phone");
        Assert.Equal((guest, true), (mended.Current, mended.HasMendedSignIn));
        Assert.Equal(kept, File.ReadAllText(_folder.File("phone")));

        File.WriteAllText(_folder.File("phone"), content);
        File.WriteAllText(_folder.File("copies/phone"), content);
        var lost = NewDevice("phone");
        Assert.Equal((null, true), (lost.Current, lost.HasLostSignIn));
        Assert.Equal(content, File.ReadAllText(_folder.File("phone") + ".damaged"));
    }

    [Theory]
    [InlineData(400, """{"error":{"code":400,"message":"INVALID_LOGIN_CREDENTIALS"}}""", AccountError.InvalidCredential)]
    [InlineData(400, """{"error":{"message":"API key not valid. Please pass a valid API key."}}""", AccountError.InvalidApiKey)]
    [InlineData(400, """{"error":{"message":"QUOTA_EXCEEDED : Exceeded quota for sign-ins."}}""", AccountError.QuotaExceeded)]
    [InlineData(403, """{"error":{"message":"Requests from this application are blocked."}}""", AccountError.AppNotAuthorized)]
    [InlineData(503, "<html>Busy</html>", AccountError.Failure)]
    [InlineData(200, "<html>Log in to this network</html>", AccountError.Failure)]
    [InlineData(200, "[]", AccountError.Failure)]
    public void Refusals_of_a_hosted_project_are_understood(int status, string body, AccountError why)
    {
        var host = new Answers(_ => Answer(status, body));

        Assert.Equal(why, Refused(() => NewDevice("phone", host).SignInAsync("mira@mill.example", "blue door")));
    }

    private static HttpResponseMessage Answer(int status, string body) => new((HttpStatusCode)status) { Content = new StringContent(body) };

    private AccountClient NewDevice(string name, HttpMessageHandler? line = null)
    {
        var addresses = new AccountAddresses(EmbeddedHandler.Address, EmbeddedHandler.Address, "", IsHosted: false);
        return new AccountClient(new HttpClient(line ?? _line), addresses, _game.Clock, _folder.File(name), _reports.Add);
    }

    private AccountError Refused(Func<Task> ask) => Assert.Throws<AccountException>(() => _game.Await(ask())).Error;
}
