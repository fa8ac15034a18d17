using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors.Bars;
using Velmoor.Game.Analytics;
using Velmoor.Game.Clock;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Gear.Merging;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Views.Party;
using Velmoor.Game.Hud;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Crafting;
using Velmoor.Game.Items.Inventory;
using Velmoor.Game.Items.Purchases;
using Velmoor.Game.Items.RewardViews;
using Velmoor.Game.Levels;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Tutorial.Dialogue;
using Velmoor.Game.Missions.Tutorial.Highlight;
using Velmoor.Game.Save;
using Velmoor.Game.Shop;
using Velmoor.Game.Shop.Offers;
using Velmoor.Game.Shop.Offers.Records;
using Velmoor.Game.Shop.Offers.Rules;
using Velmoor.Game.Shop.Offers.Views;
using Velmoor.Game.Shop.Passes;
using Velmoor.Game.Shop.Passes.Records;
using Velmoor.Game.Shop.Products;
using Velmoor.Game.Startup;
using Velmoor.Game.Tests.Items;
using Velmoor.Game.Tests.Levels;
using Velmoor.Game.Tests.Missions;
using Velmoor.Game.Tests.Startup;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;
using static Velmoor.Game.Tests.Missions.Deeds;

namespace Velmoor.Game.Tests.Shop.Offers;

public class OfferTests
{
    private const int Hour = 3600;
    private const string Pass = BattlePassManager.DefaultPassKey;

    private static PopupBundleManager Manager => PopupBundleManager.Instance!;
    private static string? Shown => Scene.Find<PopupBundleView>()?.CurrentBundleKey;
    private static IEnumerable<string> Active => Manager.GetActiveBundles().Select(data => data.Key);

    [Fact]
    public void A_cart_that_was_taken_on_a_Sunday_comes_again_on_Monday()
    {
        using var game = MissionScene.Play(20, new GameOptions { StartUtc = new DateTime(2026, 7, 26, 18, 0, 0, DateTimeKind.Utc) });
        var cart = Manager.GetBundleByKey("SundayCart")! with { PopChance = 1f, BypassProactivePopupThrottle = true };
        Manager.BundleDatas = [cart];
        Rewards.Give("Gold(1000000)");
        Manager.Popups.TryPopBundle(cart);
        game.RunUntil(() => Shown == cart.Key);
        game.Run(0.5f);
        Checkout.Begin(cart.Product, () => { });
        game.Run(0.3f);
        game.Get<PurchaseConfirmationView>().PurchaseButton.OnClick.Invoke();
        game.RunUntil(() => Shown is null);

        game.Sleep(TimeSpan.FromHours(7));
        game.Run(1f);
        Assert.Null(PopupBundleManager.GetBundleSkipReason(cart));
    }

    [Fact]
    public void The_welcome_basket_follows_mission_3_stays_as_an_offer_and_gives_once()
    {
        using var game = MissionScene.Play(3);
        game.Get<MenuButtonsManager>().Enabled = false; // its lesson comes first
        Mission.SetToObjectiveReached();
        game.SkipUntil(() => Shown is not null);
        Assert.Equal(("WelcomeBasket", 4), (Shown, Mission.ID));
        Assert.False(TutorialManager.HasActiveOrQueuedDialogue);

        game.Run(0.3f);
        game.Tap("Chapter_0_WelcomeBundle/Window/Close");
        game.Run(0.3f);
        PartyManager.Instance!.LeaderHeroPlayer!.OnStartMoving.Invoke();
        string[] funnel = ["PopupBundleShown", "PopupBundleClosed", "MovedAfterPopupBundleClose"];
        Assert.All(funnel, step => Assert.Equal(1, TimesSent("MainMission:3:" + step)));

        var gold = Wallet.Amount(CurrencyType.Gold);
        game.Get<MenuButtonsManager>().Enabled = false; // no lesson in the way
        game.Tap("PopupBundleButton_WelcomeBasket");
        Assert.False(Manager.OpenBundlePopupForButton("WelcomeBasket"));
        var product = game.Get<PopupBundleView>().Product;
        product.Purchase();
        product.Purchase();
        game.Run(0.3f);

        Assert.Equal((gold + 510, null), (Wallet.Amount(CurrencyType.Gold), Shown));
        Assert.Null(Scene.FindByName("PopupBundleButton_WelcomeBasket"));
    }

