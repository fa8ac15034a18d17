using System.Diagnostics;

namespace Velmoor.Desktop.Tests;

/// <summary>Somebody who runs a database, with nothing but the program and an editor.</summary>
public sealed class OperatorTests : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("velmoor-operator");

    public void Dispose() => _folder.Delete(recursive: true);

    [Fact]
    public async Task What_is_saved_is_published_while_the_database_runs_and_a_mistake_changes_nothing()
    {
        var (port, content) = (Random.Shared.Next(20_000, 32_000), _folder.CreateSubdirectory("content"));
        ContentCheckTests.CopyContent(content);
        string[] options = ["--serve", $"{port}", "--data", Path.Combine(_folder.FullName, "data"), "--content", content.FullName];
        using var server = Process.Start(new ProcessStartInfo("dotnet", [CommandLineTests.Program, .. options]) { RedirectStandardOutput = true })!;
        try
        {
            Assert.StartsWith("Published: ServerStatus, GameVersion, ", await server.StandardOutput.ReadLineAsync());
            Assert.StartsWith("Open to games on this machine", await server.StandardOutput.ReadLineAsync());

            // A version that nobody has yet is a required update.
            Assert.Equal("Published: ServerStatus, GameVersion", await SaveAsync(("\"ServerStatus\": 200", "\"ServerStatus\": 1999999999999"), ("1.0.0", "99.0.0")));
            Assert.Equal("Nothing was published", await SaveAsync(("1999999999999", "\"open\""), ("welcome", "news")));

            using var http = new HttpClient();
            Assert.Equal("1999999999999", await http.GetStringAsync($"http://127.0.0.1:{port}/ServerStatus.json"));
        }
        finally
        {
            server.Kill();
            await server.WaitForExitAsync();
        }

        async Task<string?> SaveAsync(params (string Before, string After)[] edits)
        {
            var file = Path.Combine(content.FullName, "settings/database-nodes.json");
            await File.WriteAllTextAsync(file, edits.Aggregate(await File.ReadAllTextAsync(file), (text, edit) => text.Replace(edit.Before, edit.After)));
            return await server.StandardOutput.ReadLineAsync();
        }
    }
}
