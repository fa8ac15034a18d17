using System.Diagnostics.CodeAnalysis;
using System.Text.Json;
using Velmoor.Engine.Assets;

namespace Velmoor.Game.Data.Sources;

/// <summary>
/// Tables that are published apart from the game. Sets are checked file by file and kept on the player's disk; whatever
/// goes wrong, the last good set stays in use, and behind it a <see cref="GameDataFallbackBundle"/>, if the game ships with one.
/// </summary>
public sealed class RemoteGameDataSource : IGameDataSource
{
    private const int RequestTimeoutSeconds = 30;

    private readonly Uri? _manifest;
    private readonly string? _appVersion;
    private readonly string _fallback;
    private readonly RemoteGameDataCache _cache;
    private readonly Func<Uri, Task<byte[]?>> _download;

    private Dictionary<string, string> _tables = new(StringComparer.OrdinalIgnoreCase);
    private Dictionary<string, string>? _fallbackTables;

    /// <summary>The set in use, or null.</summary>
    public string? ActiveDataVersion { get; private set; }

    /// <param name="manifest">Null skips the refresh.</param>
    /// <param name="cacheFolder">Where sets are kept; without it in the player's data folder.</param>
    /// <param name="download">Gives null when an address does not answer.</param>
    /// <param name="expectedAppVersion">Only sets made for this version of the game count.</param>
    public RemoteGameDataSource(
        Uri? manifest,
        string fallbackResourceName = GameDataFallback.DefaultResourceName,
        string? cacheFolder = null,
        Func<Uri, Task<byte[]?>>? download = null,
        string? expectedAppVersion = null)
    {
        if (!string.IsNullOrWhiteSpace(expectedAppVersion) && !AppVersion.TryNormalizeAppVersion(expectedAppVersion, out _appVersion))
            throw new ArgumentException(AppVersion.InvalidMessage, nameof(expectedAppVersion));

        _manifest = manifest;
        _fallback = fallbackResourceName;
        _download = download ?? DownloadBytesFromNetworkAsync;
        _cache = new RemoteGameDataCache(ResolveAppVersionCacheRoot(cacheFolder ?? InDataFolder("RemoteGameData"), _appVersion));
    }

    /// <summary>Takes up the last good set and looks for a newer one. It never fails.</summary>
    public async Task PrepareAsync()
    {
        try
        {
            LoadActiveSet();
            await TryRefreshRemoteAsync();
        }
        catch (Exception exception)
        {
            Log.Error($"[RemoteGameData] Prepare failed. Falling back to the last verified cache or bundled fallback. {exception}");
        }
    }

    public bool TryGetText(string? tableKey, [NotNullWhen(true)] out string? text)
    {
        text = null;
        if (string.IsNullOrWhiteSpace(tableKey))
            return false;
        text = Find(_tables, tableKey) ?? Find(_fallbackTables ??= LoadFallback(), tableKey);
        return text is not null;
    }

    /// <summary>Files are addressed from the root of the host, not from the folder of the manifest.</summary>
    internal static Uri ResolveRemoteFileUrl(Uri manifestUrl, string path) => manifestUrl.IsAbsoluteUri
        ? new Uri(manifestUrl, "/" + SafePath.Normalize(path))
        : throw new ArgumentException("Manifest URL must be absolute.", nameof(manifestUrl));

    /// <summary>A game without a data folder uses the machine's temporary one.</summary>
    internal static string InDataFolder(string name) => Path.Combine(GameHost.Current.Options.DataFolder ?? Path.GetTempPath(), name);

    private static string ResolveAppVersionCacheRoot(string root, string? appVersion) =>
        appVersion is null ? root : Path.Combine(root, "app-versions", appVersion);

    /// <summary>Older sets have another name for the equipment table.</summary>
    private static string? Find(Dictionary<string, string> tables, string tableKey) => tables.GetValueOrDefault(tableKey)
        ?? (tableKey.Equals("EquipmentData", StringComparison.OrdinalIgnoreCase) ? tables.GetValueOrDefault("UniqueEquipmentData") : null);

    private void LoadActiveSet()
    {
        ApplyActiveVersion([], null);
        if (_cache.ReadActiveVersion() is not { } version)
            return;
        if (SafePath.FindSegmentFault(version) is not null)
        {
            Log.Warning("[RemoteGameData] Active version pointer is empty. Ignoring cached remote game data.");
            return;
        }

        var folder = _cache.FolderOf(version);
        if (RemoteGameDataCache.TryReadManifest(folder, _appVersion, out var manifest) is { } unread)
            Log.Warning($"[RemoteGameData] Failed to read active manifest for version '{version}'. {unread}");
        else if (RemoteGameDataCache.TryLoadVersionCacheIntoMemory(folder, manifest!, out var tables) is { } fault)
            Log.Warning($"[RemoteGameData] Failed to validate active cache for version '{version}'. {fault}");
        else
            ApplyActiveVersion(tables, manifest!.DataVersion);
    }

