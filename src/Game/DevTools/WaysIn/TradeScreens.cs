using Velmoor.Game.Items.Trade;
using Velmoor.Game.Items.Trade.Views;
using Velmoor.Game.Mail;
using Velmoor.Game.Mail.Views;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;

namespace Velmoor.Game.DevTools.WaysIn;

/// <summary>The trade board and the mailbox.</summary>
internal static class TradeScreens
{
    [ScreenScene("trade")]
    private static void OpenBoard() => UIController.PopupUI(Template.Named(nameof(AuctionHouseView)), UILayers.Screens);

    [ScreenScene("trade-confirmation")]
    private static void OpenConfirmation()
    {
        var offer = AuctionHouseManager.GetAuctionItems(AuctionHouseView.GetCurrentAreaKey(), isRequest: false)[0];
        UIController.PopupUI(Template.Named(AuctionHouseView.PurchaseConfirmationPopupPath), UILayers.Prompts)
            ?.Get<AuctionPurchaseConfirmationView>().SetView(new Deal(offer.GetOfferData()!, offer));
    }

    [ScreenScene("mail")]
    private static void OpenMailbox()
    {
        SaveHandler.Set(new MailSaveData
        {
            KEY = "leaderboard_sample",
            Title = "MailBox/Leaderboard/Endless",
            RewardRank = 3,
            RewardItems = "Gold(12000);Gems(300);MagicKey(2)",
            ExpireAtUnix = MailTimeUtility.GetCurrentUnixTimeSeconds() + 7 * MailTimeUtility.DaySeconds,
        });
        SaveHandler.FlushPendingWritesAsync().Forget(); // the mailbox reads from the database
        UIController.PopupUI(Template.Named(nameof(MailBoxView)), UILayers.Screens);
    }
}
