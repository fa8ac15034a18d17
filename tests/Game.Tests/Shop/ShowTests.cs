/*
 * Checks that a request for a rewarded show gets one answer, paid or failed, and that the game
 * runs on at normal speed afterwards. The first tests use WithShows, a bare host with the UI and a
 * RewardVideoManager, and collect the answers to Ask in a list. The later ones play missions and
 * follow a reward to its effect: a revived hero, timed buffs, a camp that returns sooner and a
 * gift after a kill. How a show behaves is set through Faults before it is asked for.
 */
using System.Text.RegularExpressions;
using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Engine.Windows;
using Velmoor.Game.Actors.Bars;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Deaths;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Heroes;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Levels.Spawns;
using Velmoor.Game.Levels.Views;
using Velmoor.Game.Shop;
using Velmoor.Game.Shop.Buffs;
using Velmoor.Game.Shop.Gifts;
using Velmoor.Game.Shop.Products;
using Velmoor.Game.Shop.Rows;
using Velmoor.Game.Shop.Shows;
using Velmoor.Game.Startup;
using Velmoor.Game.Tests.Levels;
using Velmoor.Game.Tests.Missions;
using Velmoor.Game.Ui;
using Velmoor.Services.Ads;

namespace Velmoor.Game.Tests.Shop;

public class ShowTests
{
    /// <summary>
    /// Holds the answers in the order they came, so comparing the whole list also catches a second
    /// or a missing answer. The test framework makes a new instance for each case, so it starts
    /// empty.
    /// </summary>
    private readonly List<string> _heard = [];

    /// <summary>
    /// Looked up on each use and not stored, so that it belongs to the host that is running at that
    /// moment.
    /// </summary>
    private static ClipFaults Faults => HostedServices.Host.Ads.Faults;

    [Theory]
    [InlineData(ClipEnding.Rewarded, 0, false, "paid")]
    [InlineData(ClipEnding.Rewarded, 0.3, false, "paid")]
    [InlineData(ClipEnding.Rewarded, 0.7, false, "failed")] // too late, and it must not pay the next one either
    [InlineData(ClipEnding.ClosedEarly, 0, false, "failed")]
    [InlineData(ClipEnding.Failed, 0, false, "failed")]
    [InlineData(ClipEnding.Rewarded, 0, true, "failed")]
    public void A_request_hears_one_answer_and_leaves_the_game_running(ClipEnding ending, double lateSeconds, bool isUnavailable, string answer)
    {
        using var game = WithShows();
        game.Run(0.3f);
        (Faults.Ending, Faults.RewardIsLate, Faults.IsUnavailable) = (ending, TimeSpan.FromSeconds(lateSeconds), isUnavailable);
        // This ending writes an error, which is announced to the host before the request causes
        // it.
        if (ending == ClipEnding.Failed)
            game.Expect("Rewarded ad show failed for placement 'Test'");

        Ask();
        game.SitThroughShow();
        // The second show is closed early, so a "paid" in its place could only be a reward left
        // over from the first.
        Faults.Ending = ClipEnding.ClosedEarly;
        Ask();
        game.Run(2f);

        Assert.Equal([answer, "failed"], _heard);
        // A show may stop time and darken the screen, and both have to be undone whichever way it
        // ended.
        Assert.Equal((1f, false), (TimeScale.Current, game.Get<UIController>().GeneralBlackScreen.Active));
    }

    [Fact]
    public void Requests_that_wait_meet_or_outlive_the_manager_are_all_answered()
    {
        using var game = WithShows();
        Faults.Ending = ClipEnding.Rewarded;
        // Nothing has run since the manager was added, so these two find it not ready. There is
        // room for one waiting request: the newer one takes the place and the older is told that
        // it failed.
        Ask("replaced ");
        Ask("parked ");
        game.RunUntil(() => RewardVideoManager.Instance!.IsShowingAd);
        // Asked while a show is running, this one is refused at once, which is why its answer
        // comes before that of the parked request.
        Ask("second ");
        game.SitThroughShow();
        Ask("last ");
        // The manager goes while the last request is open, and that request must still be
        // answered.
        RewardVideoManager.Instance!.Object.Destroy();
        game.Run(1f);

        Assert.Equal(["replaced failed", "second failed", "parked paid", "last failed"], _heard);
        Assert.Equal((1f, false), (TimeScale.Current, game.Get<UIController>().GeneralBlackScreen.Active));
    }

