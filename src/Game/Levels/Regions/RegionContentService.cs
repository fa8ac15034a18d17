/*
 * Works out which content region an area needs, has it fetched, and loads the area's template by
 * address. EnsureAreaReadyAsync and Prefetch both lead to EnsureRegionReadyAsync, which hands a
 * region that has a definition to a RegionFetch: the first with a download view, the second
 * unseen. LoadAreaTemplateAsync does not check the region itself, so the region has to be made
 * ready before it is called. Definitions are read from the settings files at the first lookup and
 * kept for later ones.
 */
using Velmoor.Engine.Assets;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Startup;

namespace Velmoor.Game.Levels.Regions;

/// <summary>Makes sure that an area's region is on this device, and loads the area's template from it.</summary>
public static class RegionContentService
{
    /// <summary>The region that comes with the game itself. It needs no definition.</summary>
    public const string CoreRegionKey = "core_install";

    public const string DownloadViewAddress = "RegionContentDownloadView";
    public const string DefinitionsResourcesPath = "RegionContentDefinitions";

    /// <summary>
    /// Filled by FindDefinition at a thread's first lookup and not read again on that thread, so
    /// files that change later go unnoticed. Its keys are normalized.
    /// </summary>
    [ThreadStatic] private static Dictionary<string, RegionContentDefinition>? _definitionsByKey;

    /// <summary>The player watches a download, and decides what happens after a failure.</summary>
    public static Task<RegionContentResult> EnsureAreaReadyAsync(
        AreaData? areaData, IProgress<RegionContentProgress>? progress, CancellationToken cancellationToken) => areaData is null
        ? Task.FromResult(RegionContentResult.Failure(RegionContentStatus.Failed, "Area data is missing."))
        : EnsureRegionReadyAsync(ResolveRegionKey(areaData), progress, showDownloadView: true, cancellationToken);

    /// <returns>Null when it can't be loaded; the log says why.</returns>
    public static async Task<AreaTemplateLease?> LoadAreaTemplateAsync(
        AreaData areaData, string? addressOverride, CancellationToken cancellationToken)
    {
        cancellationToken.ThrowIfCancellationRequested();
        var address = ResolveTemplateAddress(areaData, addressOverride);
        if (address.Length == 0)
        {
            Log.Error($"[RegionContent] Area '{areaData.Key}' has no PrefabAddress.");
            return null;
        }

        // The load is polled once per yield. On success its handle goes into the lease, so it must
        // not be released here.
        var load = HostedServices.Content.Load(address);
        while (!load.IsDone && !cancellationToken.IsCancellationRequested)
            await Task.Yield();
        if (!cancellationToken.IsCancellationRequested && load.Result is Template template)
            return new AreaTemplateLease(address, template, load);

        // Reached on failure and on cancellation, even if the template arrived just then. The
        // handle is released before the throw, because no lease exists that could do it later.
        load.Release();
        cancellationToken.ThrowIfCancellationRequested();
        Log.Error($"[RegionContent] Could not load '{address}' for area '{areaData.Key}': {load.Error ?? "Unknown Cargolink load error."}");
        return null;
    }

    public static void Prefetch(AreaData? areaData)
    {
        if (areaData is not null)
            Prefetch(ResolveRegionKey(areaData));
    }

    /// <summary>Fetches a region unseen, if it is one that comes on demand.</summary>
    public static void Prefetch(string regionKey)
    {
        // A region without a definition gives null here and is skipped, as is one with another
        // delivery mode.
        if (FindDefinition(regionKey) is { AndroidDeliveryMode: RegionContentDeliveryMode.OnDemand } definition)
            PrefetchSafelyAsync(definition.RegionKey).Forget();
    }

    public static string ResolveRegionKey(AreaData? areaData) => RegionContentDefinition.NormalizeKey(areaData?.ContentRegionKey);

    /// <summary>
    /// The first address that is not blank wins: with an override of " ", a PrefabAddress of "" and
    /// a PrefabPath of " Maps/Cave ", the result is "Maps/Cave". Empty means that none was given.
    /// </summary>
    public static string ResolveTemplateAddress(AreaData areaData, string? addressOverride) =>
        Array.Find([addressOverride, areaData.PrefabAddress, areaData.PrefabPath], address => !string.IsNullOrWhiteSpace(address))?.Trim() ?? "";

    public static RegionContentDefinition? FindDefinition(string regionKey) =>
        (_definitionsByKey ??= ReadDefinitions()).GetValueOrDefault(RegionContentDefinition.NormalizeKey(regionKey));

    public static RegionContentStatus ClassifyFailure(string? message, bool isOffline)
    {
        // Being offline outranks the text: "not enough storage" without a network still counts as
        // Offline. A null message with a network falls through to Failed.
        if (isOffline)
            return RegionContentStatus.Offline;
        if (Mentions("insufficient storage", "not enough storage", "insufficient_storage", "storage_unavailable"))
            return RegionContentStatus.LowStorage;
        if (Mentions("waiting for wifi", "user confirmation", "mobile data"))
            return RegionContentStatus.WaitingForConfirmation;
        return RegionContentStatus.Failed;

        bool Mentions(params string[] signs) => Array.Exists(signs, sign => message?.Contains(sign, StringComparison.OrdinalIgnoreCase) == true);
    }

    private static async Task<RegionContentResult> EnsureRegionReadyAsync(
        string regionKey, IProgress<RegionContentProgress>? progress, bool showDownloadView, CancellationToken cancellationToken)
    {
        // The definition is looked up before the core key is tested, so a core region that does
        // have one is fetched like the others.
        if (FindDefinition(regionKey) is { } definition)
            return await new RegionFetch(definition, progress, showDownloadView, cancellationToken).RunAsync();
        if (regionKey != CoreRegionKey)
            return RegionContentResult.Failure(RegionContentStatus.Failed, $"Region definition '{regionKey}' was not found.");

        progress?.Report(new RegionContentProgress(RegionContentStatus.Installed));
        return RegionContentResult.Success();
    }

    private static async Task PrefetchSafelyAsync(string regionKey)
    {
        var result = await EnsureRegionReadyAsync(regionKey, progress: null, showDownloadView: false, CancellationToken.None);
        // Waiting for confirmation and being offline are ordinary states for a background fetch,
        // so they are not logged.
        if (result is { Succeeded: false, Status: not (RegionContentStatus.WaitingForConfirmation or RegionContentStatus.Offline) })
            Log.Warning($"[RegionContent] Background prefetch for '{regionKey}' failed: {result.Message}");
    }

    private static Dictionary<string, RegionContentDefinition> ReadDefinitions()
    {
        var definitions = new Dictionary<string, RegionContentDefinition>();
        foreach (var file in Content.List("settings/" + DefinitionsResourcesPath, ".json"))
        {
            var definition = Assets.Load<RegionContentDefinition>($"{DefinitionsResourcesPath}/{Path.GetFileNameWithoutExtension(file)}")!;
            var key = RegionContentDefinition.NormalizeKey(definition.RegionKey);
            // The first file listed keeps the key; a later one with the same normalized key is
            // reported and dropped.
            if (!definitions.TryAdd(key, definition))
                Log.Error($"[RegionContent] Duplicate region definition '{key}'.");
        }

        return definitions;
    }
}
