using System.Text.Json;

namespace Velmoor.Game.Data.Sources;

/// <summary>
/// Published sets of tables on the player's disk, a folder each. A set is used only when every file is as its manifest
/// says; what is being fetched lies apart until it is whole.
/// </summary>
internal sealed class RemoteGameDataCache(string root)
{
    private const string ManifestName = "manifest.json";

    private readonly string _pointer = Path.Combine(root, "active-version.txt");

    /// <summary>The set that was used last, or null.</summary>
    public string? ReadActiveVersion() => File.Exists(_pointer) ? File.ReadAllText(_pointer).Trim() : null;

    public void WriteActiveVersionPointer(string dataVersion)
    {
        var next = _pointer + ".tmp";
        Directory.CreateDirectory(root);
        try
        {
            File.WriteAllText(next, dataVersion);
            File.Move(next, _pointer, overwrite: true);
        }
        finally
        {
            File.Delete(next);
        }
    }

    public string FolderOf(string dataVersion) => Path.Combine(root, "versions", dataVersion);

    public string CreateStagingFolder() => Directory.CreateDirectory(Path.Combine(root, "staging", Guid.NewGuid().ToString("N"))).FullName;

    /// <summary>Puts a whole set in its place.</summary>
    public void Adopt(string stagingFolder, string dataVersion)
    {
        var folder = FolderOf(dataVersion);
        if (Directory.Exists(folder))
            Directory.Delete(folder, recursive: true);
        Directory.CreateDirectory(Path.GetDirectoryName(folder)!);
        Directory.Move(stagingFolder, folder);
    }

    public static void WriteManifest(string folder, string text) => File.WriteAllText(Path.Combine(folder, ManifestName), text);
    public static void WriteTable(string folder, string tableKey, byte[] bytes) => File.WriteAllBytes(FileOf(folder, tableKey), bytes);

    /// <summary>What is wrong with a set's manifest, or null.</summary>
    public static string? TryReadManifest(string folder, string? expectedAppVersion, out RemoteGameDataManifest? manifest)
    {
        manifest = null;
        var file = Path.Combine(folder, ManifestName);
        if (!File.Exists(file))
            return $"Missing manifest file at '{file}'.";
        try
        {
            return RemoteGameDataManifest.Read(File.ReadAllText(file), expectedAppVersion, out manifest);
        }
        catch (JsonException damage)
        {
            return damage.Message;
        }
    }

    /// <summary>What is wrong with a set, or null and its tables.</summary>
    public static string? TryLoadVersionCacheIntoMemory(string folder, RemoteGameDataManifest manifest, out Dictionary<string, string> tables)
    {
        tables = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase);
        if (!Directory.Exists(folder))
            return $"Version directory '{folder}' does not exist.";
        foreach (var entry in manifest.Files!.OfType<RemoteGameDataFile>())
        {
            var file = FileOf(folder, entry.TableKey);
            if (!File.Exists(file))
                return $"Missing cached file '{file}' for table '{entry.TableKey}'.";
            var bytes = File.ReadAllBytes(file);
            if (entry.ValidateRemoteFileBytes(bytes) is { } fault)
                return $"Cached file '{file}' for table '{entry.TableKey}' is invalid. {fault}";
            tables[entry.TableKey] = TableText.Decode(bytes);
        }

        var computed = RemoteGameDataManifest.ComputeDataVersion(tables);
        return computed.Equals(manifest.DataVersion, StringComparison.OrdinalIgnoreCase)
            ? null
            : $"Cached files compute to dataVersion '{computed}', expected '{manifest.DataVersion}'.";
    }

    private static string FileOf(string folder, string tableKey) => Path.Combine(folder, tableKey + ".json");
}