    [Theory]
    [InlineData(13, 0)]
    [InlineData(0, 13)]
    public void A_service_or_a_show_that_does_not_start_fails_the_request_after_ten_seconds(int serviceSeconds, int showSeconds)
    {
        using var game = WithShows();
        Faults.Ending = ClipEnding.Rewarded;
        (Faults.InitializationTakes, Faults.StartTakes) = (TimeSpan.FromSeconds(serviceSeconds), TimeSpan.FromSeconds(showSeconds));
        Ask();
        // Longer than the 13 seconds of delay, so the service or show does come up in the end and
        // must not add a second answer.
        game.Pass(18);

        Assert.Equal(["failed"], _heard);
        Assert.Equal((1f, false), (TimeScale.Current, game.Get<UIController>().GeneralBlackScreen.Active));
    }

    [Fact]
    public void Escape_leaves_a_show_as_its_cross_does()
    {
        using var game = WithShows();
        Ask();
        game.RunUntil(() => Scene.Find<ClipView>() is not null);
        game.Run(0.5f);
        game.Push(Key.Escape);
        game.Run(1f);
        Assert.Equal(["failed"], _heard);
        Assert.Null(Scene.Find<ClipView>());
    }

    [Theory]
    [InlineData(12, false)]
    [InlineData(24, true)] // midnight passes during the show, so it was yesterday's
    public void A_watched_show_raises_the_fallen_once_a_day_and_the_golden_ticket_needs_none(int hour, bool canAgain)
    {
        // Starts three seconds before the given hour: 12 gives 11:59:57 with the day far from
        // over, and 24 gives 23:59:57, so that midnight passes before the show is done.
        using var game = MissionScene.Play(9, new GameOptions { StartUtc = new DateTime(2026, 7, 28, 0, 0, 0, DateTimeKind.Utc).AddHours(hour).AddSeconds(-3) });
        var hero = PartyManager.Instance!.LeaderHeroPlayer!;
        hero.KillGameActor(null);
        game.RunUntil(() => Scene.Find<GameOverView>() is not null);
        game.Run(0.5f);
        game.Get<GameOverView>().AdButton.OnClick.Invoke();
        game.RunUntil(() => Scene.Find<ClipView>() is not null);
        game.SkipUntil(() => !RewardVideoManager.Instance!.IsShowingAd);
        // The revival counts for the day on which it was asked for, so after midnight another one
        // is open.
        Assert.Equal((false, canAgain), (hero.IsDead, GameOverView.CanReviveToday));

        Own(CurrencyType.Gem, 1200);
        Checkout.Begin(GameDataManager.Instance.GetGameDataWithKey<IAPData>("GoldenTicket")!, () => { });
        game.Run(0.2f);
        game.Tap("Buttons/Confirm");
        // No step follows the request: with the ticket, the answer comes within the call itself.
        Ask();
        Assert.Equal(["paid"], _heard);
    }

