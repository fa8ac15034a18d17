/*
 * Decides which shop button to press next and presses on until none is worth it. FindNextButton
 * works from wallet, timers, mission and budget, so HasBusiness can ask it before the shop is
 * open, and ShopAsync asks it again after each purchase or show. It returns the names of a card
 * and of a button inside it, or null to stop.
 */
using Velmoor.Game.Items;
using Velmoor.Game.Missions;
using Velmoor.Game.Shop.Chests;
using Velmoor.Game.Shop.Sections;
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

        // A null answer does not match the pattern, so the loop ends there, as it does when the
        // button cannot be tapped.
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
        // The order is a ranking: keys already owned, free chests, gems, then gold in the back
        // room. Before mission 9 only owned keys are used.
        if (Array.Find(Chests, chest => Wallet.Amount(chest.Currency) > 0) is { } paid)
            return ("ChestCardBase_" + paid.Key, "Open");
        if (MissionID < FirstMissionWithShows)
            return null;
        if (Array.Find(Chests, chest => IsReady(chest.Key)) is { } free)
            return ("ChestCardBase_" + free.Key, "Free");

        var isAskedFor = Objective == MissionObjective.OpenAnyChest;
        // At 170 gems or more, spending 120 still leaves the 50 counted for silver keys.
        if (Gems >= GemsForPurpleKeys + GemsForSilverKeys)
            return (GearChoice.NeedsBetterWeapon() ? "PurpleKeys" : "PurpleBookmarks", "Buy");
        if (isAskedFor && Gems >= GemsForSilverKeys)
            return ("SilverKeys", "Buy");
        return MissionID >= FirstMissionWithBackRoom ? FindButtonInBackRoom(isAskedFor) : null;
    }

    private (string Card, string Button)? FindButtonInBackRoom(bool isAskedFor)
    {
        if (Array.Find([BackRoomKey.Purple, BackRoomKey.Silver], key => IsReady(key.ShowKey)) is { } shown)
            return (shown.Key, "Show");

        // PriceOf rises with each use gone: with Gold 1000, MoreGold 500, Most 5 and Left 3 it
        // gives 1000 + 500 * 2 = 2000. The budget then judges a sixth of the purple price, here
        // 2000 / 6 = 333.
        var purple = PriceOf(BackRoomKey.Purple);
        if (purple <= budget.SpareGold && budget.WouldPayForPiece(purple / SilverKeysInPurple))
            return (BackRoomKey.Purple.Key, "Pay");

        var silver = PriceOf(BackRoomKey.Silver);
        // A mission that asks for a chest may use all the gold; otherwise the budget has the say.
        return (isAskedFor ? silver <= Gold : budget.WouldPayForPiece(silver)) ? (BackRoomKey.Silver.Key, "Pay") : null;
    }

    /// <summary>Beyond any purse when they are sold out.</summary>
    private static long PriceOf(BackRoomKey key) =>
        new RefillingUses(key.Key) is { HasAny: true } keys ? key.Gold + (long)key.MoreGold * (keys.Most - keys.Left) : long.MaxValue;

    private static bool IsReady(string timerKey) => new RefillingUses(timerKey) is { HasAny: true } or { RemainingSeconds: <= 0 };
}
