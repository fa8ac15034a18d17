using Velmoor.Engine.Sound;
using Velmoor.Engine.Ui;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.FlyOuts;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Items.Trade.Views;

/// <summary>Asks before a trade, and shows what the player will have left.</summary>
public sealed class AuctionPurchaseConfirmationView : PopUpView
{
    private Deal? _deal; // not its panel: that goes whenever the board changes

    public required Label TitleText { get; init; }
    public required CostItemCard CostCard { get; init; }
    public required ItemCardReference ResultCard { get; init; }
    public required Label ResultName { get; init; }

    protected override bool UsePopupOpenBounce => true;

    public static string GetCurrentAmountText(long current, long cost) => $"{Math.Max(0, current)}".RedIf(current < cost);

    public void SetView(Deal deal)
    {
        _deal = deal;
        var (owned, cost) = (deal.Owned, deal.Row.CostAmount);
        var tag = deal.Row.TryGetCostCurrencyType(out var currency) ? CurrencyItem.GetSpriteTag(currency) : "";
        LocalizedText.Write(TitleText, deal.Row.IsRequest() ? "RequestBoardView_SubmitConfirm" : "AuctionBoardView_SubmitConfirm");
        CostCard.Bind(deal.Cost, $"x {cost}", $"{tag}{GetCurrentAmountText(owned, cost)}  → {tag}{GetCurrentAmountText(owned - cost, cost)}");
        AuctionPanel.ShowResult(ResultCard, deal.Result);
        ResultName.Text = ItemLook.Of(deal.Result).NameWithWarning;
    }

    public void HandlePurchaseClicked()
    {
        if (_deal is null || !_deal.IsOpen)
        {
            CloseView();
        }
        else if (_deal.TryMake())
        {
            Audio.Play("interface/Buy");
            CoinBurstController.Instance?.PlayRewardBurst(_deal.Result, ResultCard.Transform);
            var (name, amount) = (ItemLook.Of(_deal.Result).Name, _deal.Row.ResultAmount);
            HintViewManager.PlayMessage("Traded", amount > 1 ? $"{name} {ItemCardReference.Times(amount)}" : name);
            CloseView();
        }
        else
        {
            SetView(_deal);
        }
    }

    [Template(AuctionHouseView.PurchaseConfirmationPopupPath)]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "AuctionBoardView_SubmitConfirm");
        var line = window.Row("Line", spacing: 12f, Spot.Top);
        var cost = AddSide(line, "Cost", "Trade/YouGive");
        var middle = line.Row("Middle");
        middle.Box.Sized(84f, 310f);
        middle.Icon("UpgradeArrow", 84f, "Arrow");
        var result = AddSide(line, "Result", "Trade/YouGet");

        var stock = window.Panel("Stock").Row();
        stock.Text("Trade/YouHave", color: Palette.FadedInk).Flexible(width: 1f);
        var amounts = stock.Text("", "Amount", Letters.Heading with { Wrap = false });
        var view = window.AsPopup(new AuctionPurchaseConfirmationView
        {
            TitleText = window.Title,
            CostCard = cost.Card.Object.Add(new CostItemCard { Card = cost.Card, NameText = cost.Name, AmountText = amounts }),
            ResultCard = result.Card,
            ResultName = result.Name,
        });
        window.Row("Buttons").Button("Confirm", "Trade/Confirm", Meaning.Go).OnClick.Wire(view.HandlePurchaseClicked);
    }

    private static (ItemCardReference Card, Label Name) AddSide(Pane line, string name, string heading)
    {
        var side = line.Column(name, spacing: 9f);
        side.Box.Sized(width: 360f);
        side.Text(heading, "Heading", Letters.Centered, Palette.FadedInk);
        return (side.ItemCard("Card", 210f), side.Text("", "Name", Letters.Centered with { Weight = 900 }));
    }
}
