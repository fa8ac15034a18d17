using Velmoor.Engine.Ui;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Heroes;
using Velmoor.Game.Items;
using Velmoor.Game.Levels.Views;
using Velmoor.Game.Shop;
using Velmoor.Game.Shop.Buffs;
using Velmoor.Game.Shop.Gifts;
using Velmoor.Game.Shop.Products;
using Velmoor.Game.Shop.Rows;
using Velmoor.Game.Shop.Shows;
using Velmoor.Game.Startup;
using Velmoor.Game.Tests.Missions;
using Velmoor.Game.Ui;
using Velmoor.Services.Ads;

namespace Velmoor.Game.Tests.Shop;

public class ShowTests
{
    private readonly List<string> _heard = [];

    private static ClipFaults Faults => HostedServices.Host.Ads.Faults;

    [Theory]
    [InlineData(ClipEnding.Rewarded, 0, false, "paid")]
    [InlineData(ClipEnding.Rewarded, 0.3, false, "paid")]
    [InlineData(ClipEnding.Rewarded, 0.7, false, "failed")] // too late, and it must not pay the next one either
    [InlineData(ClipEnding.ClosedEarly, 0, false, "failed")]
    [InlineData(ClipEnding.Rewarded, 0, true, "failed")]
    public void A_request_hears_one_answer_and_leaves_the_game_running(ClipEnding ending, double lateSeconds, bool isUnavailable, string answer)
    {
        using var game = WithShows();
        game.Run(0.3f);
        (Faults.Ending, Faults.RewardIsLate, Faults.IsUnavailable) = (ending, TimeSpan.FromSeconds(lateSeconds), isUnavailable);

        Ask();
        game.SitThroughShow();
        Faults.Ending = ClipEnding.ClosedEarly;
        Ask();
        game.Run(2f);

        Assert.Equal([answer, "failed"], _heard);
        Assert.Equal((1f, false), (TimeScale.Current, game.Get<UIController>().GeneralBlackScreen.Active));
    }

    [Fact]
    public void Requests_that_wait_meet_or_outlive_the_manager_are_all_answered()
    {
        using var game = WithShows();
        Faults.Ending = ClipEnding.Rewarded;
        Ask("replaced ");
        Ask("parked ");
        game.RunUntil(() => RewardVideoManager.Instance!.IsShowingAd);
        Ask("second ");
        game.SitThroughShow();
        Ask("last ");
        RewardVideoManager.Instance!.Object.Destroy();
        game.Run(1f);

        Assert.Equal(["replaced failed", "second failed", "parked paid", "last failed"], _heard);
        Assert.Equal((1f, false), (TimeScale.Current, game.Get<UIController>().GeneralBlackScreen.Active));
    }

    [Fact]
    public void A_service_that_does_not_start_fails_the_request_after_ten_seconds()
    {
        using var game = WithShows();
        (Faults.Ending, Faults.InitializationTakes) = (ClipEnding.Rewarded, TimeSpan.FromSeconds(12));
        Ask();
        game.Pass(15);

        Assert.Equal(["failed"], _heard);
    }

    [Fact]
    public void A_watched_show_raises_the_fallen_and_the_golden_ticket_needs_none()
    {
        using var game = MissionScene.Play(9);
        var hero = PartyManager.Instance!.LeaderHeroPlayer!;
        hero.KillGameActor(null);
        game.RunUntil(() => Scene.Find<GameOverView>() is not null);
        game.Run(0.5f);
        game.Get<GameOverView>().AdButton.OnClick.Invoke();
        game.RunUntil(() => Scene.Find<ClipView>() is not null);
        game.SkipUntil(() => !RewardVideoManager.Instance!.IsShowingAd);
        Assert.False(hero.IsDead);

        Shopping.Own(CurrencyType.Gem, 1200);
        Checkout.Begin(GameDataManager.Instance.GetGameDataWithKey<IAPData>("GoldenTicket")!, () => { });
        game.Run(0.2f);
        game.Tap("Buttons/Confirm");
        Ask();
        Assert.Equal(["paid"], _heard);
    }

    [Fact]
    public void Buffs_follow_the_hero_for_half_an_hour()
    {
        using var game = MissionScene.Play(20);
        Faults.Ending = ClipEnding.Rewarded;
        var before = Attack();

        game.Tap("RespawnBuff");
        game.SitThroughShow();
        game.Tap("Blessings");
        game.Run(0.4f);
        game.Tap("AttackAndMagicAttackBonus/Watch");
        game.SitThroughShow();
        PartyManager.Instance!.BuildHero(restorePreviousTransform: true, markControlReady: true);
        Assert.Equal((before + 15f, 0.7f, 0f), (Attack(), TimeLimitedBuffManager.RespawnMultiplier, TimeLimitedBuffManager.Bonus(TimeLimitedBuffEffect.GoldBonus)));

        game.Sleep(TimeSpan.FromMinutes(30));
        Assert.Equal((before, 1f), (Attack(), TimeLimitedBuffManager.RespawnMultiplier));

        static float Attack() => PartyManager.Instance!.LeaderHeroPlayer!.GetStat("Attack").GetFinalValueFloat();
    }

    [Theory]
    [InlineData(false, 3)]
    [InlineData(true, 0)] // the refusal comes before the request returns
    public void A_kill_brings_one_gift_which_pays_once_and_lets_the_game_run_on(bool isUnavailable, int gems)
    {
        using var game = MissionScene.Play(20);
        (Faults.Ending, Faults.IsUnavailable) = (ClipEnding.Rewarded, isUnavailable);
        var gifts = game.Get<RewardWithTimerManager>();
        (gifts.RewardInterval, gifts.WeightToGetGolds, gifts.WeightToGetNothing, gifts.WeightToGetUniversalRawMaterial) = (1f, 0, 0, 0);
        Shopping.Own(CurrencyType.Gem, 0);
        game.Run(1.1f);

        Deeds.Kill("Wolf", times: 2);
        game.Run(0.4f);
        Assert.Single(Scene.FindAll<RewardWithTimerButton>());
        game.Tap("Gift");
        game.SitThroughShow();

        Assert.Equal((gems, 1f), (Wallet.Amount(CurrencyType.Gem), TimeScale.Current));
        Assert.False(game.Get<RewardVideoHandler_BioMassReward>().Root.Active);
    }

    private static GameHost WithShows()
    {
        var game = new GameHost();
        Template.Named("GameUi").Instantiate();
        new SceneObject("Shows").Add<RewardVideoManager>();
        return game;
    }

    private void Ask(string who = "") => RewardVideoManager.Show("Test", () => _heard.Add(who + "paid"), () => _heard.Add(who + "failed"));
}
