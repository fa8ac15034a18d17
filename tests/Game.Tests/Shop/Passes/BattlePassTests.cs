/*
 * Plays the battle pass through a running game: the tests tap its screen, move time on, and
 * compare what the wallet, the save records and the panels then hold. Balances are read before a
 * claim, so that a gain can be checked as a difference and not as a fixed total. The date decides
 * which season's record and rules are in use, so a test that needs a certain month sets the start
 * time or the date override before it reads them. Waits between taps are part of the scenario,
 * since windows and switches take effect as the game runs.
 */
using Velmoor.Engine.Input;
using Velmoor.Engine.Storage;
using Velmoor.Engine.Ui;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Clock;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Purchases;
using Velmoor.Game.Items.RewardViews;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Missions.Dailies;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Passes;
using Velmoor.Game.Shop.Passes.Records;
using Velmoor.Game.Shop.Passes.Views;
using Velmoor.Game.Startup;
using Velmoor.Game.Tests.Missions;
using Velmoor.Game.Tests.Startup;
using Velmoor.Game.Ui;
using Velmoor.Services.Embedded;
using static Velmoor.Game.Shop.Passes.BattlePassManager;
using static Velmoor.Game.Tests.Missions.Deeds;

namespace Velmoor.Game.Tests.Shop.Passes;

public class BattlePassTests
{
    private const int Day = 86400;

    private static readonly string[] Passes = [DefaultPassKey, UniversalMaterialPassKey, UpgradeMaterialPassKey];

    /// <summary>
    /// Fetched anew at each use, so that after a change of date the same name gives the record of
    /// the month then in force. Keeping it in a local across such a change would test the old
    /// season.
    /// </summary>
    private static BattlePassSaveData Main => BattlePassSaveData.GetBattlePassSaveData(DefaultPassKey);

    /// <summary>
    /// The 75 experience reaches Tier 2 but not Tier 3, so one reward is within reach and the next
    /// must be paid for. The paid unlock lifts the experience to 100.
    /// </summary>
    [Fact]
    public void Dailies_fill_all_passes_a_reward_is_given_once_and_gems_open_the_next_tier()
    {
        using var game = MissionScene.Play(20);
        // ToList fixes the choice before the missions are changed; a query left open would be
        // sorted again by the values that the next line alters.
        var dailies = SaveHandler.GetAll<DailyMissionSaveData>().OrderByDescending(mission => mission.ObjectiveReached).Take(3).ToList();
        dailies.ForEach(mission => mission.SetToObjectiveReached());
        game.Get<DailyMissionManager>().Get<PopUpUIHandler>().OpenPopUpView();
        game.Run(0.3f);
        game.Tap(dailies[0].GetMissionData()!.Key + "/Claim");
        game.Run(0.6f);
        UIController.PressBack();
        Assert.All(Passes, pass => Assert.Equal(75, BattlePassSaveData.GetBattlePassSaveData(pass).BattlePassExperience));

        game.Tap("Features/MainPass");
        game.Run(0.5f);
        var (keys, gems) = (Wallet.Amount(CurrencyType.SilverKey), Wallet.Amount(CurrencyType.Gem));
        // The same reward is tapped twice and then one of a tier not yet reached. The gain of just
        // 2 keys, with the gems unchanged, shows that the second and third taps gave nothing.
        TapAndGoOn(game, "Tier 2/Rewards/Tracks/Freepass/State");
        TapAndGoOn(game, "Tier 2/Rewards/Tracks/Freepass/State");
        TapAndGoOn(game, "Tier 3/Rewards/Tracks/PremiumPass/State");
        Assert.Equal((keys + 2, gems), (Wallet.Amount(CurrencyType.SilverKey), Wallet.Amount(CurrencyType.Gem)));

        // Enough for one unlock at 80 but not for two: after paying, and with the 15 gems of the
        // reward, 139 - 80 + 15 = 74 remain.
        Own(CurrencyType.Gem, 139);
        TapAndGoOn(game, "Tier 3/UnlockNow/Unlock");
        Assert.Equal(139, Wallet.Amount(CurrencyType.Gem)); // the question comes first
        game.Run(0.3f);
        TapAndGoOn(game, "Buttons/Confirm");
        TapAndGoOn(game, "Tier 3/Rewards/Tracks/PremiumPass/State");
        // Calls the unlock directly, without the question. With 74 gems left it must change
        // neither the experience nor the balance.
        BattlePassRewards.UnlockTier(DefaultPassKey);
        Assert.Equal((100, 139 - 80 + 15), (Main.BattlePassExperience, Wallet.Amount(CurrencyType.Gem)));

        // Writes to the database are queued, so they must be flushed before the stored value is
        // read back. The path ends in 1 for what the screen calls Tier 2, as tiers are counted
        // from zero in the saves.
        game.Await(SaveHandler.FlushPendingWritesAsync());
        var stored = HostedServices.Database.Root().Child($"users/{SaveHandler.UserGuid}/BattlePassRewardSaves/2026-05:apr-2026-reset-1:1");
        Assert.Equal(true, game.Await(stored.Child("FreeRewardClaimed").ReadAsync()).Value);
    }

