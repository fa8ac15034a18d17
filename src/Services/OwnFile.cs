namespace Velmoor.Services;

/// <summary>Small files in the player's data folder, which only their owner can read.</summary>
internal static class OwnFile
{
    /// <summary>Ends the name of a file that is being written. A kill in the middle leaves it there.</summary>
    public const string Unfinished = ".new";

    /// <summary>Where a file of the services lies; null when the game keeps everything in memory.</summary>
    public static string? In(string? dataFolder, string name) => dataFolder is null ? null : Path.Combine(dataFolder, "services", name);

    /// <summary>Where a second copy of a file lies, in a folder of its own.</summary>
    public static string CopyOf(string path) => Path.Combine(Path.GetDirectoryName(Path.GetFullPath(path))!, "copies", Path.GetFileName(path));

    /// <summary>The file is there whole or not at all.</summary>
    /// <param name="isPrecious">Waits until it would outlive a power cut, which takes longer than a frame.</param>
    public static void Write(string path, ReadOnlySpan<byte> content, bool isPrecious = false)
    {
        MakeFolderOf(path);
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;

        var fresh = path + Unfinished;
        File.Delete(fresh); // the mode counts only for a file that is made here
        try
        {
            using (var file = new FileStream(fresh, options))
            {
                file.Write(content);
                file.Flush(isPrecious);
            }

            File.Move(fresh, path, overwrite: true);
        }
        catch
        {
            File.Delete(fresh); // on a full disk, half of it would stay
            throw;
        }
    }

    public static void MakeFolderOf(string path)
    {
        var folder = Path.GetDirectoryName(Path.GetFullPath(path))!;
        if (Directory.Exists(folder))
            return;

        MakeFolderOf(folder); // by itself, or it would be open to others
        if (OperatingSystem.IsWindows()) // the user's own folders are closed to others there
            Directory.CreateDirectory(folder);
        else
            Directory.CreateDirectory(folder, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
    }
}
