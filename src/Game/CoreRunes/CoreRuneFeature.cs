namespace Velmoor.Game.CoreRunes;

/// <summary>Switches core runes on. This release does not have them yet.</summary>
public static class CoreRuneFeature
{
    private static readonly string[] Materials = ["CoreEmbryo", "CoreMemory", "RuneDust", "LockStone", "RuneEssence", "RekindlingCatalyst"];

    public static bool IsEnabled => false;

    public static bool IsMaterialId(int rawItemId) => rawItemId is (>= 49 and <= 61) or 65;

    public static bool IsMaterialKey(string? rawItemKey) =>
        rawItemKey is not null
        && (Materials.Contains(rawItemKey, StringComparer.OrdinalIgnoreCase) || rawItemKey.StartsWith("FamilyCoreEmbryo_", StringComparison.OrdinalIgnoreCase));
}
