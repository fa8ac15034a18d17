using static Velmoor.Game.CoreRunes.Transactions.CoreRuneTransactionService;

namespace Velmoor.Game.CoreRunes;

/// <summary>The switches of core runes. All are off in this release; a test or a test scene turns them on for its own game.</summary>
public static class CoreRuneFeature
{
    private static readonly string[] Materials =
        [CoreEmbryoKey, CoreMemoryKey, RuneDustKey, LockStoneKey, RuneEssenceKey, RekindlingCatalystKey];

    [field: ThreadStatic]
    public static bool IsEnabled { get; set; }

    /// <summary>Whether reforging stations may merge.</summary>
    [field: ThreadStatic]
    public static bool IsMapMergeEnabled { get; set; }

    [field: ThreadStatic]
    public static bool ShowFamilyEmbryosInExtractor { get; set; }

    public static void SwitchAllOn() => IsEnabled = IsMapMergeEnabled = ShowFamilyEmbryosInExtractor = true;

    public static bool IsMaterialId(int rawItemId) => rawItemId is (>= 49 and <= 61) or 65;

    public static bool IsMaterialKey(string? rawItemKey) =>
        rawItemKey is not null
        && (Materials.Contains(rawItemKey, StringComparer.OrdinalIgnoreCase)
            || rawItemKey.StartsWith(FamilyEmbryoPrefix, StringComparison.OrdinalIgnoreCase));
}
