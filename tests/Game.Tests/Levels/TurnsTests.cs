using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;
using Velmoor.Game.CampCombat;
using Velmoor.Game.CampCombat.Views;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.EndlessDungeon;
using Velmoor.Game.Hud;
using Velmoor.Game.Hud.Unlocks;
using Velmoor.Game.Items.RewardViews;
using Velmoor.Game.Levels;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Tutorial;
using Velmoor.Game.Missions.Tutorial.Dialogue;
using Velmoor.Game.Missions.Tutorial.Highlight;
using Velmoor.Game.Missions.Wanted;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Offers;
using Velmoor.Game.Shop.Offers.Records;
using Velmoor.Game.Shop.Offers.Rounds;
using Velmoor.Game.Shop.Offers.Views;
using Velmoor.Game.Shop.Products;
using Velmoor.Game.Shop.Rows;
using Velmoor.Game.Startup.Announcements;
using Velmoor.Game.Tests.Items;
using Velmoor.Game.Tests.Missions;
using Velmoor.Game.Tests.Startup;
using Velmoor.Game.Ui;
using Velmoor.Services.Embedded;
using static Velmoor.Game.Tests.Levels.Travel;

namespace Velmoor.Game.Tests.Levels;

/// <summary>Everything that opens by itself is due at once, and the player takes it as it comes.</summary>
public sealed class TurnsTests : IDisposable
{
    private const string AfterGift = "poster, talk, reward, talk, news, lesson, news, announcement, offer";

    private readonly AccountFolder _folder = new();
    private readonly EmbeddedServer _server = new(TimeProvider.System);
    private readonly List<string> _seen = [];
    private GameHost _game;

    private static IEnumerable<string> Open
    {
        get
        {
            if (Scene.Find<TutorialPanel>() is not null)
                yield return "talk";
            if (Scene.Find<CampCombatSelectionPopup>() is not null)
                yield return "camp";
            if (Scene.Find<PopUPMenuUI_IAPDailyReward>() is not null)
                yield return QuietMoment.IsHunted() ? "gift in a fight" : "gift";
            if (Scene.Find<MainObjectiveView>() is not null)
                yield return "poster";
            if (Scene.Find<PopUPMenuUI_NewFunctionUnlock>() is not null)
                yield return "news";
            if (Scene.Find<AnnouncementView>() is not null)
                yield return "announcement";
            if (Scene.Find<PopupBundleView>() is not null)
                yield return "offer";
            if (Scene.Find<SharedButtonTutorialOverlay>() is { IsBlocking: true })
                yield return "lesson";
        }
    }

    public TurnsTests() => _game = Play();

    public void Dispose()
    {
        _game.Dispose();
        _server.Dispose();
        _folder.Dispose();
    }

    [Theory]
    [InlineData("Area0", "camp, gift, " + AfterGift, "")]
    [InlineData("Cave_BossRoom", "talk, camp, gift", AfterGift)] // the boss has last words, and a poster waits for the way out
    [InlineData(EndlessDungeonFeature.AreaKey, "camp, gift", AfterGift)] // between two floors
    public void They_come_one_at_a_time_in_the_order_of_the_list_and_none_in_a_fight(string area, string there, string outside)
    {
        _game.GoTo(area);
        if (area == "Area0")
            Arena.AddFoe("Wolf", Hero.Transform.Position + Vector3.UnitZ * 4f).SetToAlert(invokeOthers: false);
        _game.RunUntil(() => Foes.Count > 0);
        Foes.ForEach(foe => SkillBook.MakeTarget(foe, 1_000_000));
        MakeAllDue();
        Assert.Equal("", TakeWhatComes(seconds: 10f));

        Foes.ForEach(foe => foe.KillGameActor(null));
        Assert.Equal(there, TakeWhatComes(seconds: 40f));

        _game.GoTo("Area0");
        Assert.Equal(outside, TakeWhatComes(seconds: 40f));
    }

    [Fact]
    public void What_the_last_game_has_left_comes_at_the_start_of_the_next()
    {
        MakeAllDue();
        _game.Await(SaveHandler.FlushPendingWritesAsync());
        _game.Dispose();

        _game = Play();

        Assert.Equal("gift, poster, talk, reward, talk, lesson, news, announcement", TakeWhatComes(seconds: 40f));
    }

