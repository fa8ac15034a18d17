namespace Velmoor.Desktop;

/// <summary>Tries out where the game is to write, before anything begins that would need it.</summary>
internal static class Places
{
    public static string DefaultDataFolder => Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), "Velmoor");

    /// <returns>One line that says which place can't be used, or null.</returns>
    public static string? FindFault(string? dataFolder, string? screenshot)
    {
        if (dataFolder is not null && Try(() => WriteInto(dataFolder)) is { } folderFault)
            return $"The game can't keep its data in {dataFolder}; --data names another folder. {folderFault}";
        if (screenshot is not null && Try(() => File.Open(screenshot, FileMode.OpenOrCreate, FileAccess.Write).Dispose()) is { } fileFault)
            return $"The picture can't be written to {screenshot}. {fileFault}";
        return null;
    }

    private static void WriteInto(string folder)
    {
        Directory.CreateDirectory(folder);
        File.Create(Path.Combine(folder, $"probe-{Guid.NewGuid():N}"), bufferSize: 1, FileOptions.DeleteOnClose).Dispose();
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
