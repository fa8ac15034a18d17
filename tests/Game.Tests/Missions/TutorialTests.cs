using Velmoor.Engine.Input;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Engine.Windows;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Levels;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Npcs;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Rows;
using Velmoor.Game.Missions.Tutorial;
using Velmoor.Game.Missions.Tutorial.Dialogue;
using Velmoor.Game.Missions.Tutorial.Highlight;
using Velmoor.Game.Missions.Views;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Game.Tests.Levels;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Steering;
using Velmoor.Game.Ui.Widgets;
using static Velmoor.Game.Tests.Missions.Deeds;

namespace Velmoor.Game.Tests.Missions;

public class TutorialTests
{
    private static Vector3 HeroPosition => PartyManager.Instance!.LeaderHeroPlayer!.Transform.Position;

    private static Label Line => Scene.Get<TutorialPanel>().Message;
    private static string Typed => string.Concat(Line.Text.Take(Line.ShownCharacters));

    [Fact]
    public void The_key_that_closes_a_reward_skips_no_line_below_it()
    {
        using var game = MissionScene.Play(1);
        game.Step();
        Items.Rewards.Give("Gold(5)", GetItemHandler.QuickView);
        TutorialManager.Instance!.PlaySequenceByKey("MainMission_4_Start");
        game.Run(5f);

        game.Push(Key.Enter);
        game.Run(5f);

        Assert.Equal(Translate.T("Tutorial/MainMission_4_Start_1"), Typed);
    }

    [Theory]
    [InlineData(null)]
    [InlineData(Key.Enter)]
    [InlineData(Key.Space)]
    public void Dialogues_wait_their_turn_are_read_line_by_line_and_come_once(Key? key)
    {
        using var game = MissionScene.Play(1);
        game.Step();
        TutorialManager.Instance!.PlayDialogueByTriggerKey("missioncompleted:3");
        game.Step();
        TutorialManager.Instance.PlaySequenceByKey("MainMission_4_Start");

        foreach (var line in (string[])["Tutorial/MainMission_3_End_1", "Tutorial/MainMission_4_Start_1"])
        {
            GoOn(); // completes the typing
            GoOn(); // comes too early
            Assert.Equal((Translate.T(line), 0f), (Typed, TimeScale.Current));
            for (var i = 0; i < 20; i++)
                game.Step(0.1f);
            GoOn();
        }

        TutorialManager.Instance.PlaySequenceByKey("MainMission_4_Start");
        Assert.Equal((false, 1f), (TutorialManager.HasActiveOrQueuedDialogue, TimeScale.Current));

        void GoOn()
        {
            if (key is null)
                game.Tap("TutorialPanel/Paper");
            else
                game.Push(key.Value);
        }
    }

    [Fact]
    public void Whoever_skips_a_talk_still_hears_the_lesson_after_it()
    {
        using var game = MissionScene.Play(1);
        game.Step();
        TutorialManager.Instance!.PlayDialogueByTriggerKey("MissionCompleted:3");
        TutorialManager.Instance.PlayDialogueByTriggerKey("MissionStarted:4");
        game.Run(1f);

        game.Tap("TutorialPanel/Paper/Skip");
        game.Run(5f);

        Assert.Equal(Translate.T("Tutorial/MainMission_4_Start_1"), Typed);
    }

    [Fact]
    public void A_slow_double_click_skips_one_talk()
    {
        using var game = MissionScene.Play(1);
        game.Step();
        TutorialManager.Instance!.PlaySequenceByKey("MainMission_2_Start");
        TutorialManager.Instance.PlaySequenceByKey("MainMission_3_Start"); // its button is in the same place
        game.Run(1f);

        game.Tap("TutorialPanel/Paper/Skip");
        game.Run(0.33f);
        Controls.Touch(Controls.Mouse.Position);
        game.Step();
        Controls.Lift();
        game.Step();

        Assert.True(Scene.Get<TutorialPanel>().IsPlaying);
    }

