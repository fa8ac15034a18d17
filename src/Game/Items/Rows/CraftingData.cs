using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Items.Crafting;

namespace Velmoor.Game.Items.Rows;

/// <summary>A recipe: up to three materials and some gold for one thing.</summary>
[Table("CraftingData")]
public sealed class CraftingData : IGameData
{
    /// <summary>Stands in for any material that is missing.</summary>
    [KeyOf(typeof(RawItemData))] public const string UniversalRawItemKey = "UniversalRawMaterial";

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

    /// <summary>For each that is made. With <see cref="MinutesNeed"/> it is what so many minutes of play bring.</summary>
    [Within(0)]
    public int GoldNeed { get => MinutesNeed > 0f ? MinuteOfPlay.Gold(MinutesNeed) : field; init; }

    [Within(0)]
    public float MinutesNeed { get; init; }

    /// <summary>The material that reveals the recipe; without one any of its materials does.</summary>
    [KeyOf(typeof(RawItemData))]
    public string UnlockItemKey { get; init; } = "";

    /// <summary>What the crafter asks for the recipe, in recipe notes; 0 is not for sale.</summary>
    public int NotesToUnlock { get; init; }

    public ItemType GetResultItemType() => GetItemsData.ParseItemType(Result_ItemType);
    public bool Uses(string rawItemKey) => Item1Key == rawItemKey || Item2Key == rawItemKey || Item3Key == rawItemKey;

    public bool HasExplicitUnlockItem() => !string.IsNullOrWhiteSpace(UnlockItemKey);

    public bool IsUnlockedByRawItemKey(string? rawItemKey)
    {
        if (string.IsNullOrWhiteSpace(rawItemKey))
            return false;
        return HasExplicitUnlockItem() ? Is(UnlockItemKey) : Is(Item1Key) || Is(Item2Key) || Is(Item3Key);

        bool Is(string key) => key.Equals(rawItemKey, StringComparison.OrdinalIgnoreCase);
    }

    /// <summary>
    /// Which material pays for what. Universal material fills gaps in the order of the slots, and each unit of an ingredient
    /// wholly or not at all.
    /// </summary>
    /// <param name="getOwnedAmount">By the key of a material.</param>
    /// <param name="getItemRarity">By the key of a material.</param>
    public List<CraftingIngredientConsumption> BuildIngredientConsumptionPlan(
        Func<string, int> getOwnedAmount, Func<string, int> getItemRarity, int quantity, out bool hasAllIngredients)
    {
        var plan = new List<CraftingIngredientConsumption>();
        hasAllIngredients = quantity > 0;
        var spare = IsUniversalRawItemKey(Result_ItemKey) ? 0 : Owned(UniversalRawItemKey); // nobody pays seven of them for one
        var left = new Dictionary<string, int>(StringComparer.OrdinalIgnoreCase) { [UniversalRawItemKey] = spare };
        foreach (var (slot, (key, amount)) in new[] { (Item1Key, Item1Need), (Item2Key, Item2Need), (Item3Key, Item3Need) }.Index())
        {
            if (string.IsNullOrWhiteSpace(key) || amount < 1 || quantity < 1)
                continue;

            var need = (int)Math.Min(int.MaxValue, (long)amount * quantity);
            left.TryAdd(key, Owned(key));
            var direct = Math.Min(left[key], need);
            left[key] -= direct;

            var cost = GetUniversalMaterialCostPerItem(getItemRarity(key));
            var replaced = IsUniversalRawItemKey(key) ? 0 : Math.Min(need - direct, left[UniversalRawItemKey] / cost);
            left[UniversalRawItemKey] -= replaced * cost;
            hasAllIngredients &= direct + replaced == need;
            plan.Add(new CraftingIngredientConsumption(slot + 1, key, need, direct, replaced * cost, replaced));
        }

        return plan;

        int Owned(string key) => Math.Max(0, getOwnedAmount(key));
    }

    /// <summary>How many can be made at once, up to a maximum.</summary>
    public int GetMaxCraftableQuantity(Func<string, int> getOwnedAmount, Func<string, int> getItemRarity, long availableGold, int maximumQuantity)
    {
        var possible = 0;
        var limit = Math.Max(0, maximumQuantity);
        if (GoldNeed > 0)
            limit = (int)Math.Min(limit, Math.Max(0, availableGold) / GoldNeed);
        while (possible < limit)
        {
            var quantity = possible + (limit - possible + 1) / 2;
            BuildIngredientConsumptionPlan(getOwnedAmount, getItemRarity, quantity, out var hasAll);
            if (hasAll)
                possible = quantity;
            else
                limit = quantity - 1;
        }

        return possible;
    }

    public static int GetTotalUniversalAmount(IEnumerable<CraftingIngredientConsumption> plan) => plan.Sum(static line => line.UniversalAmount);

    public static bool IsUniversalRawItemKey(string? rawItemKey) => UniversalRawItemKey.Equals(rawItemKey, StringComparison.OrdinalIgnoreCase);

    /// <summary>How many universal materials stand in for one of this rarity.</summary>
    public static int GetUniversalMaterialCostPerItem(int rarity) => (int)Math.Clamp(rarity + 1L, 1L, int.MaxValue);
}