    [Fact]
    public void Each_deed_brings_its_own_offer()
    {
        using var game = PlayWithOffers(
            data => data with { PopChance = 1f, BypassProactivePopupThrottle = true, SuppressProactivePopup = false }, mission: 19);
        var all = Manager.BundleDatas;
        var fourFifths = (int)MathF.Ceiling(Mission.GetEffectiveTargetValue() * 0.8f);
        (string Offer, Action? NotEnough, Action Deed)[] cases =
        [
            ("LastMile", () => Kill("WebTailor", times: fourFifths - 1), () => Kill("WebTailor")),
            ("TrophyShelf", () => Kill("Wolf"), KillElite),
            ("OneMoreChest", () => Rewards.Give("GetEquipment(Bucket)"), () => OpenChest(game)),
            ("BadgerLoan", null, () => Wallet.TryPay(CurrencyType.Gold, int.MaxValue)),
            ("KeyRing", null, () => Wallet.TryPay(CurrencyType.MagicKey, int.MaxValue)),
            ("SpareLantern", null, () => Wallet.TryPay(CurrencyType.EndlessDungeonPremiumKey, int.MaxValue)),
            ("SpareWhatsits", null, () => CraftSocks(game, "Gold(1000)")),
            ("SecondHands", null, () => CraftSocks(game, "GetRawItem(MeadowWool:3);GetRawItem(RiverPebble:3)")),
            ("PolishKit", null, () => MergeDoughnuts(game)),
            ("Horseshoes", null, () => PartySaveData.GetPartySaveData().SaveWaystoneLocation("NorthernForest", Vector3.Zero)),
            ("GateTip", null, () => PayGate(1)),
            ("HomeCooking", null, () => GoToMillHill(game)),
            ("StrangersFavour", null, () => game.Meet("Wenna")),
            ("WolfWhistle", () => Kill("Grubbin"), () => Kill("Wolf")),
            ("HoleInThePurse", () => ItemSystem.GetCurrency(CurrencyType.Gold, 399), () => ItemSystem.GetCurrency(CurrencyType.Gold, 400)),
            ("PocketFluff", () => ItemSystem.GetRawItem(5, 1), () => ItemSystem.GetRawItem(5, 2)),
            ("ElbowGrease", null, () => Upgrade("Health")),
            ("UnderTheMat", () => Wallet.TryPay(CurrencyType.Gold, int.MaxValue), () => Wallet.TryPay(CurrencyType.Gem, int.MaxValue)),
            ("NewFriend", null, () => WelcomeHero(game)),
            ("ShowCase", () => ItemSystem.GetNewUniqueEquipment(801, tier: 2), () => ItemSystem.GetNewUniqueEquipment(801, tier: 3)),
            ("ForestPicnic", () => game.GoTo("MillHill"), () => game.GoTo("NorthernForest")),
            ("Bandages", () => { Fall(game); Fall(game); }, () => Fall(game)),
            ("SundayCart", () => game.Step(24 * Hour), () => game.Step(7 * 24 * Hour)),
        ];

        foreach (var (offer, notEnough, deed) in cases)
        {
            Manager.BundleDatas = [.. all.Where(data => data.Key == offer)];
            notEnough?.Invoke();
            game.Step(0.2f);
            Assert.Null(Shown);

            deed();
            var until = Time.UnscaledNow + 10f;
            game.SkipUntil(() => Shown is not null || Time.UnscaledNow > until);
            Assert.Equal(offer, Shown);
            Assert.Contains(offer, Active);
            UIController.CloseUIImmediately(game.Get<PopupBundleView>().Object);
        }

        var others = all.Where(data => !data.RequireChapterWaystone).Select(data => data.Key).Except(cases.Select(known => known.Offer));
        Assert.Equal(["WelcomeBasket", "AuntiesLetter", "WarmSoup", "ThirdTimeTea"], others); // each has a test of its own
    }

