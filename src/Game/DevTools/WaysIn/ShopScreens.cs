using Velmoor.Game.Items;
using Velmoor.Game.Levels;
using Velmoor.Game.Shop.Buffs;
using Velmoor.Game.Shop.Chests;
using Velmoor.Game.Shop.Sections;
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

    [ScreenScene("shop-back-room")]
    private static void OpenBackRoom()
    {
        DifficultySystem.RecordWaystone(tier: 0, act: 1, "Capstead", indexInArea: 0);
        ShopView.Open(ShopView.BackRoomTarget);
    }

    [ScreenScene("shop-question")]
    private static void OpenQuestion()
    {
        ItemSystem.GetCurrency(CurrencyType.Gold, 1500);
        OpenSpecials();
        Scene.Get<ChapterBundleController>().Card.Product.Purchase();
    }

    [ScreenScene("buffs")]
    private static void OpenBuffs() => TimeLimitedBuffView.Open();

    [ScreenScene("more-foes")]
    private static void OpenMoreFoes() => TimeLimitedBuffView.Open(TimeLimitedBuffView.RespawnTemplateName);

    [ScreenScene("chest-info")]
    private static void OpenChestInfo() => ChestInfoView.Open(ChestCard.EpicChest.Key, Translate.T(ChestCard.EpicChest.Title));
}
