/*
 * Runs a whole ServiceHost on the game's clock and checks what survives restarts, visits to other
 * accounts, missing storage and faulty files. Tests wait for its tasks through GameThread.Await
 * and dispose a host before a second one opens the same folder. Start passes Assert.Fail as the
 * complaint callback, so a test that expects trouble builds its own host.
 */
using Velmoor.Services.Accounts;
using Velmoor.Services.Database;

namespace Velmoor.Services.Tests;

public sealed class ServiceHostTests : IDisposable
{
    private readonly GameThread _game = new();
    private readonly TemporaryFolder _folder = new();

    public void Dispose()
    {
        _game.Dispose();
        _folder.Dispose();
    }

    [Fact]
    public void A_guest_finds_everything_again_after_a_restart()
    {
        using (var services = Start("phone"))
        {
            Assert.Equal(ServiceStatus.Available, _game.Await(services.StartAsync()));
            BeginSave(services, gold: 40);
            services.Analytics.SendDesign("began");
        }

        using var restarted = Start("phone");
        // Nobody signs in again: Accounts.Current must come back from the folder. The gold was
        // written as an int and is read as a long.
        Assert.Equal(40L, _game.Await(Gold(restarted.Database, restarted.Accounts.Current!).ReadAsync()).Value);
        Assert.Single(restarted.Reports.Lines);
        if (!OperatingSystem.IsWindows())
        {
            // Holds every mode bit except the owner's three: 0755 would leave 0055 and fail, while
            // 0700 leaves none. Windows has no such modes to read, hence the condition.
            const UnixFileMode others = ~(UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
            Assert.Equal(UnixFileMode.None, File.GetUnixFileMode(Path.Combine(_folder.File("phone"), "services")) & others);
        }
    }

    [Fact]
    public void A_guest_who_looks_into_another_account_is_still_at_home_in_their_own()
    {
        using var services = Start(folder: null);
        BeginSave(services, gold: 40);
        var guest = services.Accounts.Current!;
        // The visit has its own account and database, so the 7 written there leaves the guest's 40
        // alone.
        var visit = _game.Await(services.VisitAsync(accounts => accounts.SignUpAsync("mira@mill.example", "blue door")));
        _game.Await(Gold(visit.Database, visit.Account).SetValueAsync(7));
        Assert.Equal(40L, _game.Await(Gold(services.Database, guest).ReadAsync()).Value);

        // Stay turns services over to the visited account and hands back the guest's former
        // database, which can still read the 40. Through services.Database the guest's node is now
        // refused.
        var former = visit.Stay();
        Assert.Equal(7L, _game.Await(Gold(services.Database, services.Accounts.Current!).ReadAsync()).Value);
        Assert.Equal(40L, _game.Await(Gold(former, guest).ReadAsync()).Value);
        var closed = Gold(services.Database, guest).ReadAsync();
        Assert.Equal(DatabaseError.PermissionDenied, Assert.Throws<DatabaseException>(() => _game.Await(closed)).Error);
    }

    [Fact]
    public void The_game_starts_without_a_place_to_write()
    {
        File.WriteAllText(_folder.File("taken"), "");
        var reports = new List<string>();
        // The data folder is an ordinary file, so nothing can be stored in it, yet the host must
        // start and answer with errors. The list takes the complaints that Start would turn into
        // failures.
        using var services = new ServiceHost(new ServiceSettings(), _game.Clock, _folder.File("taken"), reports.Add);

        Assert.Equal(ServiceStatus.StoreUnavailable, _game.Await(services.StartAsync()));
        var refusal = Assert.Throws<AccountException>(() => _game.Await(services.Accounts.SignInAsGuestAsync()));
        Assert.Equal(AccountError.NetworkRequestFailed, refusal.Error);
        Assert.NotEmpty(reports);
    }

    [Fact]
    public void Texts_of_a_database_are_found_again_whatever_its_name_is()
    {
        using var services = new ServiceHost(new ServiceSettings { DatabaseUrl = "https://db.newmoor.example" }, _game.Clock, _folder.File("data"));
        Assert.True(services.FindText("unsent-a.json").TryWrite("play"));

        Assert.Equal("play", Assert.Single(services.FindTexts("unsent")).Read());
    }

    [Theory]
    [InlineData("{", "winter")]
    [InlineData("""{"ServerStatus":"open","Announcement":{"id":"spring"}}""", "winter")] // which would shut everybody out
    [InlineData("""{"ServerStatus":200,"Announcement":{"id":"spring"}}""", "spring")]
    public void A_slip_in_the_operators_file_changes_nothing(string text, string announcement)
    {
        // With a broken file and a fresh data folder, the built-in values must appear.
        Assert.Equal((200L, "welcome"), PlayOn("{")); // not even for a new player
        PlayOn("""{"ServerStatus":200,"Announcement":{"id":"winter"}}""");
        // Each PlayOn opens a new host on the same data folder, so the last good nodes carry over.
        // A status that is text refuses the whole file: its spring is dropped too and winter
        // stays.
        Assert.Equal((200L, announcement), PlayOn(text));

        (object?, object?) PlayOn(string text)
        {
            File.WriteAllText(_folder.File("services.json"), "{}");
            File.WriteAllText(_folder.File("database-nodes.json"), text);
            using var services = new ServiceHost(ServiceSettings.Read(_folder.File("services.json")), _game.Clock, _folder.File("data"));
            return (Read("ServerStatus"), Read("Announcement/id"));

            object? Read(string node) => _game.Await(services.Database.Root().Child(node).ReadAsync()).Value;
        }
    }

    /// <summary>
    /// Plain http passes for the loopback address but not for another host, accountsUrl needs
    /// databaseUrl beside it, and an unknown key is named.
    /// </summary>
    [Theory]
    [InlineData("{}", null)]
    [InlineData("\uFEFF{}", null)] // as some editors begin a file
    [InlineData("""{"databaseUrl":"http://127.0.0.1:9000"}""", null)]
    [InlineData("""{"databaseUrl":"http://project.example"}""", "https://")]
    [InlineData("""{"databaseUrl":"project.example"}""", "https://")]
    [InlineData("""{"accountsUrl":"https://project.example"}""", "databaseUrl")]
    [InlineData("""{"databaseAdress":""}""", "databaseAdress")]
    [InlineData("{", "services.json")]
    public void Mistakes_in_the_settings_are_named(string json, string? mistake)
    {
        File.WriteAllText(_folder.File("services.json"), json);

        var error = Record.Exception(() => ServiceSettings.Read(_folder.File("services.json")));

        // An expected mistake must throw, and a good file must not.
        Assert.Equal(mistake is null, error is null);
        Assert.Contains(mistake ?? "", error?.Message ?? "");
    }

    private ServiceHost Start(string? folder) =>
        new(new ServiceSettings(), _game.Clock, folder is null ? null : _folder.File(folder), Assert.Fail);

    /// <summary>
    /// Waits for the sign-in before writing, since the path holds the account's id.
    /// </summary>
    private void BeginSave(ServiceHost services, int gold)
    {
        var guest = _game.Await(services.Accounts.SignInAsGuestAsync());
        _game.Await(Gold(services.Database, guest).SetValueAsync(gold));
    }

    private static DatabaseReference Gold(IRealtimeDatabase database, Account player) => database.Root().Child($"users/{player.Id}/Gold");
}
