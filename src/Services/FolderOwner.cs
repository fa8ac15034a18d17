using System.Diagnostics;

namespace Velmoor.Services;

/// <summary>A single start with sudo gives the data folder to root, who shuts the player out.</summary>
public static class FolderOwner
{
    /// <summary>Says whose a data folder is and how the player gets it back; null where that isn't what is wrong.</summary>
    public static string? FindWayBack(string folder)
    {
        folder = Path.GetFullPath(folder);
        var services = Path.Combine(folder, "services"); // without it the folder isn't the game's own, and stays whose it is
        if (OperatingSystem.IsWindows() || !Directory.Exists(services) || FindOwner(services) is var owner && owner == Environment.UserName)
            return null;
        return $"It belongs to {owner}, perhaps since a start with sudo. This gives it back: "
            + $"sudo chown -R {Environment.UserName} '{folder.Replace("'", @"'\''")}'";
    }

    private static string FindOwner(string folder)
    {
        using var list = Process.Start(new ProcessStartInfo("ls", ["-ld", folder]) { RedirectStandardOutput = true })!;
        return list.StandardOutput.ReadToEnd().Split(' ', StringSplitOptions.RemoveEmptyEntries)[2]; // after rights and links
    }
}
