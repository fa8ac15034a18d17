using Velmoor.Game.Items;
using Velmoor.Game.Items.Trade;
using Velmoor.Game.Items.Trade.Views;
using Velmoor.Game.Mail;
using Velmoor.Game.Mail.Views;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.DevTools.WaysIn;

/// <summary>The trade board and the mailbox.</summary>
internal static class TradeScreens
{
    [ScreenScene("trade")]
    private static void OpenBoard() => UIController.PopupUI(Template.Named(nameof(AuctionHouseView)), UILayers.Screens);

    [ScreenScene("trade-requests")]
    private static void OpenRequests()
    {
        var requests = AuctionHouseManager.GetAuctionItems(AuctionHouseView.GetCurrentAreaKey(), isRequest: true);
        var deals = requests.ConvertAll(request => new Deal(request.GetOfferData()!, request));
        GetItemHandler.GetItemsFromCodeSilently([deals[0].Cost, deals[1].Cost]);
        deals[0].TryMake();
        UIController.PopupUI(Template.Named(nameof(AuctionHouseView)), UILayers.Screens)?.GetInChildren<TabBar>().Choose(1);
    }

    [ScreenScene("trade-confirmation")]
    private static void OpenConfirmation()
    {
        var offer = AuctionHouseManager.GetAuctionItems(AuctionHouseView.GetCurrentAreaKey(), isRequest: false)[0];
        var deal = new Deal(offer.GetOfferData()!, offer);
        GetItemHandler.GetItemsFromCodeSilently([deal.Cost, deal.Cost, deal.Cost]);
        UIController.PopupUI(Template.Named(AuctionHouseView.PurchaseConfirmationPopupPath), UILayers.Prompts)
            ?.Get<AuctionPurchaseConfirmationView>().SetView(deal);
    }

    [ScreenScene("mail")]
    private static void OpenMailbox()
    {
        SaveHandler.Set(new MailSaveData
        {
            KEY = "sample",
            Title = "MailBox/Leaderboard/Endless",
            RewardRank = 3,
            RewardItems = "Gold(12000);Gems(300);MagicKey(2)",
            ExpireAtUnix = MailTimeUtility.GetCurrentUnixTimeSeconds() + 7 * MailTimeUtility.DaySeconds,
        });
        SaveHandler.FlushPendingWritesAsync().Forget(); // the mailbox reads from the database
        UIController.PopupUI(Template.Named(nameof(MailBoxView)), UILayers.Screens);
    }
}
