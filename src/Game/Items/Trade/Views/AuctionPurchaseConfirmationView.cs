using Velmoor.Engine.Ui;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.FlyOuts;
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

    public static string GetCurrentAmountText(long current, long cost) =>
        current < cost ? $"{Math.Max(0, current)}".ColorChange(TextColors.Missing) : $"{current}";

    public void SetView(Deal deal)
    {
        _deal = deal;
        var (owned, cost) = (deal.Owned, deal.Row.CostAmount);
        var tag = deal.Row.TryGetCostCurrencyType(out var currency) ? CurrencyItem.GetSpriteTag(currency) : "";
        LocalizedText.Write(TitleText, deal.Row.IsRequest() ? "RequestBoardView_SubmitConfirm" : "AuctionBoardView_SubmitConfirm");
        CostCard.Bind(deal.Cost, $"x {cost}", $"{tag}{GetCurrentAmountText(owned, cost)}  → {tag}{GetCurrentAmountText(owned - cost, cost)}");
        AuctionPanel.ShowResult(ResultCard, deal.Result);
        ResultName.Text = ItemLook.Of(deal.Result).Name;
    }

    public void HandlePurchaseClicked()
    {
        if (_deal is null || !_deal.IsOpen)
        {
            CloseView();
        }
        else if (_deal.TryMake())
        {
            CoinBurstController.Instance?.PlayRewardBurst(_deal.Result, ResultCard.Transform);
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
        var line = window.Row("Line", spacing: 36f);
        var cost = CostItemCard.Add(line, side: 192f);
        line.Icon("UpgradeArrow", 84f, "Arrow");
        var result = line.Column("Result", spacing: 3f);
        var view = window.AsPopup(new AuctionPurchaseConfirmationView
        {
            TitleText = window.Title,
            CostCard = cost,
            ResultCard = result.ItemCard("Card", 192f),
            ResultName = result.Text("", "Name", Letters.Centered),
        });
        window.Row("Buttons").Button("Confirm", "Trade/Confirm", Meaning.Go).OnClick.Wire(view.HandlePurchaseClicked);
    }
}
