using Velmoor.Engine.Ui;
using Velmoor.Game.Clock.Records;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Items;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Offers;
using Velmoor.Game.Shop.Passes;
using Velmoor.Game.Shop.Passes.Records;
using Velmoor.Game.Shop.Products;
using Velmoor.Game.Shop.Rows;
using Velmoor.Game.Shop.Sections;
using Velmoor.Game.Shop.Shows;
using Velmoor.Game.Shop.Views;
using Velmoor.Game.Startup;
using Velmoor.Game.Tests.Missions;
using Velmoor.Game.Ui;
using Velmoor.Services.Ads;
using static Velmoor.Game.Shop.Views.ShopView.ShopPageId;

namespace Velmoor.Game.Tests.Shop;

/// <summary>What is bought stays bought, whatever happens to the game, the line or the calendar.</summary>
public class CheckoutTests
{
    private const int Mission = 9;
    private const string Pass = BattlePassManager.DefaultPassKey;

    private static readonly IReadOnlyList<Action<GameHost>> Purchases =
    [
        game => game.Buy("WeeklyHamper", SpecialBundle),
        game => Take(game, Chest, "ChestCardBase_CommonChest", "Open"),
        game => Take(game, Chest, "ChestCardBase_CommonChest", "Free"),
        game => Take(game, Currency, "DailyGems", "Claim"),
        game => TakeOffer(game, "WolfWhistle"),
        _ => BattlePassRewards.UnlockTier(Pass),
        ClaimPassReward,
    ];

    [Theory]
    [InlineData("whole")]
    [InlineData("cut")]
    [InlineData("loses answers")]
    public void A_killed_game_has_each_purchase_whole_or_not_at_all(string line)
    {
        var states = new List<string>();
        var found = KilledGames.During(Mission, Prepare, Act, _ => DescribeAccount());

        Assert.Equal(Purchases.Count + 1, states.Distinct().Count());
        Assert.All(found, state => Assert.Contains(state, states));
        Assert.Equal(states[^1], found[^1]);
        if (line == "whole")
            Assert.Equal(states, found.Distinct());

        void Act(GameHost game)
        {
            var faults = HostedServices.Host.Faults;
            states.Add(DescribeAccount());
            (faults.IsOffline, faults.LosesAnswers) = (line == "cut", line == "loses answers");
            foreach (var purchase in Purchases)
            {
                purchase(game);
                states.Add(DescribeAccount());
                game.Run(0.1f);
            }

            (faults.IsOffline, faults.LosesAnswers) = (false, false);
            var stored = SaveHandler.FlushPendingWritesAsync();
            game.SkipUntil(() => stored.IsCompleted);
        }
    }

    [Fact]
    public void Limits_hold_over_a_restart_and_each_ends_with_its_own_time()
    {
        using var folder = new AccountFolder();
        var sunday = new DateTime(2026, 5, 31, 23, 40, 0, DateTimeKind.Utc); // the day, the week and the month end together
        using (var game = Start(minutesLater: 0))
        {
            Prepare(game);
            for (var i = 0; i < 3; i++)
                game.Buy("WeeklyHamper", SpecialBundle);
            Take(game, SpecialBundle, "DailyPresent", "Free");
            Take(game, Currency, "DailyGems", "Claim");
            foreach (var offer in (string[])["WolfWhistle", "SundayCart", "TrophyShelf"])
                TakeOffer(game, offer);
            ClaimPassReward(game);
            game.Await(SaveHandler.FlushPendingWritesAsync());
        }

        Assert.Equal("", BackAfter(minutes: 15));
        Assert.Equal("WeeklyHamper SundayCart present gems pass", BackAfter(minutes: 25));
        Assert.Equal("WeeklyHamper SundayCart TrophyShelf present gems pass", BackAfter(minutes: 24 * 60 + 5));

        GameHost Start(int minutesLater)
        {
            var game = new GameHost(folder.Options with { StartUtc = sunday.AddMinutes(minutesLater) });
            Scene.Load($"mission:{Mission}");
            game.SkipUntil(() => MissionScene.IsPlaying); // a new week asks for a camp first
            return game;
        }

        string BackAfter(int minutes)
        {
            using var game = Start(minutes);
            var present = game.Enter(SpecialBundle).Object.FindByName("DailyPresent")!.GetInChildren<RewardVideoHandlerWithSaveTimer>();
            string?[] back =
            [
                .. ((string[])["WolfWhistle", "WeeklyHamper", "SundayCart", "TrophyShelf"])
                    .Where(key => Checkout.CanTake(GameDataManager.Instance.GetGameDataWithKey<IAPData>(key)!)),
                present.PurchaseButton.ActiveAndEnabled ? "present" : null,
                DailyAdsGemBundleController.HasFreeStep ? "gems" : null,
                BattlePassRewardSaveData.GetCurrentSave(0, Pass) is { FreeRewardClaimed: true } ? null : "pass",
            ];
            return string.Join(' ', back.OfType<string>());
        }
    }

    private static void Prepare(GameHost game)
    {
        HostedServices.Host.Ads.Faults.Ending = ClipEnding.Rewarded;
        Own(CurrencyType.Gem, 500);
        Own(CurrencyType.Gold, 20_000);
        Own(CurrencyType.SilverKey, 1);
        game.Enter();
    }

    private static void Take(GameHost game, ShopView.ShopPageId page, string card, string button)
    {
        game.Enter(page);
        game.TapOn(card, button);
        game.SitThroughShow();
        game.CloseRewards();
    }

    private static void TakeOffer(GameHost game, string key)
    {
        PopupBundleManager.Instance!.OpenBundlePopupForButton(key);
        game.Step(0.3f);
        game.Tap("Window/Price/Take");
        game.Confirm();
        game.Step(0.3f);
    }

    private static void ClaimPassReward(GameHost game)
    {
        var tier = BattlePassManager.GetRewardData(Pass, 0)!;
        BattlePassRewards.ClaimReward(Pass, tier, BattlePassRewardTierType.Freepass, game.Get<UIController>().Transform);
        game.CloseRewards();
    }

    /// <summary>All that a purchase takes, gives or writes down.</summary>
    private static string DescribeAccount()
    {
        var limits = ((string[])["WeeklyHamper", "Shop_WeeklyHamper", "CommonChest", "ShopFreeGems", "Shop_WolfWhistle"])
            .Select(key => SaveHandler.GetWithKey<GameTimerSaveData>(key)?.CountRemain);
        var isClaimed = BattlePassRewardSaveData.GetCurrentSave(0, Pass) is { FreeRewardClaimed: true };
        return $"goods {Shopping.CountGoods()}, gems {Wallet.Amount(CurrencyType.Gem)}, keys {Wallet.Amount(CurrencyType.SilverKey)}, "
            + $"limits {string.Join('/', limits)}, pass {BattlePassSaveData.GetBattlePassSaveData(Pass).BattlePassExperience} {isClaimed}";
    }
}
