using Velmoor.Engine.Ui;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.Inventory;
using Velmoor.Game.Shop.Shows;
using Velmoor.Game.Shop.Views;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Shop.Sections;

/// <summary>A key that the back room sells for gold: the day's first after a show, and each further one for more than the last.</summary>
/// <param name="Key">Names its reward row and its timer alike.</param>
/// <param name="Minutes">Its price, in what so many minutes of play bring.</param>
/// <param name="MoreMinutes">What every further one of the day costs more.</param>
internal sealed record BackRoomKey(string Key, CurrencyType Currency, int Rarity, float Minutes, float MoreMinutes)
{
    public static readonly BackRoomKey Silver = new("BackRoom_Silver", CurrencyType.SilverKey, 2, Minutes: 2f, MoreMinutes: 0.4f);
    public static readonly BackRoomKey Purple = new("BackRoom_Purple", CurrencyType.MagicKey, 3, Minutes: 10f, MoreMinutes: 4f);

    public string ShowKey => Key + "Show";
    public int Gold => MinuteOfPlay.Gold(Minutes);
    public int MoreGold => MinuteOfPlay.Gold(MoreMinutes, digits: 1);

    public void Add(Pane grid)
    {
        var card = grid.Panel(Key, padding: 18f);
        card.Text($"Items/{Currency}", "ShopItem_Title", ShopKit.Name);
        var picture = card.Showcase(Currency.ToString(), Rarity, height: 168f);
        picture.AddInfoButton(() => ItemInfoView.Show(Currency, amount: 1, card.Object));
        CurrencyView.Add(picture.Object.Parent!, Currency, width: 150f).Get<Box>().At(Spot.BottomLeft, 9f, 9f);
        var notes = card.Row("Notes");
        var handler = RewardVideoHandlerWithAdsOrCurrency.Add(card, ShowKey, Key, CurrencyType.Gold, Gold, MoreGold);
        handler.CounterText = notes.Text("", "Left", ShopKit.Note, Palette.FadedInk);
        handler.TimerText = notes.Text("", "Refill", ShopKit.Note, Palette.FadedInk);
        handler.OnPurchaseCompleted.Wire(card.Object.Add(new GetItemHandler { SourceKey = Key }).GetItemsWithRewardBurst);
        handler.OnVideoFailed.Add(ShopKit.TellShowFailed);
    }
}
