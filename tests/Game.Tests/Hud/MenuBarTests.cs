using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Engine.Windows;
using Velmoor.Game.Abilities;
using Velmoor.Game.Abilities.Views;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Bars;
using Velmoor.Game.Clock;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Hud;
using Velmoor.Game.Hud.Badges;
using Velmoor.Game.Hud.Unlocks;
using Velmoor.Game.Items;
using Velmoor.Game.Items.FlyOuts;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Props.Labels;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Tutorial.Dialogue;
using Velmoor.Game.Missions.Views;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Offers;
using Velmoor.Game.Shop.Offers.Views;
using Velmoor.Game.Tests.Items;
using Velmoor.Game.Tests.Levels;
using Velmoor.Game.Tests.Missions;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;
using static Velmoor.Game.Tests.Hud.Menus;
using static Velmoor.Game.Tests.Levels.Travel;

namespace Velmoor.Game.Tests.Hud;

public class MenuBarTests
{
    [Fact]
    public void A_button_opens_with_its_mission_is_announced_once_and_bounces_back()
    {
        using var game = MissionScene.Play(9);
        game.Settle();
        Assert.False(Menu.HasPendingNewFunctionUnlockPopup); // a start announces nothing
        game.Tap("Bar/Crafting");
        Assert.Equal(("Opens after quest 10.", false), (Toast, UIController.HasOpenUI()));

        Deeds.Mission.MissionComplete();
        var titles = new List<string>();
        game.SkipUntil(() =>
        {
            if (Scene.Find<PopUPMenuUI_NewFunctionUnlock>()?.ContentTitle.Text is { } title && titles.LastOrDefault() != title)
                titles.Add(title);
            return !Menu.HasPendingNewFunctionUnlockPopup;
        });
        Assert.Equal(["Crafting"], titles);
        Assert.Equal(Vector3.One, Menu.CraftingButton.Transform.LocalScale);
        game.Tap("Bar/Crafting");
        Assert.True(UIController.IsShowing("CraftingView"));
    }

    [Fact]
    public void A_button_that_waits_for_the_shop_says_so()
    {
        using var game = MissionScene.Play(4);
        Arena.AddFoe("Wolf", Hero.Transform.Position + Vector3.UnitZ * 6f).SetToAlert(invokeOthers: false); // the lesson waits for the end of the fight
        game.Run(0.5f);

        game.Tap("Bar/Skills");

        Assert.Equal("First see what the shop has for you.", Toast);
    }

    [Theory]
    [InlineData(45, "Shop")]
    [InlineData(52, "Crafting", "Gold(1000);GetRawItem(UniversalRawMaterial:12)")]
    [InlineData(52, "Equipment")] // there is nothing to craft with, but three pieces make one
    public void A_hand_points_at_the_menu_in_which_a_mission_is_done(int mission, string menu, string given = "")
    {
        using var game = MissionScene.Play(mission);
        Rewards.Give(given);
        Menu.RefreshButtons();
        game.RunUntil(() => PointedAt?.Name == menu, withinSeconds: 5f);
        Assert.NotEqual(0f, TimeScale.Current);

        CoinBurstController.Instance!.PlayCoinBurst(ItemType.Gold, Menu.Transform, count: 1);
        game.Step(0.1f);
        Assert.Equal(menu, PointedAt?.Name); // it doesn't blink with every coin

        Deeds.Mission.SetToObjectiveReached();
        game.Settle();
        Assert.Null(PointedAt);
    }

    [Fact]
    public void Announcements_wait_for_a_free_screen_and_skip_what_no_longer_matters()
    {
        using var game = MissionScene.Play(9);
        var closed = new List<string>();
        game.Tap("Bar/Upgrades");
        Menu.QueueFunctionUnlockPopup("Rune", "gone", () => false, () => closed.Add("gone"));
        Menu.QueueFunctionUnlockPopup("Rune", "Runes", closed: () => closed.Add("runes"));
        game.Settle();
        Assert.False(PopUPMenuUI_NewFunctionUnlock.IsOpen);

        game.Push(Key.Escape);
        game.Settle();
        Assert.Equal("Runes", game.Get<PopUPMenuUI_NewFunctionUnlock>().ContentTitle.Text);
        Assert.Equal(0f, TimeScale.Current); // it hides whoever comes to the hero
        game.Tap("PopUPMenuUI_NewFunctionUnlock/Stage");
        Assert.Equal(["runes"], closed);
        Assert.False(Menu.HasPendingNewFunctionUnlockPopup);
    }

