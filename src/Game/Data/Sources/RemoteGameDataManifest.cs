using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Text.Json.Serialization;
using Velmoor.Engine.Json;

namespace Velmoor.Game.Data.Sources;

/// <summary>One published table.</summary>
public sealed record RemoteGameDataFile
{
    [JsonPropertyName("tableKey")]
    public string TableKey { get; init; } = "";

    [JsonPropertyName("path")]
    public string Path { get; init; } = "";

    [JsonPropertyName("sha256")]
    public string Sha256 { get; init; } = "";

    [JsonPropertyName("byteLength")]
    public int ByteLength { get; init; }

    /// <summary>What is wrong with the table's bytes, or null.</summary>
    public string? ValidateRemoteFileBytes(byte[]? bytes)
    {
        if (bytes is null or [])
            return "Download returned no bytes.";
        if (bytes.Length != ByteLength)
            return $"Expected byteLength {ByteLength}, got {bytes.Length}.";
        var computed = RemoteGameDataManifest.ComputeSha256(bytes);
        if (!computed.Equals(Sha256, StringComparison.OrdinalIgnoreCase))
            return $"Expected sha256 '{Sha256}', got '{computed}'.";
        return TableText.ValidateTableJson(TableKey, TableText.Decode(bytes));
    }
}

/// <summary>A published set of tables: what belongs to it, and how each file must look.</summary>
public sealed record RemoteGameDataManifest
{
    private const int HashLength = 64;

    [JsonPropertyName("schemaVersion")]
    public int SchemaVersion { get; init; }

    [JsonPropertyName("appVersion")]
    public string? AppVersion { get; init; }

    /// <summary>The hash over all tables, which also names the set.</summary>
    [JsonPropertyName("dataVersion")]
    public string DataVersion { get; init; } = "";

    [JsonPropertyName("generatedAtUtc")]
    public string GeneratedAtUtc { get; init; } = "";

    [JsonPropertyName("files")]
    public List<RemoteGameDataFile?>? Files { get; init; }

    /// <summary>The hash over all tables of a set.</summary>
    public static string ComputeDataVersion(IReadOnlyDictionary<string, string> tables)
    {
        var text = string.Join("\n\n", tables.OrderBy(table => table.Key, StringComparer.Ordinal).Select(table => $"{table.Key}\n{table.Value}"));
        return ComputeSha256(Encoding.UTF8.GetBytes(text));
    }

    public static string ComputeSha256(byte[] bytes) => Convert.ToHexStringLower(SHA256.HashData(bytes));

    /// <summary>Reads a manifest's text, and tells what is wrong with it; null for a good one.</summary>
    /// <exception cref="JsonException">The text can't be read at all.</exception>
    internal static string? Read(string text, string? expectedAppVersion, out RemoteGameDataManifest? manifest)
    {
        manifest = JsonFormat.Rows.Read<RemoteGameDataManifest>(text);
        return manifest is null ? "Manifest is null." : manifest.ValidateManifestForAppVersion(expectedAppVersion);
    }

    /// <summary>What is wrong with the manifest, or null.</summary>
    /// <param name="expectedAppVersion">The version of the game that it must be made for; blank takes any.</param>
    public string? ValidateManifestForAppVersion(string? expectedAppVersion = null)
    {
        if (SchemaVersion != 1)
            return $"Unsupported schemaVersion '{SchemaVersion}'.";
        string? appVersion = null;
        if (!string.IsNullOrWhiteSpace(AppVersion) && !Sources.AppVersion.TryNormalizeAppVersion(AppVersion, out appVersion))
            return "appVersion is invalid. " + Sources.AppVersion.InvalidMessage;
        if (!string.IsNullOrWhiteSpace(expectedAppVersion))
        {
            if (!Sources.AppVersion.TryNormalizeAppVersion(expectedAppVersion, out var expected))
                return Sources.AppVersion.InvalidMessage;
            if (appVersion != expected)
                return $"Manifest appVersion '{(appVersion is null ? "<missing>" : AppVersion)}' does not match expected '{expected}'.";
        }

        if (SafePath.FindSegmentFault(DataVersion) is { } fault)
            return "dataVersion is invalid. " + fault;
        if (!IsSha256Hex(DataVersion))
            return "dataVersion must be a 64-character SHA-256 hex value.";
        return FindFaultInFiles();
    }

    private string? FindFaultInFiles()
    {
        if (Files is null || !GameDataTableRegistry.CanBeComplete(Files.Count))
            return "files[] must contain the registered required tables.";

        var expected = GameDataTableRegistry.CreateCompatibleKeySet(Files.Select(file => file?.TableKey ?? ""));
        var keys = new HashSet<string>(StringComparer.OrdinalIgnoreCase);
        var paths = new HashSet<string>(StringComparer.OrdinalIgnoreCase);
        foreach (var (index, file) in Files.Index())
        {
            if (FindFaultIn(file, $"files[{index}]") is { } fault)
                return fault;
            if (!keys.Add(file!.TableKey))
                return $"Duplicate tableKey '{file.TableKey}'.";
            if (!expected.Remove(file.TableKey))
                return $"Unexpected tableKey '{file.TableKey}'.";
            if (!paths.Add(file.Path))
                return $"Duplicate path '{file.Path}'.";
            if (SafePath.FindFault(file.Path) is { } unsafePath)
                return $"files[{index}].path is invalid. {unsafePath}";
            var path = $"versions/{DataVersion}/{file.TableKey}.json";
            if (SafePath.Normalize(file.Path) != path)
                return $"files[{index}].path must be '{path}'.";
        }

        return expected.Count == 0 ? null : $"Manifest is missing table '{string.Join(", ", expected)}'.";
    }

    private static string? FindFaultIn(RemoteGameDataFile? file, string name)
    {
        if (file is null)
            return $"{name} is null.";
        if (string.IsNullOrWhiteSpace(file.TableKey))
            return $"{name}.tableKey is missing.";
        if (string.IsNullOrWhiteSpace(file.Path))
            return $"{name}.path is missing.";
        if (string.IsNullOrWhiteSpace(file.Sha256))
            return $"{name}.sha256 is missing.";
        if (!IsSha256Hex(file.Sha256))
            return $"{name}.sha256 is not a 64-character SHA-256 hex value.";
        return file.ByteLength < 1 ? $"{name}.byteLength is invalid." : null;
    }

    private static bool IsSha256Hex(string text) => text.Length == HashLength && text.All(char.IsAsciiHexDigit);
}
