using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Velmoor.Desktop.Tests;

/// <summary>What a friend gets, and who runs a database for others.</summary>
public sealed class PublishedFolderTests : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("velmoor-published");

    public void Dispose() => _folder.Delete(recursive: true);

    [Theory(Explicit = true)] // a minute of building: for changes to what is published
    [InlineData("Desktop", "content, lib, licences.txt, Velmoor", "--check", "All content is in order")]
    [InlineData("Server", "content, lib, licences.txt, operators.md, VelmoorServer", "--help", "Description:")]
    public void It_shows_little_but_the_program_which_starts(string project, string names, string option, string told)
    {
        var source = Path.GetFullPath($"../../../../../{project}", CommandLineTests.Program);
        File.Create(Path.Combine(_folder.FullName, "licences.txt")).Dispose(); // a full disk has cut off the last publish
        Run("dotnet", "publish", source, "-r", RuntimeInformation.RuntimeIdentifier, "-o", _folder.FullName);

        var shown = _folder.EnumerateFileSystemInfos().OrderBy(item => item.Name, StringComparer.OrdinalIgnoreCase).ToList();
        Assert.Equal(names, string.Join(", ", shown.Select(item => item.Name.Replace(".exe", ""))));
        Assert.DoesNotContain(_folder.EnumerateFiles("*", SearchOption.AllDirectories), file => file.Length == 0);
        Assert.StartsWith(told, Run(shown[^1].FullName, option));
        Assert.Equal(project == "Server", File.Exists(Path.Combine(_folder.FullName, "lib/Microsoft.AspNetCore.dll"))); // 27 MB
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
