using Velmoor.Game.CoreRunes.Rolls;
using Velmoor.Game.CoreRunes.Texts;
using Velmoor.Game.CoreRunes.Transactions;
using Velmoor.Game.Items;
using Velmoor.Game.Ui;
using static Velmoor.Game.CoreRunes.Transactions.CoreRuneTransactionService;
using static Velmoor.Game.CoreRunes.Views.CoreRuneHandmadeUI;

namespace Velmoor.Game.CoreRunes.Views;

/// <summary>The prices of the extractor, written against what the player owns.</summary>
public static class ExtractorTexts
{
    private const int MemoryPerEmbryo = CoreRunePrices.CoreEmbryoMemoryCost;

    public static string FormatCompactOwnedGoldCost(long needed, long owned) => owned < needed
        ? FormatMaterialCost("Gold", owned, needed)
        : PlayerCulture.Write($"{CurrencyItem.GoldTag} {needed:N0}/{$"{owned}".Abbreviate()}");

    /// <summary>With the icon of memory.</summary>
    public static string FormatCoreMemoryExchangeCurrencyNeed(int owned, int exchanges) =>
        FormatMaterialCost(CoreMemoryKey, owned, exchanges * MemoryPerEmbryo);

    /// <summary>With the name of memory.</summary>
    public static string FormatMemoryExchangeCost(int owned, int exchanges) =>
        $"{CoreRuneLocalization.GetResourceName(CoreMemoryKey)} {FormatRequiredAmount(owned, exchanges * MemoryPerEmbryo)}";

    /// <summary>All that is short in one line, with icons in place of sentences.</summary>
    public static string FormatCraftShortage(IEnumerable<CoreRuneResourceShortage> shortages) =>
        string.Join("  ", shortages.Select(static lack => FormatMaterialCost(lack.ResourceKey, lack.AvailableAmount, lack.RequiredAmount)));
}
