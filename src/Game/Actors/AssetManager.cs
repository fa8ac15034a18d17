using Velmoor.Engine.Assets;

namespace Velmoor.Game.Actors;

/// <summary>Gives assets by name: those that were preloaded under a label, else what the content folder has under that path.</summary>
public static class AssetManager
{
    [ThreadStatic] private static Dictionary<string, object>? _cache;
    [ThreadStatic] private static HashSet<string>? _preloadedLabels;

    private static Dictionary<string, object> Cache => _cache ??= [];
    private static HashSet<string> PreloadedLabels => _preloadedLabels ??= [];

    /// <summary>False when the load failed. The failure is logged, and the label may be tried again.</summary>
    public static Task<bool> PreloadByLabel(string? label)
    {
        if (string.IsNullOrEmpty(label))
            return Task.FromResult(true);

        if (!PreloadedLabels.Add(label))
        {
            Log.Warning($"Label {label} already preloaded");
            return Task.FromResult(true);
        }

        try
        {
            // All of them are found before the first is kept: a failure must leave nothing behind for the next try to trip over
            foreach (var template in Template.WithoutFamilies.Where(template => template.Labels.Contains(label)).ToList())
            {
                if (!Cache.TryAdd(template.Name, template))
                    Log.Warning($"Duplicate key detected: {template.Name}");
            }

            return Task.FromResult(true);
        }
        catch (Exception exception) // templates are made from content files, which can be broken in many ways
        {
            Log.Error($"Preload failed: {exception}");
            PreloadedLabels.Remove(label);
            return Task.FromResult(false);
        }
    }

    public static T? LoadAsset<T>(string assetKey) where T : class
    {
        if (!Cache.TryGetValue(assetKey, out var asset))
            return Assets.Load<T>(assetKey);

        if (asset is not T)
            Log.Error($"Type mismatch! Key: {assetKey} Requested: {typeof(T).Name} Actual: {asset.GetType().Name}");
        return asset as T;
    }

    public static Task<T?> LoadAssetAsync<T>(string address) where T : class => Task.FromResult(Assets.Load<T>(address));
}