    [Fact]
    public void What_the_player_has_opened_already_is_not_announced()
    {
        using var game = MissionScene.Play(9);
        game.Settle();
        Deeds.Mission.MissionComplete();
        Menu.CraftingButton.Click();
        game.Settle();
        game.Push(Key.Escape);
        for (var tenths = 0; tenths < 30; tenths++)
        {
            game.Run(0.1f);
            Assert.False(PopUPMenuUI_NewFunctionUnlock.IsOpen);
        }

        Assert.False(Menu.HasPendingNewFunctionUnlockPopup);
    }

    [Fact]
    public void Nobody_speaks_before_an_announcement_is_over()
    {
        using var game = MissionScene.Play(9);
        Menu.QueueFunctionUnlockPopup("Rune", "Runes");
        game.RunUntil(() => PopUPMenuUI_NewFunctionUnlock.IsOpen, withinSeconds: 2f);

        TutorialManager.Instance!.PlayDialogueByTriggerKey("MissionStarted:23");

        Assert.Null(Scene.Find<TutorialPanel>());
        game.RunUntil(() => Scene.Find<TutorialPanel>() is not null, withinSeconds: 5f);
        Assert.False(PopUPMenuUI_NewFunctionUnlock.IsOpen);
    }

    [Fact]
    public void An_announcement_makes_way_for_a_screen_that_the_player_opens()
    {
        using var game = MissionScene.Play(9);
        Menu.QueueFunctionUnlockPopup("Rune", "Runes");
        game.RunUntil(() => PopUPMenuUI_NewFunctionUnlock.IsOpen, withinSeconds: 2f);

        game.Tap("Bar/Upgrades");
        game.Run(0.1f);

        Assert.False(PopUPMenuUI_NewFunctionUnlock.IsOpen);
    }

    [Fact]
    public void A_new_difficulty_is_announced_once_and_marks_the_map()
    {
        using var game = MissionScene.Play(197);
        Assert.True(Menu.MapDifficultyIcon.Object.Active);
        LevelSaveData.OfTier(1)!.DifficultyUnlockPopupShown = false;
        DifficultySystem.RecordWaystone(1, 0, "Area0");
        DifficultySystem.RecordWaystone(1, 0, "Area0");
        game.Settle();
        Assert.True(game.Get<PopUPMenuUI_NewFunctionUnlock>().NightmareUnlockPanel.Active);

        game.Tap("PopUPMenuUI_NewFunctionUnlock/Stage");
        DifficultySystem.RecordWaystone(1, 0, "Area0");
        Assert.False(Menu.HasPendingNewFunctionUnlockPopup);
    }

    [Fact]
    public void The_top_panel_holds_the_game_and_goes_with_the_screen_it_opened()
    {
        using var game = MissionScene.Play(9);
        foreach (var close in new Action[] { () => game.Tap("Sheet/Close"), () => game.Push(Key.Escape), OpenAndCloseSettings })
        {
            game.Tap("Features/More");
            Assert.Equal(0f, TimeScale.Current);
            close();
            game.Settle();
            Assert.Equal((false, 1f), (Menu.TopFunctionPanel.Object.Active, TimeScale.Current));
        }

        void OpenAndCloseSettings()
        {
            game.Tap("Sheet/Settings");
            game.Settle();
            game.Tap("Window/Close");
        }
    }

    [Fact]
    public void The_menus_leave_a_boss_alone_and_come_back_outside()
    {
        using var game = MissionScene.Play(7);
        game.GoTo(GameDataManager.Instance.GetAllGameData<AreaData>()!.First(area => area.GetGameMode() == GameMode.TimedBoss).Key);
        game.RunUntil(() => StatsBarBoss.IsBossFightActive);
        Assert.False(Menu.StatsButton.IsInteractable);
        var window = Box.Of(Menu.Object);
        Assert.True(Box.Of(game.Get<StatsBarBoss>().Object).RectIn(window).Center.Y < -window.Height / 3f); // the boss waits in the north
        game.GoTo("MillHill");
        Assert.True(Menu.StatsButton.IsInteractable);
    }

