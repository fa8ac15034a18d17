using System.Collections.Concurrent;
using System.Collections.Frozen;

namespace Velmoor.Engine.Assets;

/// <summary>
/// The files that designers own. Names match to the letter on every system. What was read stays in memory and is
/// shared by all games of the process.
/// </summary>
public static class Content
{
    private const string FolderKey = "Velmoor.Content";
    private const string SomeFile = "settings/services.json";

    [SharedByAllGames] private static readonly ConcurrentDictionary<string, byte[]?> Files = new(StringComparer.Ordinal);
    private static readonly Lazy<string> Folder = new(() => AppContext.GetData(FolderKey) as string ?? FindFolder());

    /// <summary>Their names as they are written. Some systems would also open a file whose name is wrong, and the others then fail.</summary>
    private static readonly Lazy<FrozenSet<string>> Names = new(() => Directory
        .EnumerateFiles(Root, "*", SearchOption.AllDirectories)
        .Select(file => Path.GetRelativePath(Root, file).Replace('\\', '/'))
        .ToFrozenSet(StringComparer.Ordinal));

    /// <summary>The folder itself, for tools and messages.</summary>
    public static string Root => Folder.Value;

    /// <summary>One line that says why there is nothing to read, or null.</summary>
    public static string? Lack =>
        File.Exists(Path.Combine(Root, SomeFile)) ? null : $"The game's content is missing: it belongs in {Root}";

    /// <summary>Reads another folder than the game's own. It must be said before anything is read.</summary>
    public static void Use(string folder) => AppContext.SetData(FolderKey, Path.GetFullPath(folder));

    public static string? Text(string path) => Bytes(path) is { } bytes ? System.Text.Encoding.UTF8.GetString(WithoutMark(bytes)) : null;

    public static byte[]? Bytes(string path) =>
        Files.GetOrAdd(path, static path => Names.Value.Contains(path) ? File.ReadAllBytes(Path.Combine(Root, path)) : null);

    /// <summary>The paths of all files with an ending below a folder, in a stable order. "" is the folder of all content.</summary>
    public static IReadOnlyList<string> List(string folder, string ending) => Names.Value
        .Where(path => path.StartsWith(folder.Length == 0 ? "" : folder + "/", StringComparison.Ordinal) && path.EndsWith(ending, StringComparison.Ordinal))
        .Order(StringComparer.Ordinal)
        .ToList();

    /// <summary>The names of those files, without folder and ending.</summary>
    public static IEnumerable<string> NamesIn(string folder, string ending) =>
        List(folder, ending).Select(file => Path.GetFileNameWithoutExtension(file));

    /// <summary>Beside the program, or in the checkout that it was built from.</summary>
    private static string FindFolder()
    {
        for (var folder = new DirectoryInfo(AppContext.BaseDirectory); folder is not null; folder = folder.Parent)
        {
            var content = Path.Combine(folder.FullName, "content");
            if (File.Exists(Path.Combine(content, SomeFile)))
                return content;
        }

        return Path.Combine(Path.GetDirectoryName(Environment.ProcessPath) ?? AppContext.BaseDirectory, "content");
    }

    private static ReadOnlySpan<byte> WithoutMark(byte[] bytes) =>
        bytes is [0xEF, 0xBB, 0xBF, ..] ? bytes.AsSpan(3) : bytes;
}