    [Theory]
    [InlineData(12, 3)]
    [InlineData(6, 1)] // the hand points at it
    public void Whoever_clicks_on_after_a_talk_does_not_mean_the_menu_below(int mission, int clicksToOpenShop)
    {
        using var game = MissionScene.Play(mission);
        Screen.Resize(1152, 720);
        TutorialManager.Instance!.PlayDialogueByTriggerKey("MissionStarted:23");
        game.RunUntil(static () => Scene.Find<TutorialPanel>() is not null, withinSeconds: 5f);
        var panel = Scene.Get<TutorialPanel>();
        game.RunUntil(() => panel.NextButton.Object.Active, withinSeconds: 10f);
        var arrow = Taps.MiddleOf(panel.NextButton.Object);

        while (panel.IsPlaying)
            Click();
        for (var click = 1; click <= clicksToOpenShop; click++)
        {
            Assert.False(UIController.HasOpenUI());
            Click();
        }

        Assert.True(UIController.IsShowing("ShopView"));

        void Click()
        {
            game.Run(0.45f);
            game.TapAt(arrow);
        }
    }

    [Fact]
    public void Who_lives_where_a_mission_leads_speaks_of_it_when_the_hero_comes_in_sight()
    {
        using var game = MissionScene.Play(11);
        game.GoTo("Area0");
        Mission.SetToObjectiveReached();
        game.RunUntil(() => Mission.ID == 12);
        Assert.Empty(game.Listen(seconds: 1f));
        game.GoTo("MillHill");
        Assert.Empty(game.Listen(seconds: 1f));

        game.StandAt(Scene.FindAll<NPC>().Find(person => person.NpcName == "Wenna")!.Transform.Position - Vector3.UnitZ * 6f);
        Assert.Equal(Talk("12_Start"), game.Listen(seconds: 1f));
    }

    [Theory]
    [InlineData(4f, "Captain Marrow")]
    [InlineData(32f, "Marrow writes")]
    public void Who_stands_in_sight_speaks_and_who_is_elsewhere_writes(float distance, string speaker)
    {
        using var game = MissionScene.Play(18);
        var marrow = Scene.FindAll<NPC>().Find(person => person.NpcName == "Marrow")!;
        game.StandAt(marrow.Transform.Position - Vector3.UnitZ * distance);

        TutorialManager.Instance!.PlaySequenceByKey("MainMission_23_Start");
        game.Step();

        Assert.Equal(speaker, game.Get<TutorialPanel>().SpeakerName.Text);
    }

    [Fact]
    public void Every_speaker_has_a_face_and_the_hero_that_of_the_leader()
    {
        using var game = MissionScene.Play(1);
        var lines = GameDataManager.Instance.GetAllGameData<TutorialDialogueData>()!.Select(row => row.ToDialogueLine()).ToList();
        Assert.All(lines, line => Assert.NotNull(line.Portrait));
        var leader = PartyManager.Instance!.LeaderHeroPlayer!.CharacterData!.Key;
        Assert.Equal(Icons.Find(leader), lines.Find(line => line.SpeakerNameTerm == TutorialPanel.HeroSpeakerTerm)!.Portrait);

        var party = PartySaveData.GetPartySaveData();
        party.LeaderHeroID = 1;
        SaveHandler.Set(party);
        Assert.Equal("Ysolde", Speaker.NameOf(TutorialPanel.HeroSpeakerTerm)); // only the first hero bears the player's name
    }

    [Fact]
    public void The_hint_to_move_follows_the_welcome_and_goes_with_the_first_step()
    {
        using var game = MissionScene.Play(0);
        var save = TutorialSaveData.GetOrCreateSave();
        (save.OnboardingCompleted, save.DragToMoveCompleted) = (false, false);
        save.PlayedDialogueKeys.Clear();
        TutorialManager.Instance!.PlayDialogueByTriggerKey("MissionStarted:0");
        game.Step();
        game.GoTo("CampSelection");
        var start = HeroPosition;
        Controls.Press(Key.W);
        game.Run(0.3f);
        Assert.Equal((null, start), (Scene.Find<DragToMoveHint>(), HeroPosition));

        Controls.Release(Key.W);
        game.SkipUntil(() => Scene.Find<DragToMoveHint>() is not null);
        Controls.Press(Key.W);
        game.SkipUntil(() => Scene.Find<DragToMoveHint>() is null);
        Assert.True(save.DragToMoveCompleted);
    }