    [Fact]
    public void Who_runs_from_a_boss_in_the_open_has_the_menus_back_until_they_fight_again()
    {
        using var game = MissionScene.Play(30);
        var start = Travel.Hero.Transform.Position;
        var ring = Travel.Place("the great cauldron").Transform.Position;
        game.StandAt(ring, seconds: 1f);
        var soup = game.Get<Boss>();
        Assert.Equal((false, true), (Menu.StatsButton.IsInteractable, StatsBarBoss.IsBossFightActive));

        RunAway();
        soup.ApplyEffectDamage(1, Travel.Hero, this);
        Assert.False(Menu.StatsButton.IsInteractable);

        RunAway();
        Travel.Hero.RefreshUniques([]); // who does not strike first
        game.StandAt(ring, seconds: 1f);
        Assert.True(soup.isAlerted);

        void RunAway()
        {
            game.StandAt(start);
            soup.Agent.Warp(start + Vector3.UnitZ * 3f); // it has run after him, but not beyond the waystone
            game.RunUntil(() => Menu.StatsButton.IsInteractable, withinSeconds: 3f);
            game.Run(10f);
            Assert.Equal((true, false, false), (Menu.StatsButton.IsInteractable, StatsBarBoss.IsBossFightActive, soup.IsDead));
        }
    }

    [Fact]
    public void No_piece_of_the_hud_covers_another_or_leaves_the_window()
    {
        using var game = MissionScene.Play(299);
        var offers = PopupBundleManager.Instance!;
        var parcels = offers.BundleDatas.Where(offer => offer.RequireChapterWaystone && offer.IsChapterUnlocked()).ToList();
        foreach (var offer in parcels.Append(offers.GetBundleByKey("WolfWhistle")!).Append(offers.GetBundleByKey("GateTip")!))
            offers.Active.ActivateBundleAtOnce(offer, GameTimerManager.LocalTimeTick);
        Hero.GrantBuff("Grudge"); // has a card
        game.Step();
        Assert.NotEmpty(Scene.FindAll<AbilityCard>());
        Assert.Equal(parcels[^1], Assert.Single(Scene.FindAll<PopupBundleButton>(), button => parcels.Contains(button.Bundle)).Bundle);
        foreach (var (width, height) in new[] { (540, 960), (1024, 768), (1280, 900), (1280, 720), (1920, 1080) })
        {
            Screen.Resize(width, height);
            game.Step();
            var window = Box.Of(Menu.Object);
            var pieces = PiecesIn(window);
            Assert.Empty(
                from one in pieces
                from other in pieces
                let gap = Vector2.Abs(one.Area.Center - other.Area.Center) - (one.Area.Size + other.Area.Size) / 2f
                where one != other && gap is { X: < 0f, Y: < 0f }
                select $"{one.Name} covers {other.Name} at {width}x{height}");

            Menu.TopFunctionPanel.OpenTopFunctionPanel();
            game.Settle();
            Assert.Empty(
                from piece in PiecesIn(window)
                let half = piece.Area.Size / 2f
                where !window.Rect.Contains(piece.Area.Center - half) || !window.Rect.Contains(piece.Area.Center + half)
                select $"{piece.Name} leaves the window at {width}x{height}");
            Menu.TopFunctionPanel.CloseTopFunctionPanel();
        }

        static List<(string Name, Rect Area)> PiecesIn(Box window) =>
            [.. Scene.FindAll<HudPlace>().Select(place => (place.Object.Name, Area: Box.Of(place.Object).RectIn(window))).Where(piece => piece.Area.Width > 0f)];
    }

    [Theory]
    [InlineData(1280, 720)]
    [InlineData(540, 960)]
    public void Words_in_the_world_step_out_from_below_the_hud(int width, int height)
    {
        using var game = MissionScene.Play(20);
        Screen.Resize(width, height);
        var (window, hero) = (Box.Of(Menu.Object), PartyManager.Instance!.LeaderHeroPlayer!.Transform.Position);
        var pieces = Scene.FindAll<HudPlace>().Select(piece => Box.Of(piece.Object)).Append(Box.Of(game.Get<StatsBarHero>().Object)).ToList();
        var sign = pieces.Single(piece => piece.Object.Name == "Info");
        var goal = new SceneObject("Goal").Transform;
        var label = MapPropLabel.Show(Template.Named("MapPropLabel"), goal);
        label.SetLabelText("The Luggage Yard");
        for (var x = -12f; x <= 12f; x += 1.5f)
        {
            for (var z = -6f; z <= 12f; z += 1.5f)
            {
                goal.Position = hero + new Vector3(x, 0f, z);
                game.Step();
                var words = Box.Of(label.Object).RectIn(window);
                var at = window.FromWindow(Camera.Main!.WorldToScreen(goal.Position + label.Offset).AsVector2());
                var isShown = !words.Overlap(window.Rect).IsEmpty;
                Assert.True(isShown || !Canvas.IsWindowWide || !window.Rect.Grow(-220f).Contains(at), $"The words at {at} are missing");
                Assert.True(!isShown || Vector2.Distance(words.Overlap(window.Rect).Size, words.Size) < 1f, $"The window cuts {words}");
                Assert.DoesNotContain(pieces, piece => !piece.RectIn(window).Overlap(words.Grow(-1f)).IsEmpty);
                Assert.True(Canvas.IsWindowWide || sign.RectIn(window).Grow(30f).Overlap(words).IsEmpty, "The words read as the area's heading");
            }
        }
    }

