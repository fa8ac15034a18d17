using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Velmoor.Desktop.Tests;

/// <summary>What a friend gets.</summary>
public sealed class PublishedFolderTests : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("velmoor-published");

    public void Dispose() => _folder.Delete(recursive: true);

    [Fact(Explicit = true)] // a minute of building: for changes to what is published
    public void It_shows_little_but_the_program_which_starts()
    {
        var project = CommandLineTests.Program.Split("/bin/")[0];
        Run("dotnet", "publish", project, "-r", RuntimeInformation.RuntimeIdentifier, "-o", _folder.FullName);

        var program = OperatingSystem.IsWindows() ? "Velmoor.exe" : "Velmoor";
        var names = _folder.EnumerateFileSystemInfos().Select(item => item.Name).Order(StringComparer.OrdinalIgnoreCase);
        Assert.Equal(["content", "lib", "licences.txt", "operators.md", program], names);
        Assert.Equal("All content is in order", Run(Path.Combine(_folder.FullName, program), "--check").TrimEnd());
    }

    private static string Run(string program, params string[] arguments)
    {
        using var process = Process.Start(new ProcessStartInfo(program, arguments) { RedirectStandardOutput = true })!;
        var output = process.StandardOutput.ReadToEnd();
        process.WaitForExit();
        Assert.Equal(0, process.ExitCode);
        return output;
    }
}