    [Theory]
    [InlineData("taps it", 1, true)]
    [InlineData("taps its copy", 1, true)]
    [InlineData("presses Enter", 1, true)]
    [InlineData("taps beside it", 0, true)]
    [InlineData("presses Enter where only a hand points", 1, false)]
    [InlineData("presses Escape", 0, true)]
    [InlineData("steers", 0, true)]
    [InlineData("it is hidden", 0, false)]
    [InlineData("it is faded", 0, false)]
    [InlineData("it is disabled", 0, false)]
    [InlineData("it is destroyed", 0, false)]
    [InlineData("somebody speaks", 0, false)]
    [InlineData("the lesson ends", 0, false)]
    [InlineData("it only points", 0, false)]
    public void The_pointing_hand_holds_the_game_only_while_its_button_can_be_pressed(string what, int clicks, bool isHeld)
    {
        using var game = new GameHost();
        Arena.Open();
        Arena.AddHero();
        var hud = UIController.GetRectTransformWithLayer(UILayers.Hud)!;
        var button = Kit.Button(hud, "Shop", "", Meaning.Go, "Shop").Sized(200f, 120f).At(Spot.BottomLeft, 50f, 50f);
        var other = Kit.Button(hud, "Bag", "", Meaning.Go, "Inventory").Sized(200f, 120f).At(Spot.Center);
        var clicked = 0;
        button.OnClick.Add(() => clicked++);
        other.OnClick.Add(() => clicked += 100);
        var overlay = SharedButtonTutorialOverlay.Create(UILayers.Overlays);
        overlay.SetTargetVisualCloneEnabled(what == "taps its copy");
        overlay.BindToTarget(button, TutorialPointerMode.AboveTarget);
        game.Step();

        Action act = what switch
        {
            "taps it" or "taps its copy" => () => TapAt(button.Box),
            "taps beside it" => () => TapAt(other.Box),
            "presses Enter" => () => game.Push(Key.Enter),
            "presses Enter where only a hand points" => PressEnterUnblocked,
            "presses Escape" => () => game.Push(Key.Escape),
            "steers" => () => Controls.Press(Key.W),
            "it is hidden" => () => button.Object.Active = false,
            "it is faded" => () => button.Object.Add(new CanvasGroup { Alpha = 0.98f }),
            "it is disabled" => () => button.Interactable = false,
            "it is destroyed" => button.Object.Destroy,
            "somebody speaks" => Speak,
            "the lesson ends" => overlay.Object.Destroy,
            _ => () => overlay.SetBackgroundBlockerEnabled(false),
        };
        act();
        game.Run(0.1f);
        Scene.Find<TutorialPanel>()?.Close();

        Assert.Equal((clicks, isHeld), (clicked, TimeScale.Current == 0f));
        Assert.False(game.Get<ScreenStick>().IsHeld);

        static void Speak()
        {
            new SceneObject("Turns").Add(new Turns());
            new SceneObject("Tutorial").Add(new TutorialManager()).PlaySequenceByKey("MainMission_4_Start");
        }

        void PressEnterUnblocked()
        {
            overlay.SetBackgroundBlockerEnabled(false);
            game.Push(Key.Enter);
        }

        void TapAt(Box box)
        {
            Controls.Touch(Taps.MiddleOf(box.Object));
            game.Step();
            Controls.Lift();
        }
    }

    [Fact]
    public void The_claim_lock_holds_the_game_and_shields_the_hero_until_it_is_taken_away()
    {
        using var game = MissionScene.Play(20);
        var hero = PartyManager.Instance!.LeaderHeroPlayer!;
        var overlay = SharedButtonTutorialOverlay.Create(UILayers.Overlays);
        overlay.Object.Add<ClaimMissionInputBlocker>().BindSharedOverlay(overlay, TutorialPointerMode.FromCenter);
        Mission.SetToObjectiveReached();
        game.Run(0.3f);
        Assert.Equal((game.Get<MainMissionPanel>().ClaimButton.Box, 0f, true), (overlay.PointedAt, TimeScale.Current, hero.IsDamageImmune));

        game.Push(Key.Enter);
        game.Run(0.5f);
        Assert.Equal(21, Mission.ID);

        overlay.Object.Destroy();
        game.Step();
        Assert.Equal((false, true), (hero.IsDamageImmune, InputManager.Instance!.Controller.Enabled));
    }