    [Theory]
    [InlineData(1280, 720)]
    [InlineData(540, 960)]
    public void No_piece_of_the_hud_lies_between_the_arrow_and_its_goal(int width, int height)
    {
        using var game = MissionScene.Play(20);
        Screen.Resize(width, height);
        var (window, hero) = (Box.Of(Menu.Object), PartyManager.Instance!.LeaderHeroPlayer!.Transform.Position);
        var goal = new SceneObject("Goal").Transform;
        var pointer = MapPropLabel.Show(Template.Named("ArrivalPointer"), goal);
        for (var x = -12f; x <= 12f; x += 1.5f)
        {
            for (var z = 0f; z <= 9f; z += 0.5f)
            {
                goal.Position = hero + new Vector3(x, 0f, z);
                game.Step();
                var (arrow, at) = (Box.Of(pointer.Object).RectIn(window), window.FromWindow(Camera.Main!.WorldToScreen(goal.Position).AsVector2()));
                var between = Rect.Between(arrow.X, at.Y, arrow.Right, arrow.Y);
                Assert.DoesNotContain(Scene.FindAll<HudPlace>(), piece => !Box.Of(piece.Object).RectIn(window).Overlap(between).IsEmpty);
            }
        }
    }

    [Fact]
    public void The_name_plate_opens_in_a_wide_window()
    {
        using var game = MissionScene.Play(9);
        Screen.Resize(1280, 720);
        game.Run(0.1f);
        game.Press("Player/Edit");
        game.Run(0.2f); // it yields under the finger
        Controls.Lift();
        game.Run(0.4f);
        Assert.True(UIController.IsShowing("NameChangeView"));
    }

    [Theory]
    [InlineData(540, 960, true)]
    [InlineData(540, 960, false)]
    [InlineData(1280, 720, true)]
    [InlineData(1280, 720, false)]
    public void A_message_covers_neither_good_news_nor_a_button(int width, int height, bool isCheer)
    {
        using var game = MissionScene.Play(9);
        game.Settle();
        Screen.Resize(width, height);
        if (isCheer)
            PopUPMenuUI_MissionObjectiveReached.Play();
        else
            Menu.QueueFunctionUnlockPopup("Rune", "Runes");
        game.RunUntil(() => isCheer || PopUPMenuUI_NewFunctionUnlock.IsOpen);
        HintViewManager.PlayMessage("SkillSlotOpened");
        game.Run(0.7f);

        var window = Box.Of(Menu.Object);
        var message = Box.Of(game.Get<HintMessage>().Object).RectIn(window);
        Assert.All(Scene.InPlay<HudPiece>(), piece => Assert.True(Box.Of(piece.Object).RectIn(window).Overlap(message).IsEmpty));
    }

    [Theory]
    [InlineData(540, 960)]
    [InlineData(1280, 720)]
    public void An_announcement_covers_neither_the_hud_nor_the_heros_health(int width, int height)
    {
        using var game = MissionScene.Play(20);
        Screen.Resize(width, height);
        Menu.QueueFunctionUnlockPopup("Rune", "Runes");
        game.RunUntil(() => PopUPMenuUI_NewFunctionUnlock.IsOpen, withinSeconds: 2f);
        game.Run(0.5f);

        var (window, news) = (Box.Of(Menu.Object), game.Get<PopUPMenuUI_NewFunctionUnlock>());
        var parts = new[] { Box.Of(news.FunctionUnlockPanel), news.FunctionUnlockPanel.FindChild("Heading")!.Get<Box>(), news.ContentTitle.Box };
        var others = Scene.FindAll<HudPlace>().ConvertAll(static piece => Box.Of(piece.Object)).Append(Box.Of(game.Get<StatsBarHero>().Object));
        Assert.Empty(
            from part in parts
            from other in others
            where !part.RectIn(window).Overlap(other.RectIn(window)).IsEmpty
            select $"{part.Object.Name} covers {other.Object.Name}");
    }

