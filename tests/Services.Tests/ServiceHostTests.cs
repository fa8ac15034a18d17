using Velmoor.Services.Accounts;
using Velmoor.Services.Database;

namespace Velmoor.Services.Tests;

public sealed class ServiceHostTests : IDisposable
{
    private const string Guid = "6f1c2c1e-53d4-4a0e-9a39-1f9a0e6d2b77";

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
        Assert.Equal(40L, _game.Await(restarted.Database.Root().Child($"users/{Guid}/Gold").ReadAsync()).Value);
        Assert.Single(restarted.Reports.Lines);
        if (!OperatingSystem.IsWindows())
        {
            const UnixFileMode others = ~(UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
            Assert.Equal(UnixFileMode.None, File.GetUnixFileMode(Path.Combine(_folder.File("phone"), "services")) & others);
        }
    }

    [Fact]
    public void A_guest_who_signs_in_to_an_account_hands_their_save_over()
    {
        using var services = Start(folder: null);
        var friend = _game.Await(services.Accounts.SignUpAsync("mira@mill.example", "blue door"));
        _game.Await(services.Accounts.SignInAsGuestAsync());
        BeginSave(services, gold: 40);

        var visit = _game.Await(services.VisitAsync("mira@mill.example", "blue door"));
        Assert.False(_game.Await(visit.Database.Root().Child($"users/{friend.Id}").ReadAsync()).Exists);
        _game.Await(services.Database.Root().Child($"accountOwners/{Guid}").SetValueAsync(friend.Id));
        var gold = services.Database.Root().Child($"users/{Guid}/Gold");
        Assert.Equal(DatabaseError.PermissionDenied, Assert.Throws<DatabaseException>(() => _game.Await(gold.ReadAsync())).Error);

        visit.Stay();
        Assert.Equal(40L, _game.Await(gold.ReadAsync()).Value);
    }

    [Fact]
    public void The_game_starts_without_a_place_to_write()
    {
        File.WriteAllText(_folder.File("taken"), "");
        var reports = new List<string>();
        using var services = new ServiceHost(new ServiceSettings(), _game.Clock, _folder.File("taken"), reports.Add);

        Assert.Equal(ServiceStatus.StoreUnavailable, _game.Await(services.StartAsync()));
        var refusal = Assert.Throws<AccountException>(() => _game.Await(services.Accounts.SignInAsGuestAsync()));
        Assert.Equal(AccountError.NetworkRequestFailed, refusal.Error);
        Assert.NotEmpty(reports);
    }

    [Theory]
    [InlineData("{}", null)]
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

        Assert.Equal(mistake == null, error == null);
        Assert.Contains(mistake ?? "", error?.Message ?? "");
    }

    private ServiceHost Start(string? folder) =>
        new(new ServiceSettings(), _game.Clock, folder == null ? null : _folder.File(folder), Assert.Fail);

    private void BeginSave(ServiceHost services, int gold)
    {
        var guest = _game.Await(services.Accounts.SignInAsGuestAsync());
        var root = services.Database.Root();
        _game.Await(root.Child($"accountOwners/{Guid}").SetValueAsync(guest.Id));
        _game.Await(root.Child($"users/{Guid}").SetRawJsonAsync($$"""{"Gold":{{gold}}}"""));
    }
}