    private async Task TryRefreshRemoteAsync()
    {
        if (_manifest is null)
        {
            Log.Warning("[RemoteGameData] Manifest URL is empty. Skipping remote refresh.");
            return;
        }

        if (await _download(_manifest) is not { Length: > 0 } bytes || ReadManifest(TableText.Decode(bytes)) is not { } manifest)
            return;
        if (manifest.DataVersion.Equals(ActiveDataVersion, StringComparison.OrdinalIgnoreCase) && _tables.Count == manifest.Files!.Count)
            return;

        var folder = _cache.FolderOf(manifest.DataVersion);
        if (RemoteGameDataCache.TryLoadVersionCacheIntoMemory(folder, manifest, out var tables) is { } fault)
        {
            Log.Warning($"[RemoteGameData] Cached version '{manifest.DataVersion}' was not reusable. {fault}");
            if (await FetchAsync(manifest, TableText.Decode(bytes)) is not { } fetched)
                return;
            tables = fetched;
        }

        _cache.WriteActiveVersionPointer(manifest.DataVersion);
        ApplyActiveVersion(tables, manifest.DataVersion);
    }

    private RemoteGameDataManifest? ReadManifest(string text)
    {
        try
        {
            if (RemoteGameDataManifest.Read(text, _appVersion, out var manifest) is not { } fault)
                return manifest;
            Log.Error($"[RemoteGameData] Remote manifest from '{_manifest}' is invalid. {fault}");
        }
        catch (JsonException damage)
        {
            Log.Error($"[RemoteGameData] Failed to parse remote manifest from '{_manifest}'. {damage.Message}");
        }

        return null;
    }

    /// <summary>Fetches a whole set, or nothing.</summary>
    private async Task<Dictionary<string, string>?> FetchAsync(RemoteGameDataManifest manifest, string manifestText)
    {
        var folder = _cache.CreateStagingFolder();
        try
        {
            foreach (var file in manifest.Files!.OfType<RemoteGameDataFile>())
            {
                var address = ResolveRemoteFileUrl(_manifest!, file.Path);
                var bytes = await _download(address);
                if (file.ValidateRemoteFileBytes(bytes) is { } wrong)
                {
                    Log.Error($"[RemoteGameData] Validation failed for table '{file.TableKey}' from '{address}'. {wrong}");
                    return null;
                }

                RemoteGameDataCache.WriteTable(folder, file.TableKey, bytes!);
            }

            RemoteGameDataCache.WriteManifest(folder, manifestText);
            if (RemoteGameDataCache.TryLoadVersionCacheIntoMemory(folder, manifest, out var tables) is { } fault)
            {
                Log.Error($"[RemoteGameData] Staged version '{manifest.DataVersion}' did not re-validate after download. {fault}");
                return null;
            }

            _cache.Adopt(folder, manifest.DataVersion);
            return tables;
        }
        finally
        {
            if (Directory.Exists(folder))
                Directory.Delete(folder, recursive: true);
        }
    }

    private void ApplyActiveVersion(Dictionary<string, string> tables, string? dataVersion)
    {
        _tables = tables;
        ActiveDataVersion = dataVersion;
    }

    private Dictionary<string, string> LoadFallback()
    {
        var tables = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase);
        if (string.IsNullOrWhiteSpace(_fallback))
        {
            Log.Error("[RemoteGameData] Bundled fallback is disabled for this environment. A verified remote cache is required.");
        }
        else if (Assets.Load<byte[]>(_fallback) is { Length: > 0 } bytes)
        {
            if (GameDataFallback.TryDecode(bytes, out var bundle, out var error))
                tables = bundle.Files.ToDictionary(entry => entry!.TableKey, entry => entry!.Text, StringComparer.OrdinalIgnoreCase);
            else
                Log.Error($"[RemoteGameData] Failed to parse bundled fallback '{_fallback}'. {error}");
        }

        return tables;
    }

    private static async Task<byte[]?> DownloadBytesFromNetworkAsync(Uri address)
    {
        try
        {
            using var http = new HttpClient { Timeout = TimeSpan.FromSeconds(RequestTimeoutSeconds) };
            return await http.GetByteArrayAsync(address);
        }
        catch (Exception network) when (network is HttpRequestException or OperationCanceledException)
        {
            Log.Warning($"[RemoteGameData] Request failed for '{address}'. {network.Message}");
        }
        catch (Exception unusable) when (unusable is InvalidOperationException or NotSupportedException)
        {
            Log.Warning($"[RemoteGameData] Request exception for '{address}'. {unusable.Message}");
        }

        return null;
    }
}