    [Fact]
    public void Who_was_away_gets_the_free_soup_before_what_has_a_price()
    {
        using var game = PlayWithOffers(data => data with { PopChance = 1f });
        var screen = UIController.PopupUI(Template.Named("InventoryOverview"), UILayers.Screens);
        foreach (var offer in new[] { "SundayCart", "WarmSoup" })
            Manager.Popups.TryPopBundle(Manager.GetBundleByKey(offer)!);
        Assert.Null(Shown);

        UIController.CloseUIImmediately(screen);
        game.SkipUntil(() => Shown is not null);

        Assert.Equal("WarmSoup", Shown);
    }

    [Fact]
    public void The_third_fall_of_a_session_brings_tea()
    {
        using var game = PlayWithOffers(data => data with { PopChance = data.Key == "ThirdTimeTea" ? 1f : 0f });
        for (var falls = 0; falls < 3; falls++)
        {
            game.Step(0.2f);
            Assert.Null(Shown);
            Fall(game);
        }

        game.SkipUntil(() => Shown == "ThirdTimeTea");
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_offer_waits_for_a_dialogue_and_for_a_lesson(bool isLesson)
    {
        using var game = PlayWithOffers(data => data with { PopChance = data.Key == "WolfWhistle" ? 1f : 0f }, mission: isLesson ? 4 : 5);
        if (isLesson)
            game.SkipUntil(() => Scene.Find<SharedButtonTutorialOverlay>() is { IsBlocking: true });
        else
            Mission.SetToObjectiveReached();
        game.RunUntil(() => isLesson || Scene.Find<TutorialPanel>() is not null);

        Kill("Wolf");
        game.Run(1f);
        Assert.Null(Shown);

        if (isLesson)
        {
            game.Push(Key.Enter);
            game.TapPointedAt("Open");
            game.RunUntil(() => GetItemView_Chest.IsOpen);
            game.CloseRewards();
            Assert.Null(Shown);
            game.TapPointedAt("Close");
        }

        game.Get<MenuButtonsManager>().Enabled = false; // the next lesson would come first
        game.SkipUntil(() => Shown == "WolfWhistle");
        game.Run(0.5f);
        Assert.False(TutorialManager.HasActiveOrQueuedDialogue || Scene.Find<SharedButtonTutorialOverlay>() is { IsBlocking: true });
    }

    [Fact]
    public void Of_the_shortages_met_in_the_shop_the_most_urgent_is_answered_outside()
    {
        using var game = PlayWithOffers(data => data with { PopChance = data.ContextualCurrencyTypes.Length > 0 ? 1f : 0f });
        var shop = game.Enter();
        foreach (var currency in (CurrencyType[])[CurrencyType.SilverKey, CurrencyType.Gem, CurrencyType.MagicKey])
            Wallet.TryPay(currency, int.MaxValue);
        Assert.Null(Shown);

        shop.CloseView();
        game.SkipUntil(() => Shown == "UnderTheMat");
        Assert.Equal(1, TimesSent("ContextualOffer:CurrencyShortage:Blocked:QueueHeld"));
    }

    [Fact]
    public void An_offer_waits_for_a_free_screen_keeps_the_next_away_and_ends_with_its_time()
    {
        using var game = PlayWithOffers(data => data with { PopChance = data.Key is "WolfWhistle" or "UnderTheMat" ? 1f : 0f });
        var bag = UIController.PopupUI(Template.Named(nameof(InventoryOverview)), UILayers.Screens);
        Kill("Wolf");
        game.Run(0.2f);
        Assert.Null(Shown);
        Assert.Empty(Active);

        UIController.CloseUIImmediately(bag);
        game.SkipUntil(() => Shown == "WolfWhistle");
        game.Step(24 * Hour);
        game.SkipUntil(() => Shown is null);
        Assert.Empty(Active);

        Wallet.TryPay(CurrencyType.Gem, int.MaxValue);
        game.Run(10f);
        Assert.Null(Shown);
        Assert.Equal(1, TimesSent("ContextualOffer:CurrencyShortage:Blocked:session_limit_reached"));
    }

    [Fact]
    public void Only_the_furthest_chapter_pops_up_and_a_boss_comes_first()
    {
        using var game = PlayWithOffers(data => data with { PopChance = data.RequireChapterWaystone ? 1f : 0f }, mission: 60);
        var boss = Arena.AddFoe("Gulp", PartyManager.Instance!.LeaderHeroPlayer!.Transform.Position + Vector3.UnitZ * 9f);
        boss.SetToAlert(invokeOthers: false);
        Manager.RefreshChapterBundlePopups();
        game.Run(0.1f);
        Assert.Null(Shown);

        boss.Object.Destroy();
        game.SkipUntil(() => Shown is not null);
        var handled = PopupBundleThrottleSaveData.GetSave().HandledChapterPopupKeys;
        Assert.Equal(handled.Max(), Shown);
        Assert.Contains("Chapter_0_0", handled.SkipLast(1));
    }

    [Fact]
    public void Once_a_parcel_is_taken_the_one_before_it_has_the_button()
    {
        using var game = MissionScene.Play(60);
        var parcels = Manager.BundleDatas.Where(data => data.RequireChapterWaystone && data.IsChapterUnlocked()).ToList();
        parcels.ForEach(parcel => Manager.Active.ActivateBundleAtOnce(parcel, GameTimerManager.LocalTimeTick));

        Checkout.WriteDown(parcels[^1].Product);
        Manager.Active.RestoreActiveBundles();

        Assert.Equal(parcels[^2], Assert.Single(Scene.FindAll<PopupBundleButton>(), button => parcels.Contains(button.Bundle)).Bundle);
    }

    [Fact]
    public void Every_offer_gives_what_it_shows_for_its_price_once()
    {
        using var game = MissionScene.Play(20);
        ItemSystem.GetCurrency(CurrencyType.Gold, 5_000_000);
        ItemSystem.GetCurrency(CurrencyType.Gem, 500);
        foreach (var data in Manager.BundleDatas.Where(data => data.IsOnSale()))
        {
            data.Product.TryGetPrice(out _, out var price);
            var goods = Shopping.CountGoods() - price + data.Product.GetRewards().Sum(item => item.value);
            var wallet = Shopping.WalletAfter(data.Product);

            Manager.OpenBundlePopup(data);
            game.Step(0.3f);
            game.Tap("Window/Price/Take");
            game.Step(0.3f);
            if (price > 0)
                game.Tap("Confirm");
            game.SkipUntil(() => Shown is null);
            game.CloseRewards();

            Assert.Equal((data.Key, goods), (data.Key, Shopping.CountGoods()));
            Assert.Equal(wallet, Shopping.ReadWallet());
            Assert.False(data.IsOnSale());
        }
    }

    [Fact]
    public void An_offer_without_a_row_is_a_present_of_its_own_reward()
    {
        using var game = MissionScene.Play(20);
        var present = new PopupBundleData
        {
            Key = "Lost_VIPGemsPopupBundleData",
            RewardContentType = ContentType.Gems,
            RewardAmount = 70,
            UnlimitedTime = true,
        };
        Manager.BundleDatas = [present];
        var gems = Wallet.Amount(CurrencyType.Gem);

        Manager.OpenBundlePopup(present);
        game.Step(0.3f);
        Assert.Equal("Lost VIPGems", game.Get<PopupBundleView>().Content.TitleText.Text);
        game.Tap("Window/Price/Take");
        game.SkipUntil(() => Shown is null);

        Assert.Equal((gems + 70, false), (Wallet.Amount(CurrencyType.Gem), present.IsOnSale()));
    }

    [Fact]
    public void A_renamed_offer_keeps_its_record_and_gets_its_button_back_when_it_comes_again()
    {
        using var game = PlayWithOffers(data => data.Key == "WolfWhistle"
            ? data with { PopChance = 1f, LegacySaveKeys = ["DogWhistle"] }
            : data with { PopChance = 0f });
        new PopupBundleSaveData { KEY = "DogWhistle" }.MarkPopped(GameTimerManager.LocalTimeTick);
        Manager.Active.RestoreActiveBundles();
        var button = game.Get<PopupBundleButton>().Object;
        game.Sleep(TimeSpan.FromHours(25));
        Assert.False(button.Active);

        Kill("Wolf");
        game.SkipUntil(() => Shown == "WolfWhistle");
        game.Step();

        Assert.True(button.Active);
        Assert.True(game.Get<PopupBundleView>().TimerText.Object.Active);
        Assert.Null(SaveHandler.GetWithKey<PopupBundleSaveData>("WolfWhistle"));
    }

    [Theory]
    [InlineData(20, true, "Proactive popup suppressed by bundle data. bundleKey=WolfWhistle")]
    [InlineData(2, false, "TryPopBundle mission requirement not met. bundleKey=WolfWhistle, requiredCompletedMissionId=3")]
    public void The_trace_says_why_an_offer_stays_away(int mission, bool isSilent, string reason)
    {
        using var game = PlayWithOffers(data => data with { PopChance = 1f, SuppressProactivePopup = isSilent }, mission);
        var lines = new List<string>();
        Log.Listen(line => lines.Add(line.Text));
        Manager.EnableDebugLogs = true;

        Manager.Popups.TryPopBundle(Manager.GetBundleByKey("WolfWhistle")!);

        Assert.Equal((null, isSilent), (Shown, Active.Contains("WolfWhistle")));
        Assert.Contains(reason, lines[^1]);
    }

    [Theory]
    [InlineData(0, "Soup", 5, 0, "global cooldown active")]
    [InlineData(0, "Soup", 6, 0, null)]
    [InlineData(0, "Soup", 6, 1, "session limit reached")]
    [InlineData(0, "tea", 23, 0, "bundle cooldown active")]
    [InlineData(0, "Soup", -1, 0, "clock is earlier than saved throttle state")]
    [InlineData(1, "Soup", 13, 0, "daily limit reached")]
    [InlineData(1, "Soup", 23, 0, null)] // the next day
    [InlineData(2, "Soup", 3, 1, null)]
    [InlineData(7, "Soup", 3, 0, "global cooldown active")]
    public void The_limits_count_from_a_popup_at_one_in_the_morning(int profile, string offer, int hoursLater, int shownThisSession, string? reason)
    {
        const long first = (100 * 24 + 1) * Hour * 1000L;
        var record = new PopupBundleThrottleSaveData();
        record.RecordPopup("Tea", first, PopupBundleContextualCondition.None, "");
        var limits = PopupBundleFrequencyConfig.ResolveProfile(profile);
        Assert.Equal(reason, limits.GetProactivePopupBlockReason(record, offer, first + hoursLater * Hour * 1000L, shownThisSession));
    }

    [Theory]
    [InlineData(3, 4, false)]
    [InlineData(4, 5, true)]
    [InlineData(7, 10, false)]
    [InlineData(8, 10, true)]
    [InlineData(10, 10, false)]
    public void A_mission_is_nearly_done_from_four_fifths(int current, int target, bool isNear) =>
        Assert.Equal(isNear, OfferObjectives.IsNearComplete(current, target));

    [Fact]
    public void A_new_account_gets_its_letter_without_a_popup()
    {
        using var game = Starting.Playing();
        game.Run(0.2f);
        Assert.Equal(["AuntiesLetter"], Active);
        Assert.Null(Shown);
    }

    [Theory]
    [InlineData(3, 1, "WelcomeBasket", true)] // the game was closed before it could show
    [InlineData(20, 23, "WarmSoup", false)]
    [InlineData(20, 25, "WarmSoup", true)]
    public void The_next_start_brings_what_is_due_and_remembers_what_was_taken(int mission, int hoursAway, string offer, bool isShown)
    {
        using var folder = new AccountFolder();
        var options = folder.Options;
        using (var first = MissionScene.Play(mission, options))
        {
            Mission.MissionComplete();
            BattlePassRewards.ClaimReward(Pass, BattlePassManager.GetRewardData(Pass, 0)!, BattlePassRewardTierType.Freepass, Manager.Transform);
            SaveHandler.Set(new PopupBundleThrottleSaveData { HandledChapterPopupKeys = ["Chapter_0_0"] });
            Manager.Enabled = false;
            first.Await(SaveHandler.FlushPendingWritesAsync());
        }

        using (var game = MissionScene.Play(mission, options with { StartUtc = options.StartUtc!.Value.AddHours(hoursAway) }))
        {
            game.Get<MenuButtonsManager>().Enabled = false; // no lesson in the way
            var until = Time.UnscaledNow + 12f;
            game.SkipUntil(() => Shown is not null || Time.UnscaledNow > until);
            Assert.Equal(isShown, Shown == offer);
            Assert.True(Assert.Single(BattlePassRewardSaveData.GetCurrentSeasonSaves(Pass)).FreeRewardClaimed);
        }
    }

    [Theory]
    [InlineData(23, new string[0])]
    [InlineData(25, new[] { "WarmSoup" })]
    public void Who_shuts_the_lid_on_an_open_game_comes_back_to_what_an_absence_brings(int hours, string[] presents)
    {
        using var game = PlayWithOffers(static data => data);
        var atEachLogin = Manager.GetBundleByKey("WarmSoup")! with { Key = "AtEachLogin", RequiredOfflineHours = 0, SuppressProactivePopup = true };
        Manager.BundleDatas = [.. Manager.BundleDatas, atEachLogin];
        game.Get<MenuButtonsManager>().Enabled = false; // no lesson in the way
        game.Run(1f);
        var before = Active.ToList();
        for (var days = 0; days < 2; days++)
        {
            game.Sleep(TimeSpan.FromHours(hours));
            Assert.Equal(presents, Active.Except(before));
            game.SkipUntil(() => Shown == presents.FirstOrDefault());
            UIController.CloseUIImmediately(Scene.Find<PopupBundleView>()?.Object);
        }

        Manager.Popups.TryPopBundle(Manager.GetBundleByKey("WolfWhistle")! with { PopChance = 1f });
        game.SkipUntil(static () => Shown == "WolfWhistle"); // the only offer of the session
    }

    [Theory]
    [InlineData("Bandages", 2)]
    [InlineData("Bandages", 20)]
    [InlineData("NewFriend", 20)]
    public void A_present_for_a_third_fall_or_a_new_hero_comes_however_soon_after_another_offer(string present, int mission)
    {
        using var game = MissionScene.Play(mission); // from quest 4 on, nothing may pop up there
        game.Run(0.1f);
        if (present == "NewFriend")
            HeroSaveData.UnlockHero(3);
        for (var falls = 0; falls < 3 && present == "Bandages"; falls++)
            Fall(game);

        Assert.Contains(present, Active);
    }

    [Theory]
    [InlineData("AuntiesLetter", 0)]
    [InlineData("WarmSoup", 20)]
    public void A_present_for_a_login_outlives_a_kill_at_any_moment_of_the_start(string present, int mission)
    {
        using var account = new AccountFolder();
        var folders = new DirectoryInfo(account.Options.DataFolder!);
        var options = account.Options with { DataFolder = folders.CreateSubdirectory("live").FullName };
        if (mission > 0)
        {
            MissionScene.Play(mission, options).Dispose();
            options = options with { StartUtc = options.StartUtc!.Value.AddHours(25) };
        }

        var kills = new List<string>();
        using (var game = Starting.AtSplash(options))
        {
            Line.Delay = TimeSpan.FromSeconds(0.05);
            Line.TookEffect = request =>
            {
                if (request.Method != HttpMethod.Get)
                    kills.Add(KilledGames.Copy(options.DataFolder!, folders.CreateSubdirectory($"{kills.Count}")));
            };
            game.PressStart().Run(1f);
            Line.TookEffect = null;
        }

        foreach (var folder in kills)
        {
            using var game = Starting.Playing(options with { DataFolder = folder, StartUtc = options.StartUtc!.Value.AddMinutes(1) });
            game.Run(0.2f);
            Assert.Contains(present, Active);
        }
    }

    [Fact]
    public void A_listener_that_fails_or_tells_again_stops_nobody()
    {
        using var game = MissionScene.Play(20);
        var heard = 0;
        PopupBundleManager.OnActiveBundlesChanged += () => throw new InvalidOperationException();
        PopupBundleManager.OnActiveBundlesChanged += () =>
        {
            if (++heard == 1)
                Manager.NotifyActiveBundlesChanged();
        };

        Manager.NotifyActiveBundlesChanged();
        Assert.Equal(1, heard);
        game.Run(0.1f);
        Assert.Equal(2, heard);
    }

    private static int TimesSent(string eventName) => SaveHandler.GetWithKey<GARecordSaveData>(eventName)?.triggerTimes ?? 0;

    private static void WelcomeHero(GameHost game)
    {
        HeroSaveData.UnlockHero(3);
        game.SkipUntil(() => UIController.IsShowing(nameof(PartyView)));
        game.Run(0.5f);
        game.Push(Key.Escape);
    }

    private static void KillElite()
    {
        var elite = Arena.AddFoe("Wolf", PartyManager.Instance!.LeaderHeroPlayer!.Transform.Position + Vector3.UnitZ * 20f);
        elite.SetEliteStatus(true);
        elite.KillGameActor(null);
    }

    /// <summary>The way from the north ends beside a pack.</summary>
    private static void GoToMillHill(GameHost game)
    {
        game.GoTo("MillHill");
        game.StandAt(Travel.Place("waystone").Transform.Position);
    }

    private static void OpenChest(GameHost game)
    {
        Rewards.Give("GetEquipment(Bucket)", GetItemHandler.ChestView);
        game.CloseRewards();
    }

    private static void CraftSocks(GameHost game, string gift)
    {
        Rewards.Give(gift);
        var screen = UIController.PopupUI(Template.Named("CraftingView"), UILayers.Screens);
        game.Run(0.4f);
        Scene.FindAll<CraftingPanel>().Single(panel => panel.Object.Name == "Make_WetSocks").AttempCraftItem();
        if (Scene.Find<CraftQuantitySelectionView>() is not null)
        {
            game.Run(0.3f);
            game.Tap("Confirm");
        }

        game.Pass(3);
        game.CloseRewards();
        UIController.CloseUIImmediately(screen);
    }

    private static void MergeDoughnuts(GameHost game)
    {
        var doughnuts = Enumerable.Range(0, 3).Select(_ => Wardrobe.Give("Doughnut")).ToList();
        var screen = UIController.PopupUI(Template.Named(UniqueEquipmentMergeView.TemplateName), UILayers.Screens)!;
        game.Run(0.3f);
        doughnuts.ForEach(screen.Get<UniqueEquipmentMergeView>().Pick);
        game.Tap("MergeView/Window/Buttons/Merge");
        game.CloseRewards();
        UIController.CloseUIImmediately(screen);
    }

    private static void Fall(GameHost game)
    {
        LevelManager.Instance!.ShowGameOverView(canRevive: false);
        game.Step(1.5f);
        Scene.FindByName("GoBack")!.Get<KitButton>().OnClick.Invoke(); // somebody may be speaking over it
        game.Step(0.3f);
        game.RunUntil(() => MissionScene.IsPlaying);
    }

    private static GameHost PlayWithOffers(Func<PopupBundleData, PopupBundleData> change, int mission = 20)
    {
        var game = MissionScene.Play(mission);
        game.Run(0.1f);
        SaveHandler.Set(new PopupBundleThrottleSaveData());
        Manager.BundleDatas = [.. Manager.BundleDatas.Select(change)];
        return game;
    }
}
