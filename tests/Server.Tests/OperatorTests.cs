using Velmoor.Services;
using Velmoor.Tests;

namespace Velmoor.Server.Tests;

/// <summary>Somebody who runs a database, with nothing but the program and an editor.</summary>
public sealed class OperatorTests : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("velmoor-operator");

    public void Dispose() => _folder.Delete(recursive: true);

    [Fact]
    public async Task What_is_saved_is_published_while_the_database_runs_and_a_mistake_changes_nothing()
    {
        var content = _folder.CreateSubdirectory("content");
        ContentCopy.Make(content);
        using var server = new ServerProgram(_folder.CreateSubdirectory("data"), "--content", content.FullName);

        Assert.StartsWith("Version 1.", await server.Log.ReadLineAsync());
        Assert.StartsWith("Published: ServerStatus, GameVersion, ", await server.Log.ReadLineAsync());
        await server.UntilOpenAsync();

        // A version that nobody has yet is a required update.
        Assert.Equal("Published: ServerStatus, GameVersion", await SaveAsync(("\"ServerStatus\": 200", "\"ServerStatus\": 1999999999999"), ("1.0.0", "99.0.0")));
        Assert.Equal("Nothing was published", await SaveAsync(("1999999999999", "\"open\""), ("welcome", "news")));

        Assert.Equal("Published: nothing new", await SaveAsync(("\"open\"", "1999999999999"), ("news", "welcome")));

        using var http = new HttpClient();
        Assert.Equal("1999999999999", await http.GetStringAsync(new Uri(server.Address, "ServerStatus.json")));

        async Task<string?> SaveAsync(params (string Before, string After)[] edits)
        {
            var file = Path.Combine(content.FullName, "settings/database-nodes.json");
            await File.WriteAllTextAsync(file, edits.Aggregate(await File.ReadAllTextAsync(file), (text, edit) => text.Replace(edit.Before, edit.After)));
            return await server.Log.ReadLineAsync();
        }
    }

    [Fact]
    public async Task The_log_says_whether_a_folder_has_players_also_when_the_disk_has_lost_their_file()
    {
        var data = _folder.CreateSubdirectory("data");
        using (var server = new ServerProgram(data))
        {
            Assert.Contains("A new database, without players, began in", await server.UntilOpenAsync());
            using var game = new ServiceHost(new ServiceSettings { DatabaseUrl = server.Address.AbsoluteUri }, TimeProvider.System);
            var player = await game.Accounts.SignInAsGuestAsync();
            await game.Database.Root().Child($"users/{player.Id}/PlayerSave/Level").SetValueAsync(1);
        }

        File.Delete(Path.Combine(data.FullName, "services/services.db"));
        using var again = new ServerProgram(data);
        Assert.Contains("The players' accounts lie in", await again.UntilOpenAsync());
    }
}
