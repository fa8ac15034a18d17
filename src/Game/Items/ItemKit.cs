using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.Purchases;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Items;

/// <summary>The cards, counters and price buttons of items, for any <see cref="Pane"/>.</summary>
public static class ItemKit
{
    public static ItemCardReference ItemCard(this Pane parent, string name = "Item", float side = 150f) =>
        ItemCardReference.Add(parent.Object, name, side);

    /// <summary>One card for each entry of a reward, in place of all that the pane held.</summary>
    public static void ShowRewards(this Pane parent, IEnumerable<GetItem> rewards, float side = 150f)
    {
        parent.Object.DestroyChildren();
        foreach (var reward in rewards)
            parent.ItemCard(reward.itemKey ?? reward.itemType.ToString(), side).Show(reward);
    }

    /// <summary>What the wallet holds of a currency, always up to date.</summary>
    public static CurrencyView Counter(this Pane parent, CurrencyType currency, float width = 240f) => CurrencyView.Add(parent.Object, currency, width);

    /// <summary>A button with a price: below its text, or alone when that is empty. Tell it with <c>SetCost</c>.</summary>
    public static PurchaseButton PriceButton(this Pane parent, string name, string text = "", Meaning meaning = Meaning.Spend) =>
        PurchaseButton.AddTo<PurchaseButton>(parent, name, text, meaning);
}
