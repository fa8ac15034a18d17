using System.Text.RegularExpressions;

namespace Velmoor.Game.Levels.Regions;

public enum RegionContentDeliveryMode
{
    InstallTime = 0,
    OnDemand = 1,
}

/// <summary>Areas that come to a device together, as one pack.</summary>
public sealed record RegionContentDefinition
{
    private const string LabelPrefix = "region_";

    public string RegionKey
    {
        get => string.IsNullOrWhiteSpace(field) ? RegionContentService.CoreRegionKey : field.Trim();
        init;
    } = "";

    public RegionContentDeliveryMode AndroidDeliveryMode { get; init; }
    public List<string> AreaKeys { get; init; } = [];

    /// <summary>The name of the pack. Left blank, it follows from the key.</summary>
    public string DeliveryLabel
    {
        get => string.IsNullOrWhiteSpace(field) ? BuildDeliveryLabel(RegionKey) : field.Trim();
        init;
    } = "";

    public string AssetPackName => DeliveryLabel;

    /// <summary>"Forest Ruins-2" becomes "forest_ruins_2".</summary>
    public static string NormalizeKey(string? key)
    {
        var words = Regex.Replace((key ?? "").ToLowerInvariant(), "[^a-z0-9]+", "_").Trim('_');
        return words.Length == 0 ? RegionContentService.CoreRegionKey : char.IsAsciiLetter(words[0]) ? words : LabelPrefix + words;
    }

    public static string BuildDeliveryLabel(string? key)
    {
        var name = NormalizeKey(key);
        return name == RegionContentService.CoreRegionKey || name.StartsWith(LabelPrefix, StringComparison.Ordinal) ? name : LabelPrefix + name;
    }

    public bool ContainsArea(string? areaKey) =>
        !string.IsNullOrWhiteSpace(areaKey) && AreaKeys.Contains(areaKey, StringComparer.OrdinalIgnoreCase);
}
