using System.Runtime.InteropServices;
using Velmoor.Services;

namespace Velmoor.Game.Startup;

/// <summary>Tries out what a program of ours needs of its machine, before anything begins that would need it.</summary>
public static class Places
{
    public static string DefaultDataFolder => Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), "Velmoor");

    /// <summary>Most shells leave the ~ of <c>--data=~/games</c> as it is. Where it has become a folder of that name, that one stays in use.</summary>
    public static string FindHome(string folder) =>
        (folder == "~" || folder.StartsWith("~/", StringComparison.Ordinal)) && !Directory.Exists(folder)
            ? Environment.GetFolderPath(Environment.SpecialFolder.UserProfile) + folder[1..]
            : folder;

    /// <summary>On Linux .NET takes checksums and random numbers from OpenSSL, and ends the process where there is none.</summary>
    /// <returns>One line that says so, or null.</returns>
    public static string? FindLack() =>
        !OperatingSystem.IsLinux() || NativeLibrary.TryLoad("libssl.so.3", out _) || NativeLibrary.TryLoad("libssl.so.1.1", out _)
            ? null
            : "Velmoor needs OpenSSL, which this machine lacks; on Debian it is the package libssl3";

    /// <returns>One line that says which place can't be used, or null.</returns>
    public static string? FindFault(string? dataFolder, string? screenshot = null)
    {
        if (dataFolder is not null && Try(() => WriteInto(dataFolder)) is { } folderFault)
            return $"The game can't keep its data in {dataFolder}. {FolderOwner.FindWayBack(dataFolder) ?? $"--data names another folder. {folderFault}"}";
        if (screenshot is not null && Try(() => File.Open(screenshot, FileMode.OpenOrCreate, FileAccess.Write).Dispose()) is { } fileFault)
            return $"The picture can't be written to {screenshot}. {fileFault}";
        return null;
    }

    /// <summary>What else lies in the folder is somebody else's: it may be closed to the game, or a link to anywhere.</summary>
    private static void WriteInto(string folder)
    {
        Directory.CreateDirectory(folder);
        string[] own = ["", "services", "services/copies"];
        foreach (var place in own.Select(name => Path.Combine(folder, name)).Where(Directory.Exists))
            File.Create(Path.Combine(place, $"probe-{Guid.NewGuid():N}"), bufferSize: 1, FileOptions.DeleteOnClose).Dispose();
    }

    private static string? Try(Action write)
    {
        try
        {
            write();
            return null;
        }
        catch (Exception refusal) when (refusal is IOException or UnauthorizedAccessException or ArgumentException or NotSupportedException)
        {
            return refusal.Message;
        }
    }
}
