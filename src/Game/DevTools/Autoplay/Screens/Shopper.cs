using Velmoor.Game.Items;
using Velmoor.Game.Missions;
using Velmoor.Game.Shop.Chests;
using Velmoor.Game.Shop.Shows;
using Velmoor.Game.Shop.Views;
using static Velmoor.Game.DevTools.Autoplay.Glance;

namespace Velmoor.Game.DevTools.Autoplay.Screens;

/// <summary>The test player's errand in the shop: it opens what it has keys for, watches the shows of free chests, and buys keys.</summary>
internal sealed class Shopper(Hands hands, Budget budget)
{
    private const int GemsForSilverKeys = 50, GemsForPurpleKeys = 120;
    private const int FirstMissionWithShows = 9; // the lessons come first
    private const int FirstMissionWithBackRoom = 24;
    private const int SilverKeysInPurple = 6; // what a purple key is worth

    private static readonly ChestCard[] Chests =
        [ChestCard.EpicChest, ChestCard.CommonChest, ChestCard.MagicSkillBook, ChestCard.CommonSkillBook];

    private static long Gems => Wallet.Amount(CurrencyType.Gem);

    public bool HasBusiness() => FindNextButton() is not null;

    public async Task ShopAsync()
    {
        if (!await hands.OpenAsync("Bar/Shop")
            || !await hands.TapAsync(() => See<ShopView>()?.Tabs.Object.Children[(int)ShopView.ShopPageId.Chest]))
        {
            return;
        }

        while (FindNextButton() is var (card, button)
            && await hands.TapAsync(() => See<ShopView>()?.Object.FindByName(card)?.FindByName(button)))
        {
            if (button == "Buy")
                await hands.TapAsync("Confirm");
            await hands.AnswerAllAsync();
        }
    }

    private (string Card, string Button)? FindNextButton()
    {
        if (Array.Find(Chests, chest => Wallet.Amount(chest.Currency) > 0) is { } paid)
            return ("ChestCardBase_" + paid.Key, "Open");
        if (MissionID < FirstMissionWithShows)
            return null;
        if (Array.Find(Chests, chest => IsReady(chest.Key)) is { } free)
            return ("ChestCardBase_" + free.Key, "Free");

        var isAskedFor = Objective == MissionObjective.OpenAnyChest;
        if (Gems >= GemsForPurpleKeys + GemsForSilverKeys)
            return (GearChoice.NeedsBetterWeapon() ? "PurpleKeys" : "PurpleBookmarks", "Buy");
        if (isAskedFor && Gems >= GemsForSilverKeys)
            return ("SilverKeys", "Buy");
        return MissionID >= FirstMissionWithBackRoom ? FindButtonInBackRoom(isAskedFor) : null;
    }

    private (string Card, string Button)? FindButtonInBackRoom(bool isAskedFor)
    {
        const string Silver = "BackRoom_Silver", Purple = "BackRoom_Purple";
        if (Array.Find([Purple, Silver], key => IsReady(key + "Show")) is { } shown)
            return (shown, "Show");

        var purple = PriceOf(Purple, first: 25_000, step: 10_000);
        if (purple <= budget.SpareGold && budget.WouldPayForPiece(purple / SilverKeysInPurple))
            return (Purple, "Pay");

        var silver = PriceOf(Silver, first: 2000, step: 400);
        return (isAskedFor ? silver <= Gold : budget.WouldPayForPiece(silver)) ? (Silver, "Pay") : null;
    }

    /// <summary>Of a key in the back room; beyond any purse when they are sold out.</summary>
    private static long PriceOf(string timerKey, long first, long step) =>
        new RefillingUses(timerKey) is { HasAny: true } keys ? first + step * (keys.Most - keys.Left) : long.MaxValue;

    private static bool IsReady(string timerKey) => new RefillingUses(timerKey) is { HasAny: true } or { RemainingSeconds: <= 0 };
}
