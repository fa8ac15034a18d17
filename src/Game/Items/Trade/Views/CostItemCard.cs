using Velmoor.Engine.Ui;
using Velmoor.Game.Items.Cards;

namespace Velmoor.Game.Items.Trade.Views;

/// <summary>The card of what a trade takes, with its name and what the player has of it. A tap on a material tells where it is found.</summary>
public sealed class CostItemCard : Component
{
    public required ItemCardReference Card { get; init; }
    public required Label NameText { get; init; }
    public required Label AmountText { get; init; }

    public void Bind(GetItem cost, string requiredCostText, string amountText)
    {
        Card.Show(cost);
        Card.SetAmountText(requiredCostText);
        NameText.Text = ItemLook.Of(cost).Name;
        AmountText.Text = amountText;
    }
}