    [Fact]
    public void Buffs_follow_the_hero_for_half_an_hour()
    {
        using var game = MissionScene.Play(20);
        Faults.Ending = ClipEnding.Rewarded;
        var before = Stats();
        var wolfGold = 0;
        DeathResponse_ProjectBase.OnEnemyGoldDropped += (_, gold) => wolfGold = gold;
        // Measured before the first buff, as the base for the gold check below.
        var usualGold = KillWolf();

        game.Tap("RespawnBuff");
        game.Run(0.4f);
        game.Tap("EnemyRespawnTimeReduction/Watch");
        game.SitThroughShow();
        game.Tap("Window/Close");
        game.Run(0.4f);
        game.Tap("Blessings");
        game.Run(0.4f);
        // The respawn buff has its own button and was taken above. These are the ones offered
        // under Blessings.
        foreach (var effect in TimeLimitedBuffManager.StandardEffects)
        {
            game.Tap($"{effect}/Watch");
            game.SitThroughShow();
        }

        // Builds the hero anew, so that the buffs have to hold for the party and not just for the
        // hero who was there when they were taken.
        PartyManager.Instance!.BuildHero(restorePreviousTransform: true, markControlReady: true);
        // Read takes the first number out of the translated description, which holds the text
        // shown to the player against the real effect. An effect without a definition reads as 0.
        var (attack, speed) = (Read(TimeLimitedBuffEffect.AttackAndMagicAttackBonus), Read(TimeLimitedBuffEffect.AttackSpeedBonus));
        Assert.Equal(before + new Vector3(attack, attack, speed), Stats());
        var (gold, respawn) = (Read(TimeLimitedBuffEffect.GoldBonus), Read(TimeLimitedBuffEffect.EnemyRespawnTimeReduction));
        // Adding 0.5 before the cast rounds halves up: a usual 7 gold with a bonus of 50 gives
        // 10.5 and so 11. A respawn text of 20 would mean a multiplier of 0.8.
        Assert.Equal((1f - respawn / 100f, (int)(usualGold * (1f + gold / 100f) + 0.5f)), (TimeLimitedBuffManager.RespawnMultiplier, KillWolf()));

        game.Sleep(TimeSpan.FromMinutes(30));
        // The hero is not rebuilt here, so the bonuses must leave the one who is carrying them.
        Assert.Equal((before, 1f, usualGold), (Stats(), TimeLimitedBuffManager.RespawnMultiplier, KillWolf()));

        // The number that its text promises
        static float Read(TimeLimitedBuffEffect effect) => TimeLimitedBuffManager.Instance!.GetDefinition(effect) is { } row
            ? float.Parse(Regex.Match(Translate.T(row.DescriptionTranslationKey, row.Value), @"\d+").Value)
            : 0f;

        static Vector3 Stats() => new(Stat("Attack"), Stat("MATK"), Stat("AttackSpeed"));

        static float Stat(string name) => PartyManager.Instance!.LeaderHeroPlayer!.GetStat(name).GetFinalValueFloat();

        int KillWolf()
        {
            // Cleared first, so that a kill that drops nothing cannot pass with the amount of the
            // one before.
            wolfGold = 0;
            // Fetched on every call, because the hero is rebuilt between the kills.
            var hero = PartyManager.Instance!.LeaderHeroPlayer!;
            var wolf = Arena.AddFoe("Wolf", hero.Transform.Position + Vector3.UnitZ * 20f);
            wolf.KillGameActor(new AttackMessage { attacker = hero, defender = wolf });
            Assert.True(wolfGold > 1);
            return wolfGold;
        }
    }

    [Fact]
    public void The_respawn_buff_brings_a_beaten_camp_back_sooner()
    {
        using var game = MissionScene.Play(20);
        // Together with the activation distance of 1000 set below, this keeps the camp alive
        // however far away the hero stands.
        game.Get<EnemySpawnDirector>().EnableDistantEnemyPooling = false;
        Faults.Ending = ClipEnding.Rewarded;
        game.Tap("RespawnBuff");
        game.Run(0.4f);
        game.Tap("EnemyRespawnTimeReduction/Watch");
        game.SitThroughShow();
        game.Tap("Window/Close");
        game.Run(0.4f);
        var camp = game.Get<EnemySpawnPoint_ProjectBase>();
        (camp.ActivationDistance, camp.SpawnCooldown, camp.BeginnersCooldown) = (1000f, 5f, null);
        game.RunUntil(() => camp.AliveCount > 0);
        game.Run(0.5f);

        // Works on a copy, since the kills may change the camp's own list while the loop runs.
        camp.Enemies.ToList().ForEach(enemy => enemy.KillGameActor(null));
        game.Run(3.2f);
        // The plain cooldown is 5 seconds. Still empty after 3.2 and filled within one more second
        // means that the buff has shortened it, but not to nothing.
        Assert.Equal(0, camp.AliveCount);
        game.RunUntil(() => camp.AliveCount > 0, withinSeconds: 1f);
    }

