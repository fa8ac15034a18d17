/*
 * Brings version names into one form and builds manifest addresses from them.
 * BuildAppVersionManifestUrl normalizes its version itself, so callers needn't do so first.
 */
using System.Diagnostics.CodeAnalysis;
using System.Text.RegularExpressions;

namespace Velmoor.Game.Data.Sources;

/// <summary>Versions of the game as the host of published tables names them, such as "v1.0.3".</summary>
public static partial class AppVersion
{
    public const string InvalidMessage = "App version must use a safe value such as v1.0.3.";

    public static bool TryNormalizeAppVersion(string? version, [NotNullWhen(true)] out string? normalized)
    {
        // Trims, then sets a small "v" in front: both "1.0.3" and "V1.0.3" become "v1.0.3". Null
        // and blank become empty, which the pattern refuses.
        normalized = (version ?? "").Trim();
        if (normalized.Length > 0)
            normalized = "v" + (normalized[0] is 'v' or 'V' ? normalized[1..] : normalized);
        if (!AppVersionPattern.IsMatch(normalized))
            normalized = null;
        return normalized is not null;
    }

    /// <summary>Where the tables for this version are listed.</summary>
    public static Uri BuildAppVersionManifestUrl(Uri manifestOrBaseUrl, string appVersion)
    {
        if (!TryNormalizeAppVersion(appVersion, out var normalized))
            throw new ArgumentException(InvalidMessage, nameof(appVersion));
        if (manifestOrBaseUrl is not { IsAbsoluteUri: true, Scheme: "http" or "https" })
            throw new ArgumentException("Manifest URL must be an absolute HTTP(S) URL.", nameof(manifestOrBaseUrl));
        // Keeps only scheme, host and port of the given address; its path and query are dropped.
        return new Uri($"{manifestOrBaseUrl.GetLeftPart(UriPartial.Authority)}/app-versions/{normalized}/manifest.json");
    }

    [GeneratedRegex(@"^v[0-9]+(?:\.[0-9]+){1,3}(?:-[A-Za-z0-9][A-Za-z0-9._-]*)?$", RegexOptions.CultureInvariant)]
    private static partial Regex AppVersionPattern { get; }
}
