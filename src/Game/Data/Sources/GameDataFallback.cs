using System.Diagnostics.CodeAnalysis;
using System.IO.Compression;
using System.Text.Json;
using System.Text.Json.Serialization;
using Velmoor.Engine.Assets;
using Velmoor.Engine.Json;

namespace Velmoor.Game.Data.Sources;

/// <summary>One table of the bundle.</summary>
public sealed record GameDataFallbackEntry
{
    [JsonPropertyName("tableKey")]
    public string TableKey { get; init; } = "";

    [JsonPropertyName("text")]
    public string Text { get; init; } = "";
}

/// <summary>A complete set of tables in one file, plain or packed, for a game whose tables come from elsewhere.</summary>
public sealed record GameDataFallbackBundle
{
    [JsonPropertyName("schemaVersion")]
    public string SchemaVersion { get; init; } = "";

    [JsonPropertyName("dataVersion")]
    public string DataVersion { get; init; } = "";

    [JsonPropertyName("files")]
    public List<GameDataFallbackEntry?> Files { get; init => field = value ?? []; } = [];
}

/// <summary>Reads the bundle that stands behind published tables.</summary>
public static class GameDataFallback
{
    public const string DefaultResourceName = "GameDataFallback";

    /// <summary>Reads a bundle, whole or not at all.</summary>
    public static bool TryDecode(byte[]? bytes, [NotNullWhen(true)] out GameDataFallbackBundle? bundle, out string error)
    {
        bundle = null;
        error = "Fallback bundle is empty.";
        if (bytes is null or [])
            return false;

        try
        {
            var read = JsonFormat.Rows.Read<GameDataFallbackBundle>(TableText.Decode(IsGzip(bytes) ? Decompress(bytes) : bytes));
            error = FindFault(read) ?? "";
            bundle = error.Length == 0 ? read : null;
        }
        catch (Exception exception) when (exception is JsonException or InvalidDataException)
        {
            error = exception.Message;
        }

        return bundle is not null;
    }

    /// <summary>One table of the bundle with this name.</summary>
    public static bool TryLoadTable(string? tableKey, [NotNullWhen(true)] out string? text, string resourceName = DefaultResourceName)
    {
        text = null;
        if (!string.IsNullOrWhiteSpace(tableKey) && TryDecode(Assets.Load<byte[]>(resourceName), out var bundle, out _))
        {
            var key = GameDataTableRegistry.CanonicalTableKey(tableKey);
            text = bundle.Files.Find(entry =>
                string.Equals(GameDataTableRegistry.CanonicalTableKey(entry!.TableKey), key, StringComparison.OrdinalIgnoreCase))?.Text;
        }

        return text is not null;
    }

    public static byte[] Decompress(byte[] bytes)
    {
        using var packed = new GZipStream(new MemoryStream(bytes), CompressionMode.Decompress);
        using var plain = new MemoryStream();
        packed.CopyTo(plain);
        return plain.ToArray();
    }

    public static bool IsGzip(byte[] bytes) => bytes is [0x1F, 0x8B, ..];

    private static string? FindFault(GameDataFallbackBundle? bundle)
    {
        if (bundle is null || !GameDataTableRegistry.CanBeComplete(bundle.Files.Count))
            return "Fallback bundle must contain the registered required files.";

        var expected = GameDataTableRegistry.CreateCompatibleKeySet(bundle.Files.Select(entry => entry?.TableKey ?? ""));
        foreach (var (index, entry) in bundle.Files.Index())
        {
            if (string.IsNullOrWhiteSpace(entry?.TableKey) || !expected.Remove(entry.TableKey))
                return $"Fallback entry at index {index} has an unexpected or duplicate tableKey.";
            if (!GameDataTableRegistry.TryValidateTableJson(entry.TableKey, entry.Text, out _))
                return $"Fallback entry '{entry.TableKey}' cannot be deserialized to its runtime row type.";
        }

        return expected.Count == 0 ? null : "Fallback bundle is missing required tables.";
    }
}
