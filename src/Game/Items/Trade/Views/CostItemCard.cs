using Velmoor.Engine.Ui;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Items.Trade.Views;

/// <summary>The card of what a trade takes, with a line below it. A tap on a material tells where it is found.</summary>
public sealed class CostItemCard : Component
{
    public required ItemCardReference Card { get; init; }
    public required Label AmountText { get; init; }

    public void Bind(GetItem cost, string requiredCostText, string amountText)
    {
        Card.Show(cost);
        Card.SetAmountText(requiredCostText);
        AmountText.Text = amountText;
    }

    internal static CostItemCard Add(Pane parent, float side)
    {
        var column = parent.Column("Cost", spacing: 3f);
        return column.Object.Add(new CostItemCard
        {
            Card = column.ItemCard("Card", side),
            AmountText = column.Text("", "Amount", Letters.Centered with { Weight = 900, Wrap = false }),
        });
    }
}