    [Fact]
    public void One_tap_claims_all_that_waits_in_one_window()
    {
        using var game = MissionScene.Play(20);
        BattlePassSaveData.AddExperienceToAllActivePasses(200);
        BattlePassView.Open(DefaultPassKey);
        game.Run(0.5f);
        // The list and its silver must be worked out before the tap, because claiming empties what
        // FindDue returns.
        var due = BattlePassRewards.FindDue(DefaultPassKey);
        var silver = due.SelectMany(claim => GetItemsData.FetchGetItemList(BattlePassRewards.GetReward(claim.Row, claim.Track)!.GetItems))
            .Where(item => item.itemType == ItemType.SilverKey).Sum(item => item.value);
        var (keys, windows) = (Wallet.Amount(CurrencyType.SilverKey), 0);
        GetItemHandler.OnGetItems += (_, _) => windows++;

        game.Tap("ClaimAll");
        // Enter follows the tap with no run between them. One window and a single gain of silver
        // show that the two inputs together do not pay twice.
        game.Push(Key.Enter);
        game.Run(0.5f);

        Assert.Equal((11, 1, keys + silver), (due.Count, windows, Wallet.Amount(CurrencyType.SilverKey)));
        Assert.Empty(BattlePassRewards.FindDue(DefaultPassKey));
        var page = game.Get<BattlePassPanelBinding>();
        Assert.False(page.ClaimAllButton.Object.Active);
        Assert.EndsWith("(you have 1)", page.FeaturedText.Text); // nobody should buy the way to a companion without knowing
    }

    /// <summary>
    /// The tap comes with less than 2 seconds of June left. An answer after 0.9 seconds can still
    /// fall on the same day, while one after 3 seconds comes in the next day and month, when the
    /// offer must have lapsed.
    /// </summary>
    [Theory]
    [InlineData(0.9f, true)] // the last moment of the month
    [InlineData(3f, false)]
    public void The_question_for_a_tier_ends_with_its_day(float secondsUntilAnswer, bool opens)
    {
        using var game = MissionScene.Play(20, new GameOptions { StartUtc = new DateTime(2026, 6, 30, 23, 58, 0, DateTimeKind.Utc) });
        BattlePassView.Open(DefaultPassKey);
        // Exactly the price of one tier, so a purchase leaves 0 and a lapsed question leaves the
        // whole sum.
        Own(CurrencyType.Gem, BattlePassRewards.TierUnlockGems);
        game.RunUntil(() => GameTimerManager.SecondsToNextDay() < 2, withinSeconds: 120f);
        game.Tap("Tier 2/UnlockNow/Unlock");

        game.Run(secondsUntilAnswer);
        // In the late case the question should have closed by itself and there is no button to
        // tap. Were it still open, it would be confirmed here, and the check of the gems would
        // fail.
        if (UIController.IsShowing(PurchaseConfirmationView.Shop))
            game.Tap("Buttons/Confirm");

        Assert.Equal((opens ? 0 : BattlePassRewards.TierUnlockGems, false), (Wallet.Amount(CurrencyType.Gem), UIController.IsShowing(PurchaseConfirmationView.Shop)));
    }

    [Fact]
    public void Every_reward_of_a_season_can_be_taken_and_the_next_month_begins_anew_on_the_open_screen()
    {
        using var game = MissionScene.Play(20, new GameOptions { StartUtc = new DateTime(2026, 6, 30, 12, 0, 0, DateTimeKind.Utc) });
        BattlePassSaveData.AddExperienceToAllActivePasses(5000); // passes over all tiers
        // The tier is an index from zero, so 49 is the last of 50, while the progress counts to
        // 50. The surplus experience must not run past the end.
        Assert.Equal((49, 50), (Main.BattlePassTier(), Main.GetCurrentBattlepassRankProgress()));
        var companion = GetMonthlyUniqueEquipmentData()!;
        var (grants, pieces) = (0, SaveHandler.GetAll<UniqueEquipmentSaveData>());
        GetItemHandler.OnGetItems += (_, _) => grants++;

        BattlePassView.Open(DefaultPassKey);
        foreach (var (tab, tiers) in new[] { ("Scrolls", 30), ("Whatsits", 30), ("Moon", 50) })
        {
            game.Step(0.3f);
            game.Tap("Window/Passes/" + tab);
            game.Step(0.3f);
            // The containers are gathered once, right after this wait, so the panels must have
            // reached the tab's number of tiers first.
            game.RunUntil(() => Scene.FindAll<BattlePassTierPanel>().Count == tiers);
            foreach (var reward in Scene.FindAll<BattlepassItemContainer>())
            {
                Assert.True(reward.ClaimNoti.Active);
                reward.ClaimReward();
                // Each claim opens a reward window; it is removed at once so that the next Get
                // meets the window of its own claim.
                game.Get<GetItemView>().Object.Destroy();
                Assert.True(reward.ClaimedPanel.Active);
            }
        }

        // A row pays once on each of two tracks, and once more if it has a super reward: two plain
        // rows and one with a super reward make 2 + 2 + 3 = 7 grants.
        Assert.Equal(Passes.SelectMany(GetRewardData).Sum(row => row.HasSuperReward() ? 3 : 2), grants);
        Assert.Equal(9, SaveHandler.GetAll<UniqueEquipmentSaveData>().Except(pieces).Count(piece => piece.ID == companion.ID));
        Assert.DoesNotContain(Passes, HasClaimableReward);

        // From noon on 30 June a whole day leads to noon on 1 July, with the screen left open, so
        // it must turn to the new season without being opened again.
        game.Step(Day);
        game.SkipUntil(() => game.Get<BattlePassPanelBinding>().TierText.Text == "1");
        Assert.All(Passes, pass => Assert.Equal(0, FindFirstClaimableTier(pass)));
        Assert.NotEqual(companion, GetMonthlyUniqueEquipmentData());
    }

