/*
 * Finds deals worth making at a trade board and makes them tab by tab. HasDeals judges an area's
 * offers and requests from the data, while TradeAsync works through the panels on screen; both
 * rely on IsGood, so they agree on what counts.
 */
using Velmoor.Game.Items;
using Velmoor.Game.Items.Trade;
using Velmoor.Game.Items.Trade.Views;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.DevTools.Autoplay.Screens;

/// <summary>The test player at a trade board: it swaps blank scrolls for written ones, and delivers what is asked for.</summary>
internal sealed class Trader(Hands hands)
{
    public static bool HasDeals(string areaKey) => HasDeals(areaKey, isRequest: false) || HasDeals(areaKey, isRequest: true);

    public async Task TradeAsync(AuctionHouseView board)
    {
        foreach (var tab in board.Object.GetInChildren<TabBar>().Object.Children)
        {
            var isOpen = await hands.TapAsync(() => tab);
            // The deal must be closed after Confirm; otherwise the same panel would be found again
            // without end.
            while (isOpen && FindPanel()?.Deal is { } deal)
                isOpen = await hands.TapAsync(() => FindPanel()?.PurchaseButton.Object) && await hands.TapAsync("Confirm") && !deal.IsOpen;
        }
    }

    private static bool HasDeals(string areaKey, bool isRequest) => AuctionHouseManager.GetAuctionItems(areaKey, isRequest)
        .Exists(item => item.GetOfferData() is { } row && IsGood(new Deal(row, item)));

    private static AuctionPanel? FindPanel() => Scene.InPlay<AuctionPanel>().FirstOrDefault(panel => IsGood(panel.Deal));

    /// <summary>
    /// A request needs only the cost in hand; an offer must also take BlankScroll and give
    /// something other than a RawItem.
    /// </summary>
    private static bool IsGood(Deal deal) => deal.IsOpen && deal.Owned >= deal.Row.CostAmount
        && (deal.Row.IsRequest() || (deal.Cost.itemKey == "BlankScroll" && deal.Result.itemType != ItemType.RawItem));
}