    [Fact]
    public void The_counters_leave_the_close_button_of_a_full_window_free()
    {
        using var game = MissionScene.Play(9);
        game.Tap("Bar/Skills");
        game.Settle();
        var window = Box.Of(Menu.Object);
        var close = UIController.GetShowingUI("SkillInventoryView")!.FindChild("Window")!.FindChild("Close")!;
        var counters = Scene.FindAll<HudPlace>().Single(place => place.Object.Name == "Counters").Object;
        foreach (var (width, height) in new[] { (540, 960), (1024, 768), (1080, 720), (1152, 720), (1280, 720) })
        {
            Screen.Resize(width, height);
            game.Settle();
            var (one, other) = (Box.Of(close).RectIn(window), Box.Of(counters).RectIn(window));
            Assert.False(Vector2.Abs(one.Center - other.Center) - (one.Size + other.Size) / 2f is { X: < 0f, Y: < 0f }, $"at {width}x{height}");
        }
    }

    [Fact]
    public void A_finger_that_slips_a_little_opens_the_window_too()
    {
        using var game = MissionScene.Play(9);
        game.Run(2f);
        game.Drag("Bar/Skills", new Vector2(20f, 0f));
        game.Settle();
        Assert.True(UIController.IsShowing("SkillInventoryView"));
    }

    [Fact]
    public void Badges_show_exactly_while_there_is_something_to_do()
    {
        using var game = MissionScene.Play(9);
        Own(CurrencyType.Gold, 0);
        Assert.Equal(("", ""), (BadgesOf(Menu.StatsButton), BadgesOf(Menu.SkillsButton)));
        Own(CurrencyType.Gold, 100_000);
        Assert.Equal("CanUpgrade", BadgesOf(Menu.StatsButton));

        ItemSystem.GetNewSkill(Skill("HotCoal").ID, amount: 2, isNew: true);
        Assert.Equal("Dot New", BadgesOf(Menu.SkillsButton)); // a slot is free for it
        game.Tap("Bar/Skills");
        game.Settle();
        game.Push(Key.Escape);
        game.Settle();
        Assert.Equal("Dot", BadgesOf(Menu.SkillsButton));
        var coal = SkillSaveData.Find(Skill("HotCoal").ID)!;
        coal.SetToEquip(PartySaveData.LeaderID, SkillSlots.GetFreeSlotIndex());
        Assert.Equal("CanUpgrade", BadgesOf(Menu.SkillsButton));
        Own(CurrencyType.Gold, 0);
        Assert.Equal("", BadgesOf(Menu.SkillsButton));
        Own(CurrencyType.Gold, 100_000);
        coal.LevelUp();
        Assert.Equal("", BadgesOf(Menu.SkillsButton));

        ItemSystem.GetNewUniqueEquipment(id: 11, tier: 0);
        game.Settle();
        Assert.Contains("New", BadgesOf(Menu.EquipmentButton));
    }

    [Theory]
    [InlineData(4)]
    [InlineData(11)]
    [InlineData(44)]
    [InlineData(99)]
    [InlineData(299)]
    public void Four_marks_beckon_at_most_and_make_way_once_they_are_seen_to(int mission)
    {
        using var game = MissionScene.Play(mission);
        game.Step();
        Assert.InRange(ListMarks().Count, 1, 4);
        if (mission < 11)
            return;

        SaveHandler.GetAll<DailyMissionSaveData>()[0].SetToObjectiveReached();
        game.Step();
        Assert.Contains("Dailies", ListMarks()); // its reward goes at midnight

        game.Tap("Bar/Equipment"); // to look at what is new is enough
        game.Settle();
        game.Push(Key.Escape);
        Own(CurrencyType.Gold, 0); // it went into levels
        foreach (var spare in SaveHandler.GetAll<UniqueEquipmentSaveData>().FindAll(piece => !piece.IsWorn))
            spare.Salvage(); // as merging does
        game.Settle();
        var marks = ListMarks();
        Assert.InRange(marks.Count, 1, 4);
        Assert.DoesNotContain(marks, mark => mark is "Upgrades" or "Equipment");

        static List<string> ListMarks() =>
        [
            .. Scene.InPlay<Image>().Where(image => image.Object.Name == "CanUpgrade").Select(image => image.Object)
                .Concat(Scene.InPlay<Panel>().Where(panel => panel.Look.Body == Badge.Red.Body).Select(panel => panel.Object))
                .Where(mark => mark.IsWithin(Menu.Object))
                .Select(mark => mark.Parent!.Name == MenuBadges.Name ? mark.Parent.Parent!.Name : mark.Path),
        ];
    }

