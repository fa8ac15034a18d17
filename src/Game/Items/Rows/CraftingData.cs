using Velmoor.Game.Data;
using Velmoor.Game.Gear.Rows;

namespace Velmoor.Game.Items.Rows;

/// <summary>A recipe: up to three materials and some gold for one thing.</summary>
[Table("CraftingData")]
public sealed class CraftingData : IGameData
{
    /// <summary>Stands in for any material that is missing.</summary>
    public const string UniversalRawItemKey = "UniversalRawMaterial";

    public int ID { get; init; }
    public string Key { get; init; } = "";
    public bool Available { get; init; }

    // A slot without a key, or with a need below 1, is not used
    [KeyOf(typeof(RawItemData))]
    public string Item1Key { get; init; } = "";

    public int Item1Need { get; init; }

    [KeyOf(typeof(RawItemData))]
    public string Item2Key { get; init; } = "";

    public int Item2Need { get; init; }

    [KeyOf(typeof(RawItemData))]
    public string Item3Key { get; init; } = "";

    public int Item3Need { get; init; }

    [ItemKind]
    public string Result_ItemType { get; init; } = "";

    [KeyOf(typeof(RawItemData), typeof(EquipmentData))]
    public string Result_ItemKey { get; init; } = "";

    [Within(0)]
    public int GoldNeed { get; init; }

    /// <summary>The material that reveals the recipe; without one any of its materials does.</summary>
    [KeyOf(typeof(RawItemData))]
    public string UnlockItemKey { get; init; } = "";

    /// <summary>What the crafter asks for the recipe, in recipe notes; 0 is not for sale.</summary>
    public int NotesToUnlock { get; init; }

    public ItemType GetResultItemType() => GetItemsData.ParseItemType(Result_ItemType);
    public bool HasExplicitUnlockItem() => !string.IsNullOrWhiteSpace(UnlockItemKey);

    public bool IsUnlockedByRawItemKey(string? rawItemKey)
    {
        if (string.IsNullOrWhiteSpace(rawItemKey))
            return false;
        return HasExplicitUnlockItem() ? Is(UnlockItemKey) : Is(Item1Key) || Is(Item2Key) || Is(Item3Key);

        bool Is(string key) => key.Equals(rawItemKey, StringComparison.OrdinalIgnoreCase);
    }

    public static bool IsUniversalRawItemKey(string? rawItemKey) => UniversalRawItemKey.Equals(rawItemKey, StringComparison.OrdinalIgnoreCase);

    /// <summary>How many universal materials stand in for one of this rarity.</summary>
    public static int GetUniversalMaterialCostPerItem(int rarity) => (int)Math.Clamp(rarity + 1L, 1L, int.MaxValue);
}
