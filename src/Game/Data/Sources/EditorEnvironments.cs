using Velmoor.Engine.Storage;

namespace Velmoor.Game.Data.Sources;

/// <summary>
/// Where a designer's <see cref="RemoteGameDataSource"/> takes its tables from: the players' host, the test host, or the
/// cache of a spreadsheet's export. Each has a cache of its own, so that a tried set never mixes with a published one.
/// </summary>
public sealed record EditorEnvironments(Uri ProductionManifest, Uri TestManifest)
{
    public const string Production = "production";
    public const string Test = "test";
    public const string GoogleSheet = "google-sheet";

    private const string PreferenceKey = "KIV.GameData.RemoteEnvironment";

    /// <summary>The choice on this machine.</summary>
    public static string Chosen
    {
        get => NormalizeEditorEnvironment(Preferences.GetText(PreferenceKey, GoogleSheet));
        set => Preferences.SetText(PreferenceKey, value);
    }

    /// <summary>Any case counts, and whatever is unknown is production.</summary>
    public static string NormalizeEditorEnvironment(string? environment) =>
        environment?.ToLowerInvariant() is (Test or GoogleSheet) and var known ? known : Production;

    /// <returns>Null where the source's own folder serves.</returns>
    public static string? ResolveEditorCacheRoot(string environment) =>
        NormalizeEditorEnvironment(environment) == Test ? RemoteGameDataSource.InDataFolder("RemoteGameData-Test") : null;

    public static string ResolveEditorGoogleSheetCacheRoot(string projectFolder) => Path.Combine(projectFolder, "Library", "GameDataSheetCache");

    /// <returns>Null for the spreadsheet, which has no host.</returns>
    public Uri? ResolveEditorManifestUrl(string environment, string? appVersion = null)
    {
        var manifest = NormalizeEditorEnvironment(environment) switch
        {
            GoogleSheet => null,
            Test => TestManifest,
            _ => ProductionManifest,
        };
        return manifest is null || appVersion is null ? manifest : AppVersion.BuildAppVersionManifestUrl(manifest, appVersion);
    }
}