    [Fact]
    public void A_tap_or_a_look_explains_what_the_player_wonders_about()
    {
        using var game = MissionScene.Play(11);
        game.GoTo("Area0");
        game.Run(2f);
        game.Tap("Buffs/PlayTime");
        Assert.Equal("That is how long you have been in this place.", Toast);
        game.Tap("SkillBar/Slot0");
        game.Settle();
        Assert.True(UIController.IsShowing("SkillDetailCard"));
        game.Push(Key.Escape);
        game.Settle();
        game.Tap("SkillBar/Slot7");
        Assert.Equal("Opens after quest 300.", Toast);

        game.Tap("Bar/Map");
        game.Settle();
        game.Tap("Visitor");
        Assert.Equal("A visitor of the day waits there and needs something.", Toast);
        game.Push(Key.Escape);
        game.Settle();

        foreach (var place in (string[])["cellar door", "season board"])
        {
            Scene.FindAll<HintMessage>().ForEach(message => message.Object.Destroy());
            game.StandAt(Place(place).Transform.Position, seconds: 0.5f);
            Assert.Equal("Opens after quest 19.", Toast);
        }

        Arena.AddFoe("Wolf", Hero.Transform.Position + Vector3.UnitZ * 3f).SetToAlert(invokeOthers: false);
        game.Run(0.2f);
        game.Tap("SkillBar/Slot0"); // nobody needs to
        Assert.Equal("Your hero casts these without being asked.", Toast);
        var start = Hero.Transform.Position;
        game.Drag("SkillBar/Slot0", new Vector2(0f, 200f), seconds: 1f);
        Assert.True(Hero.Transform.Position.Z > start.Z + 1f, "He stands still");
    }

    [Fact]
    public void The_first_eye_over_a_pack_is_explained_and_no_other()
    {
        using var game = MissionScene.Play(1);
        game.GoTo("Area0");
        foreach (var isTold in (bool[])[true, false])
        {
            game.StandAt(new Vector3(-2f, 0f, 26f), seconds: 6f);
            Assert.Equal("", Toast);
            game.StandAt(new Vector3(-8f, 0f, 37f), seconds: 0.5f);
            Assert.Contains(Scene.InPlay<MapPropLabel_EnemySpawnPoint>(), static camp => camp.EyeBase.Object.Active);
            Assert.Equal(isTold ? Translate.T("HintMessage/Sight_Eye") : "", Toast);
        }
    }

    [Theory]
    [InlineData("0 0 0", true)]
    [InlineData("0 0 0*", true)]
    [InlineData("0 0* 0*", false)]
    [InlineData("0 0 1", false)]
    public void Three_alike_merge_unless_two_are_favourites(string tiers, bool canMerge) => Assert.Equal(canMerge, Notification_HaveMergeables.HaveUniqueMergeables(
        tiers.Split(' ').Select(piece => new UniqueEquipmentSaveData { ID = 1, Tier = piece[0] - '0', Favourited = piece.Length > 1 })));

    [Fact]
    public void Mail_is_counted_once_for_a_burst_and_never_for_an_earlier_life()
    {
        using var game = new GameHost();
        var reads = new List<(bool IsForced, TaskCompletionSource<int> Answer)>();
        var counts = new List<int>();
        var mail = new SceneObject("Mail").Add(new MailboxRefresh { ReadUnreadCount = Read });
        mail.OnCounted.Add(counts.Add);
        foreach (var force in new[] { false, true, false })
            mail.RequestMailboxRefresh(force);

        Answer(0, 3);
        mail.Object.Active = false;
        mail.Object.Active = true;
        Answer(1, 4);
        Answer(2, 5);
        Assert.Equal([3, 5], counts);
        Assert.Equal([true, true, true], reads.Select(read => read.IsForced));

        Task<int> Read(bool isForced)
        {
            reads.Add((isForced, new TaskCompletionSource<int>()));
            return reads[^1].Answer.Task;
        }

        void Answer(int read, int count)
        {
            reads[read].Answer.SetResult(count);
            game.Step();
        }
    }

    private static string BadgesOf(Component button) =>
        string.Join(' ', button.Object.FindChild(MenuBadges.Name)!.Children.Where(mark => mark.ActiveInHierarchy).Select(mark => mark.Name));
}