    [Theory]
    [InlineData(TutorialChestKind.Skill, 2, 0, false, 1, SkillShopTutorialStage.TutorialChestPurchased)]
    [InlineData(TutorialChestKind.Skill, 0, 0, false, 0, SkillShopTutorialStage.TutorialChestPurchased)]
    [InlineData(TutorialChestKind.Skill, 2, 0, true, 2, SkillShopTutorialStage.LuckyDrawClosed)]
    [InlineData(TutorialChestKind.Equipment, 1, 5, false, 5, SkillShopTutorialStage.TutorialChestPurchased)]
    public void The_tutorial_chest_takes_one_key_at_most_from_the_wallet_as_it_stands(
        TutorialChestKind kind, int keys, int earnedMeanwhile, bool isOwned, int keysLeft, SkillShopTutorialStage stage)
    {
        var isSkill = kind == TutorialChestKind.Skill;
        using var game = MissionScene.Play(isSkill ? 4 : 6);
        var currency = TutorialChestPurchase.Currency(kind);
        Own(currency, keys);
        if (isOwned)
            ItemSystem.GetNewSkill(Skill102EquipTutorialGate.SkillId, 1, isNew: false);
        Assert.True(isSkill ? TutorialSaveData.TryRecordSkillShopOpened() : TutorialSaveData.TryRecordEquipmentShopOpened());
        Assert.False(isSkill ? TutorialSaveData.TryRecordSkillShopClosed() : TutorialSaveData.TryRecordEquipmentShopClosed());

        HostedServices.Host.Faults.Delay = TimeSpan.FromSeconds(0.2);
        var purchase = TutorialChestPurchase.PurchaseAsync(kind);
        Assert.Same(purchase, TutorialChestPurchase.PurchaseAsync(kind));
        CurrencySaveData.GetCurrencySave(currency).ChangeAmount(earnedMeanwhile);
        game.Await(purchase);
        HostedServices.Host.Faults.Delay = TimeSpan.Zero;
        Assert.Empty(game.Await(TutorialChestPurchase.PurchaseAsync(kind)).Records);
        game.Await(SaveHandler.FlushPendingWritesAsync());
        game.Await(SaveHandler.ReloadAllDataAsync());

        Assert.Equal(keysLeft, Wallet.Amount(currency));
        Assert.Equal(stage, isSkill ? SkillShopTutorialGate.GetCurrentStage() : EquipmentShopTutorialGate.GetCurrentStage());
        _ = isSkill ? TutorialSaveData.TryRecordSkillShopLuckyDrawClosed() : TutorialSaveData.TryRecordEquipmentShopLuckyDrawClosed();
        Assert.True(isSkill ? TutorialSaveData.TryRecordSkillShopClosed() : TutorialSaveData.TryRecordEquipmentShopClosed());
        Assert.True(isSkill ? Skill102EquipTutorialGate.IsPending() : EquipmentEquipTutorialGate.IsPending());
    }

    [Fact]
    public void A_game_killed_while_the_tutorial_chest_is_bought_has_paid_and_got_or_neither()
    {
        var found = KilledGames.During(
            missionID: 4,
            prepare: _ => TutorialSaveData.TryRecordSkillShopOpened(),
            act: game => game.Await(TutorialChestPurchase.PurchaseAsync(TutorialChestKind.Skill)),
            look: _ => (
                Keys: Wallet.Amount(CurrencyType.SilverSkillKey),
                HasSkill: SkillSaveData.Find(Skill102EquipTutorialGate.SkillId) is not null,
                TutorialSaveData.GetSave()!.SkillShopTutorialChestPurchased));

        Assert.Equal([(1, false, false), (0, true, true)], found.Distinct());
    }

    [Fact]
    public void A_tour_that_has_passed_its_chest_without_buying_it_goes_back_to_it()
    {
        using var game = new GameHost();
        SaveHandler.InitializeInMemory();
        var save = TutorialSaveData.GetOrCreateSave();
        save.SkillShopStage = SkillShopTutorialStage.LuckyDrawClosed;

        Assert.False(TutorialSaveData.TryRecordSkillShopClosed());
        TutorialSaveData.ReconcileSkillShopPurchaseInvariant();
        Assert.Equal(SkillShopTutorialStage.ShopOpened, save.SkillShopStage);
    }
}