    [Theory]
    [InlineData(ItemType.Gems, false)]
    [InlineData(ItemType.Gold, false)]
    [InlineData(ItemType.RawItem, false)]
    [InlineData(ItemType.Gems, true)] // the refusal comes before the request returns
    public void A_kill_brings_one_gift_which_pays_once_and_lets_the_game_run_on(ItemType kind, bool isUnavailable)
    {
        using var game = MissionScene.Play(20);
        (Faults.Ending, Faults.IsUnavailable) = (ClipEnding.Rewarded, isUnavailable);
        Screen.Resize(540, 960);
        var gifts = game.Get<RewardWithTimerManager>();
        (gifts.RewardInterval, gifts.WeightToGetNothing) = (1f, 0);
        // The kind under test is given the one weight that is not zero, so the draw cannot turn
        // out otherwise.
        gifts.WeightToGetGolds = kind == ItemType.Gold ? 1 : 0;
        gifts.WeightToGetGems = kind == ItemType.Gems ? 1 : 0;
        gifts.WeightToGetUniversalRawMaterial = kind == ItemType.RawItem ? 1 : 0;
        // Just over the interval of one second, so a gift is due and waits for a kill.
        game.Run(1.1f);

        StatsBarBoss.SetMenuButtonsVisible(false); // as in a boss's room
        Deeds.Kill("Wolf");
        Assert.Empty(Scene.FindAll<RewardWithTimerButton>());
        StatsBarBoss.SetMenuButtonsVisible(true);
        // Two kills after a single interval must still bring one gift, which Assert.Single checks
        // below.
        Deeds.Kill("Wolf", times: 2);
        game.Run(0.4f);
        // The label has one character in front of the number, which is cut off before parsing.
        var shown = int.Parse(Assert.Single(Scene.FindAll<RewardWithTimerButton>()).AmountText.Text[1..]);
        Assert.False(gifts.PlayTimePanel.Active); // in an upright window the row has no room for both
        var before = Owned();
        var hunter = Arena.AddFoe("Wolf", Travel.Hero.Transform.Position + Vector3.UnitX * 12f);
        hunter.SetToAlert(invokeOthers: false);
        game.Run(20f); // nobody can look at it in a fight
        // The fight has to end before the tap. The gift is still there after its 20 seconds, so
        // that time was not counted against it.
        hunter.Object.Destroy();
        game.Tap("Gift");
        game.SitThroughShow();

        Assert.True(shown > 0);
        // A refused show pays nothing, and otherwise the amount must be the one that the button
        // showed, paid once.
        Assert.Equal((isUnavailable ? 0 : shown, 1f), (Owned() - before, TimeScale.Current));
        Assert.False(game.Get<RewardVideoHandler_BioMassReward>().Root.Active);

        long Owned() => kind == ItemType.RawItem
            ? RawItemSaveData.GetAmount("UniversalRawMaterial")
            : Wallet.Amount(kind == ItemType.Gold ? CurrencyType.Gold : CurrencyType.Gem);
    }

    /// <summary>
    /// The manager is added but has not run yet when this returns, so a test that wants it ready
    /// lets the game run first.
    /// </summary>
    private static GameHost WithShows()
    {
        var game = new GameHost();
        Template.Named("GameUi").Instantiate();
        new SceneObject("Shows").Add<RewardVideoManager>();
        return game;
    }

    /// <summary>
    /// The name in front tells requests apart when several are open. The placement Test is also the
    /// one named in the expected error.
    /// </summary>
    private void Ask(string who = "") => RewardVideoManager.Show("Test", () => _heard.Add(who + "paid"), () => _heard.Add(who + "failed"));
}
