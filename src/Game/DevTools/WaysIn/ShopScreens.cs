using Velmoor.Game.Shop.Buffs;
using Velmoor.Game.Shop.Chests;
using Velmoor.Game.Shop.Views;
using Velmoor.Game.Ui;

namespace Velmoor.Game.DevTools.WaysIn;

/// <summary>The shop's pages, and what opens over them.</summary>
internal static class ShopScreens
{
    [ScreenScene("shop")]
    private static void OpenChests() => ShopView.Open();

    [ScreenScene("shop-specials")]
    private static void OpenSpecials() => ShopView.Open()!.Tabs.Choose((int)ShopView.ShopPageId.SpecialBundle);

    [ScreenScene("shop-purse")]
    private static void OpenPurse() => ShopView.Open(ShopView.GemsTarget);

    [ScreenScene("buffs")]
    private static void OpenBuffs() => TimeLimitedBuffView.Open();

    [ScreenScene("chest-info")]
    private static void OpenChestInfo() => ChestInfoView.Open(ChestCard.EpicChest.Key, Translate.T(ChestCard.EpicChest.Title));
}