    [Fact]
    public void The_screen_follows_the_switches_of_the_operators_and_of_the_month()
    {
        // Declared before the game because using declarations are disposed in reverse order: the
        // game ends while its server still exists.
        using var server = new EmbeddedServer(TimeProvider.System);
        using var game = MissionScene.Play(20, Devices.On(server));
        ApplyTargetDateOverride(new DateOnly(2026, 5, 31));
        BattlePassView.Open(DefaultPassKey);
        game.Run(1.1f);
        var view = game.Get<BattlePassView>();

        // The value is text with spaces and capitals around the word, and must still count as off.
        // The open view then moves to another pass.
        server.Publish("FeatureFlags/BattlePassEnabledByPass/MainBattlePass/05", "\" FALSE \"");
        game.RunUntil(() => view.GetSelectedPassKey() == UniversalMaterialPassKey);
        // A pass that is switched off still gathers experience, but reports nothing to claim.
        BattlePassSaveData.AddExperienceToAllActivePasses(10);
        Assert.Equal((10, false), (Main.BattlePassExperience, HasClaimableReward(DefaultPassKey)));

        // An unreadable value must leave the earlier off in place. As that gives nothing to wait
        // for, the test waits for the switch published after it, then reads the stored value with
        // 1 as the fallback, so that a missing entry fails too.
        server.Publish("FeatureFlags/BattlePassEnabledByPass/MainBattlePass/05", "2"); // neither on nor off
        server.Publish("FeatureFlags/BattlePassEnabledByPass/UniversalMaterialPass/06", "0");
        game.RunUntil(() => !BattlePassFeatureGate.IsEnabledForPass(UniversalMaterialPassKey, month: 6));
        Assert.Equal(0, Preferences.GetInt("KIV_REMOTE_FEATURE_BATTLE_PASS_ENABLED_PASS_MainBattlePass_MONTH_05", otherwise: 1));

        ApplyTargetDateOverride(new DateOnly(2026, 6, 1));
        game.RunUntil(() => view.GetSelectedPassKey() == DefaultPassKey);

        server.Publish("FeatureFlags/BattlePassEnabled", "false");
        game.RunUntil(() => !view.Exists());
        Assert.Empty(Scene.FindAll<BattlePassButton>());
    }

    [Theory]
    [InlineData(3, 120, 4, false)] // tiers of 25
    [InlineData(4, 120 + 60, 3, true)] // takes over what was there before seasons
    [InlineData(5, 5000, 29, false)] // a short month
    public void Three_months_of_2026_have_rules_of_their_own(int month, int experience, int tier, bool isFirstRewardClaimed)
    {
        using var game = MissionScene.Play(20);
        // Existing reward records are cleared first, so that a claimed first reward can come only
        // from the record planted below, which has the plain key "0" and no season.
        SaveHandler.RemoveAll<BattlePassRewardSaveData>();
        SaveHandler.Set(new BattlePassSaveData { BattlePassExperience = 60 });
        SaveHandler.Set(new BattlePassRewardSaveData { KEY = "0", FreeRewardClaimed = true });
        ApplyTargetDateOverride(new DateOnly(2026, month, 1));

        // Of the planted 60, only April keeps anything: 120 + 60 = 180. March gives 120, which is
        // 4 full tiers of 25, and May stops at index 29, the last of 30 tiers.
        Main.AddBattlePassExperience(month == 5 ? 5000 : 120);

        var first = BattlePassRewardSaveData.CreateNewSave(0, DefaultPassKey)!;
        Assert.Equal((experience, tier, isFirstRewardClaimed), (Main.BattlePassExperience, Main.BattlePassTier(), first.FreeRewardClaimed));
    }

    /// <summary>
    /// Taps, removes the reward window if the tap opened one, and steps once so that the next tap
    /// meets the updated screen. A tap that gives nothing is allowed, hence the null check.
    /// </summary>
    private static void TapAndGoOn(GameHost game, string name)
    {
        game.Tap(name);
        Scene.Find<GetItemView>()?.Object.Destroy();
        game.Step();
    }
}