    [Fact]
    public void After_three_in_a_row_the_hero_walks_on_before_the_next_good_news()
    {
        foreach (var mission in (int[])[23, 29, 35])
            TutorialManager.Instance!.PlayDialogueByTriggerKey($"MissionStarted:{mission}");
        MenuButtonsManager.Instance!.QueueFunctionUnlockPopup("Rune", "Runes");

        Assert.Equal("talk", TakeWhatComes(seconds: 6f));
        Assert.Equal("news", TakeWhatComes(seconds: 6f));
    }

    [Theory]
    [InlineData("offer", 20, false, "", "offer")]
    [InlineData("offer", 35, false, "offer", "")] // who never rests gets it, too
    [InlineData("offer", 35, true, "", "offer")]
    [InlineData("poster", 20, false, "", "poster")]
    public void A_window_waits_until_a_running_hero_rests(string due, int seconds, bool isNearWolf, string meanwhile, string afterwards)
    {
        if (due == "offer")
            MakeOfferDue();
        else
            MakePosterDue();
        if (isNearWolf)
            Arena.AddFoe("Wolf", Hero.Transform.Position + Vector3.UnitX * 18f); // it doesn't see him yet
        var seen = "";
        for (var second = 0; second < seconds; second++)
        {
            var key = second % 2 == 0 ? Key.W : Key.S;
            Controls.Press(key);
            seen += TakeWhatComes(seconds: 1f);
            Controls.Release(key);
        }

        Assert.Equal((meanwhile, afterwards), (seen, TakeWhatComes(seconds: 1f)));
    }

    private static List<Enemy> Foes => [.. Scene.InPlay<Enemy>().Where(foe => foe is { isAlerted: true, IsDead: false })];

    private GameHost Play()
    {
        var game = MissionScene.Play(5, _folder.Options with { Begin = Devices.On(_server).Begin });
        MainMissionSaveData.OnMainMissionCompleted += _ => _seen.Add("reward");
        return game;
    }

    private void MakeAllDue()
    {
        CampCombatFeature.Instance!.Memberships = [];
        Checkout.WriteDown(GameDataManager.Instance.GetGameDataWithKey<IAPData>("KeyRound")!);
        DailyRounds.QueueForLogin();
        MakePosterDue();
        TutorialManager.Instance!.PlayDialogueByTriggerKey("MissionStarted:23");
        Deeds.Mission.SetToObjectiveReached();
        MenuButtonsManager.Instance!.QueueFunctionUnlockPopup("Rune", "Runes");
        _server.Publish("Announcement", """{ "useFirebase": true, "id": "socks", "defaultContent": "More socks" }""");
        _game.Await(AnnouncementView.FetchAsync());
        MakeOfferDue();
    }

    private static void MakePosterDue() =>
        WantedList.GetOrCreateProgress(WantedList.GetObjectives()[0]).Edit(poster => (poster.Encountered, poster.Defeated) = (true, true));

    private static void MakeOfferDue()
    {
        SaveHandler.Set(new PopupBundleThrottleSaveData());
        var offers = PopupBundleManager.Instance!;
        var offer = offers.GetBundleByKey("WolfWhistle")! with { PopChance = 1f, RequiredMainMissionId = 0 };
        offers.BundleDatas = [offer];
        offers.Popups.TryPopBundle(offer);
    }

    /// <returns>What came, in its order.</returns>
    private string TakeWhatComes(float seconds)
    {
        _seen.Clear();
        for (var passed = 0f; passed < seconds; passed += 0.1f)
        {
            _game.Step(0.1f);
            if (Open.ToList() is [_, ..] open && open[0] != _seen.LastOrDefault())
                _seen.Add(string.Join(" and ", open));

            Scene.Find<TutorialPanel>()?.Close();
            Scene.Find<GetItemView>()?.NextButton.Click();
            if (Scene.Find<SharedButtonTutorialOverlay>() is { IsBlocking: true })
                EndLesson();
            if (Scene.Find<CampCombatSelectionPopup>() is not null)
                CampCombatFeature.Instance!.SelectFromProp(CampCombatSeason.Red);
            Scene.Find<AnnouncementView>()?.CloseView();
            if (Scene.Find<PopupBundleView>() is { } offer)
                UIController.CloseUIImmediately(offer.Object);
        }

        return string.Join(", ", _seen);
    }

    /// <summary>It opens another button, and that is news.</summary>
    private static void EndLesson()
    {
        TutorialSaveData.GetSave()!.Edit(static lessons =>
            (lessons.EquipmentShopStage, lessons.EquipmentShopTutorialChestPurchased) = (SkillShopTutorialStage.ShopClosed, true));
        TutorialSaveData.NotifyChestProgressChanged(equipment: true);
    }
}
