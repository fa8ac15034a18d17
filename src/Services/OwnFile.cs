namespace Velmoor.Services;

/// <summary>Small files in the player's data folder: only their owner can read them, and they are there whole or not at all.</summary>
internal static class OwnFile
{
    /// <param name="isPrecious">Waits until it would outlive a power cut, which takes longer than a frame.</param>
    public static void Write(string path, ReadOnlySpan<byte> content, bool isPrecious = false)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) // there the user's own folder is closed to others
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;

        var fresh = path + ".new";
        File.Delete(fresh); // the mode counts only for a file that is made here
        using (var file = new FileStream(fresh, options))
        {
            file.Write(content);
            file.Flush(isPrecious);
        }

        File.Move(fresh, path, overwrite: true);
    }
}
