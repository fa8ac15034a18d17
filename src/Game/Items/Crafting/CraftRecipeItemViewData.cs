using Velmoor.Game.Items.Rows;

namespace Velmoor.Game.Items.Crafting;

/// <summary>One material that a craft takes, as its popups show it.</summary>
/// <param name="UniversalReplacements">What the universal material stands in for; empty for all others.</param>
public sealed record CraftRecipeItemViewData(
    RawItemData RawItem, int OwnedAmount, int UsedAmount, IReadOnlyList<CraftUniversalReplacementViewData> UniversalReplacements)
{
    public bool IsUniversal => CraftingData.IsUniversalRawItemKey(RawItem.Key);
}

public sealed record CraftUniversalReplacementViewData(RawItemData RawItem, int ReplacedAmount);
