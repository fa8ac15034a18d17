namespace Velmoor.Game.Data.Sources;

/// <summary>Paths that a host names must stay inside their folder.</summary>
internal static class SafePath
{
    public static string Normalize(string path) => path.Replace('\\', '/').TrimStart('/');

    /// <summary>What is wrong with a name that a folder or file shall get, or null.</summary>
    public static string? FindSegmentFault(string? name)
    {
        if (string.IsNullOrWhiteSpace(name))
            return "Value is empty.";
        name = name.Trim();
        return name is "." or ".." || name.IndexOfAny(['/', '\\', .. Path.GetInvalidFileNameChars()]) >= 0
            ? "Value must be one safe file-name segment."
            : null;
    }

    /// <summary>What is wrong with a path below a folder, or null.</summary>
    public static string? FindFault(string? path)
    {
        if (string.IsNullOrWhiteSpace(path))
            return "Path is empty.";
        path = Normalize(path);
        if (path.Split('/').Contains(".."))
            return "Path traversal is not allowed.";
        return Path.IsPathRooted(path) ? "Absolute paths are not allowed." : null;
    }
}
