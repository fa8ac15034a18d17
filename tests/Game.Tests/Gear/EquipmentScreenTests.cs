/*
 * Plays the equipment screen, its detail page, presets, merging and the equip lesson as a player
 * would, by tapping scene objects by name. A test starts a game with Start, puts pieces into the
 * save through Wardrobe, opens the screen, and then checks both what the labels show and what the
 * save holds. Leader, Bag, Toast and Own come from GearGame and work on static game state, so
 * Start has to come before pieces are given or worn. The using variable ends that game when the
 * test returns. Taps need game time to take effect, which is why runs and steps stand between an
 * action and its check.
 */
using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Cards;
using Velmoor.Game.Gear.Details;
using Velmoor.Game.Gear.Inventory;
using Velmoor.Game.Gear.Merging;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Views.Party;
using Velmoor.Game.Hud.Badges;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Tutorial;
using Velmoor.Game.Missions.Tutorial.Highlight;
using Velmoor.Game.Save;
using Velmoor.Game.Startup.Records;
using Velmoor.Game.Ui;
using static Velmoor.Game.Tests.Gear.GearGame;

namespace Velmoor.Game.Tests.Gear;

public class EquipmentScreenTests
{
    /// <summary>
    /// Asks the UI anew at each use, so one test can read it before and after a tap.
    /// </summary>
    private static bool IsDetailOpen => UIController.IsShowing(UniqueEquipmentCard_DetailView.TemplateName);

    [Fact]
    public void The_lesson_leads_to_the_quilt_past_a_bow_that_Pim_cannot_hold()
    {
        using var game = Start();
        Wardrobe.Give("DuskBow");
        Wardrobe.Give("WetSocks");
        Wardrobe.Give("ScarecrowCoat", tier: 1); // rarer, but with less health
        // Begun after the three other pieces are in the bag, so the lesson has wrong candidates to
        // pass over.
        var quilt = BeginEquipLesson();
        // Read before the quilt is worn; the figure on the screen must exceed it at the end.
        var health = PartyManager.Instance!.LeaderHeroPlayer!.GetMaxHealth();

        // Names of the scene objects the hand must point at, in this order. Each tap brings about
        // the next step, so the order can't be changed.
        foreach (var step in new[] { "Equipment", "GrannysQuilt", "Equip" })
        {
            UIController.PressBack(); // leads nowhere
            game.Run(0.3f);
            // The hand may be there while it points at nothing yet, hence the null check. The wait
            // ends with a failure naming the step if the hand does not arrive within 3.
            game.RunUntil(() => Scene.FindAll<SharedButtonTutorialOverlay>().Exists(hand => hand.PointedAt?.Object.Name == step), 3f, $"The hand at {step}");
            game.TapAt(Taps.MiddleOf(game.Get<SharedButtonTutorialOverlay>().PointedAt!.Object));
            game.Run(0.4f);
        }

        Assert.Equal((EquipmentPosition.Body, true), (quilt.EquipmentPosition, TutorialSaveData.GetSave()!.EquipFirstEquipmentTutorialCompleted));
        var screen = game.Get<InventoryController_Unique>();
        // A look is named by key and rarity, so the trailing 0 is the quilt at tier 0. The preview
        // figure must wear it, not just the save.
        Assert.Contains("GrannysQuilt:0", screen.Worn.Preview.Body!.Worn);
        // The third figure is maximum health. It is found by position, so a new order of the
        // figures would break this test and the one on changed figures.
        Assert.True(int.Parse(screen.Stats.Values[2].ValueText.Layout.Text) > health);
        game.TapThrough("EquipmentView/Window/Close");
        Assert.False(UIController.HasOpenPopup());
    }

    [Fact]
    public void A_lit_slot_takes_the_taps_of_its_card_until_it_is_put_out()
    {
        using var game = Start();
        var slot = game.OpenEquipment().Worn.EquipmentSlots.Single(slot => slot.EquipmentPosition == EquipmentPosition.MainHand);
        var chosen = new List<EquipmentSlot>();

        // While subscribed, the slot hands itself to the callback and its card does not open the
        // detail page.
        slot.Subscribe(chosen.Add);
        game.Run(0.5f); // else nobody can have seen it light up
        game.TapAt(Taps.MiddleOf(slot.Object));
        Assert.False(IsDetailOpen);

        slot.UnSubscribe();
        game.Run(0.5f); // else it would be a double click
        game.TapAt(Taps.MiddleOf(slot.Object));
        Assert.True(IsDetailOpen);
        // The callback was met once, by the first tap; the second went to the card, as the list
        // did not grow.
        Assert.Equal([slot], chosen);
    }

    [Fact]
    public void An_empty_slot_leaves_in_the_bag_what_fits_there_until_it_is_filled_or_tapped_again()
    {
        using var game = Start();
        foreach (var key in (string[])["OnionRing", "DuskBow", "Doughnut", "Bucket"])
            Wardrobe.Give(key);
        var screen = game.OpenEquipment();

        // None of the four pieces fits the feet, so the bag is empty and shows its note instead of
        // cards.
        Assert.Equal(0, CountAfter(EquipmentPosition.Feet));
        Assert.Equal(Translate.T("EquipmentView_NothingFits"), screen.Bag.Cards.Note.Text);
        // Two of the four pieces fit a ring slot. The second tap on the same slot ends the choice
        // and brings back all 4.
        Assert.Equal(2, CountAfter(EquipmentPosition.Ring2));
        Assert.Equal(4, CountAfter(EquipmentPosition.Ring2));
        // Narrows the bag to the two rings once more; the count itself is not needed.
        CountAfter(EquipmentPosition.Ring2);
        game.TapThrough("Content/OnionRing", "Equip"); // goes into the first
        // 4 pieces less the one put on. Were the bag still narrowed to rings, it would show 1.
        Assert.Equal(3, screen.Bag.Pieces.Count());

        int CountAfter(EquipmentPosition tapped)
        {
            // Taps the slot at its middle and then waits, so that the bag has followed and a
            // second tap on the same slot is not taken for a double click.
            game.TapAt(Taps.MiddleOf(screen.Worn.EquipmentSlots.Single(slot => slot.EquipmentPosition == tapped).Object));
            game.Run(0.5f);
            return screen.Bag.Pieces.Count();
        }
    }

    [Theory]
    [InlineData("PostCap", "Doughnut")]
    [InlineData("BreadKnife", null)] // takes the doughnut's place in the bag
    public void A_press_is_for_the_piece_that_it_met_whatever_comes_into_the_bag_meanwhile(string arrival, string? opened)
    {
        using var game = Start();
        Wardrobe.Give("Doughnut");
        game.OpenEquipment();

        game.Press("Content/Doughnut");
        // The piece arrives between press and lift, so the bag is laid out anew under the finger.
        Wardrobe.Give(arrival).SetFavourited(true);
        Controls.Lift();
        game.Run(0.3f);

        // Yields null when no page is open. The page is asked for only after that check, since
        // there would be none to read.
        Assert.Equal(opened, IsDetailOpen ? game.Get<UniqueEquipmentCard_DetailView>().UniqueEquipmentSaveData!.Row!.Key : null);
    }

    [Fact]
    public void Slots_hint_at_what_fits_and_follow_what_is_put_on_and_taken_off()
    {
        using var game = Start();
        Wardrobe.Give("OnionRing");
        Wardrobe.Give("DuskBow").isNew = true;
        Wardrobe.Give("Hummingbow").isNew = true;
        // Hero 1 is not the leader, so this cap must neither appear in the bag nor cause a hint.
        Wardrobe.Wear("PostCap", heroID: 1);
        var screen = game.OpenEquipment();
        // The ring hints at the first ring slot alone. The two bows are new but can't be held by
        // the leader, so the main hand stays dark.
        Assert.Equal([EquipmentPosition.Ring1], Hinted());
        Assert.Equal(3, screen.Bag.Pieces.Count()); // not the other hero's cap

        game.TapThrough("OnionRing", "Equip", "Content/DuskBow", "Equip");
        // The refused bow leaves its page open, which is why the next chain begins by closing it.
        Assert.Equal((true, Translate.T("HintMessage/ICannotEquipThat")), (IsDetailOpen, Toast));
        game.TapThrough("UniqueEquipmentDetailView/Window/Close", "Ring1/OnionRing", "UnEquip", "UnEquipAll", "Confirm");
        // With everything taken off, the ring and the sword lie in the bag and both their slots
        // hint again. The order of the list is that of EquipmentSlots.
        Assert.Equal([EquipmentPosition.MainHand, EquipmentPosition.Ring1], Hinted());
        Assert.Null(PartyManager.Instance!.LeaderHeroPlayer!.uniqueWeapon);

        // The bow the leader could not use goes to the next hero, hero 1, and must be found in
        // that hero's save.
        game.TapThrough("NextHero", "Hummingbow", "Equip");
        Assert.Contains(HeroSaveData.Find(1)!.GetWornUniques(), piece => piece.Row!.Key == "Hummingbow");
        // Arrives while the screen is open. Leaving through the party view and closing must clear
        // the new mark on this piece as well as on those seen earlier.
        Wardrobe.Give("Bucket").isNew = true;
        game.TapThrough("Buttons/Party", "PartyView/Window/Close", "EquipmentView/Window/Close");
        Assert.DoesNotContain(Bag, piece => piece.isNew);

        IEnumerable<EquipmentPosition> Hinted() => screen.Worn.EquipmentSlots.Where(slot => slot.Notification.Active).Select(slot => slot.EquipmentPosition);
    }

    [Fact]
    public void A_figure_tells_a_change_for_as_long_as_it_is_the_last()
    {
        using var game = Start();
        Wardrobe.Wear("GrannysQuilt");
        var (equal, alike, better) = (Wardrobe.Give("GrannysQuilt"), Wardrobe.Give("GrannysQuilt"), Wardrobe.Give("GrannysQuilt"));
        // Level is to be the one difference between the four quilts.
        better.SetLevel(5, invoke: false);
        // Clears the rolled affixes, which could otherwise make two quilts of the same level give
        // different health.
        SaveHandler.GetAll<UniqueEquipmentSaveData>().ForEach(static piece => piece.Edit(static rolled => rolled.SavedAffixes.Clear()));
        // The hero's figures were worked out with the rolls still in place. They are refreshed
        // before the screen opens, so that the first swap is no change.
        PartyManager.Instance!.LeaderHeroPlayer!.InvokeRefreshUniques();
        var health = game.OpenEquipment().Stats.Values[2];

        // From the worn quilt to an equal one nothing shows; to the better one the figure rises;
        // back to the equal one it falls; to another alike the mark of the fall must vanish.
        Assert.Equal((null, false, false), Wear(equal));
        Assert.Equal((TextColors.Gain, true, false), Wear(better));
        Assert.Equal((TextColors.Missing, false, true), Wear(equal));
        Assert.Equal((null, false, false), Wear(alike));

        (string? Color, bool IsUp, bool IsDown) Wear(UniqueEquipmentSaveData piece)
        {
            piece.SetToEquip(EquipmentPosition.Body, Leader.ID);
            game.Run(0.5f);
            // Looks for either colour in the raw text with its markup; null means that the figure
            // has neither.
            var color = new[] { TextColors.Gain, TextColors.Missing }.FirstOrDefault(health.ValueText.Text.Contains);
            return (color, health.ImproveArrow!.Active, health.DisproveArrow!.Active);
        }
    }

    [Fact]
    public void Before_a_coat_is_changed_its_page_says_what_that_does_to_the_hero_s_health()
    {
        using var game = Start();
        Wardrobe.Wear("GrannysQuilt");
        var coat = Wardrobe.Give("ScarecrowCoat", tier: 1);
        // Taken while the quilt is still worn, as the left side of the expected line.
        var before = StatsSnapshot.Of(Leader.ID).Health;
        UniqueEquipmentCard_DetailView.Open(null)!.Bind(coat, Leader.ID);
        // Gives the page a step to fill and lay out its text before it is read.
        game.Step();
        // Read before the coat goes on, so it is a forecast; the figure it is held against is
        // measured after Equip.
        var line = game.Get<EquipmentInfo>().WornStatText.Layout.Text;

        game.TapThrough("Equip");
        Assert.Equal($"In place of Granny's Quilt: Health {before} → {StatsSnapshot.Of(Leader.ID).Health}", line);
    }

    [Fact]
    public void Beside_a_rarer_weapon_stands_what_the_one_in_hand_does()
    {
        using var game = Start();
        var held = Leader.GetWornUniques()[0];
        held.SetLevel(9, invoke: true);
        UniqueEquipmentCard_DetailView.Open(null)!.Bind(held, Leader.ID);
        game.Step();
        // The reference is the held weapon's own damage line, read from its own page.
        var damage = game.Get<EquipmentInfo>().PrimaryStatText.Layout.Text;
        // The first page has to go before the second opens, or the later lookup could read the old
        // one.
        UIController.CloseUIImmediately(game.Get<UniqueEquipmentCard_DetailView>().Object);

        UniqueEquipmentCard_DetailView.Open(null)!.Bind(Wardrobe.Give("BreadKnife", tier: 3), Leader.ID);
        game.Step();

        // Only the end is compared, because other words may stand before the damage.
        Assert.EndsWith(damage, game.Get<EquipmentInfo>().WornStatText.Layout.Text);
    }

    [Fact]
    public void A_piece_that_is_taken_off_and_put_on_again_brings_its_skill_no_readier()
    {
        using var game = Start();
        Wardrobe.Wear("EmergencyBiscuit");
        // Uses the skill up, so that there is a cooldown that could be lost.
        Skill().ConsumeCharge();
        var cooldown = Skill().GetCooldownRemaining();

        game.OpenEquipment();
        // Goes by way of the party view between taking off and putting on, so the hero spends game
        // time without the piece.
        game.TapThrough("Necklace/EmergencyBiscuit", "UnEquip", "Buttons/Party", "PartyView/Window/Close", "Content/EmergencyBiscuit", "Equip");

        // Up to 4 may pass during the taps. A skill that came back ready would have 0 left, below
        // the range whenever the cooldown was longer than 4; one started afresh could lie above
        // it.
        Assert.InRange(Skill().GetCooldownRemaining(), cooldown - 4f, cooldown);

        // Finds the controller anew at each call, since taking the piece off may leave an earlier
        // one out of use.
        static SkillControllerBase Skill() => PartyManager.Instance!.LeaderHeroPlayer!.GetSkillControllerBySkillID(SkillBook.RowOf("SecondWind").ID)!;
    }

    [Fact]
    public void The_bag_sorts_every_key_both_ways_and_keeps_equals_in_their_order()
    {
        using var game = Start();
        // Tiers by index are 0, 0, 3 and 1. Upwards that gives 0, 1, 3, 2.
        UniqueEquipmentSaveData[] pieces = [Wardrobe.Give("BreadKnife"), Wardrobe.Give("BreadKnife"), Wardrobe.Give("BeeCoat", 3), Wardrobe.Give("OnionRing", 1)];
        var screen = game.OpenEquipment();
        Assert.Equal([0, 1, 3, 2], Order());
        game.Tap("SortDirection");
        // Downwards the two equal knives still stand as 0, 1. Simply reversing the list would have
        // given 2, 3, 1, 0.
        Assert.Equal([2, 3, 0, 1], Order());
        game.TapThrough("SortType", "EquipmentView/Window/Close");
        // Order reads this variable at each call, so it must be set to the newly opened screen.
        screen = game.OpenEquipment();
        Assert.Equal([0, 1, 3, 2], Order()); // by rarity, upwards

        // Turns the bag into indexes of the given pieces. A piece not among them would show as -1
        // and fail the comparison.
        IEnumerable<int> Order() => screen.Bag.Pieces.Select(piece => Array.IndexOf(pieces, piece));
    }

    /// <summary>
    /// The first level costs 200 gold and 1 scroll. When both are short, gold is the one named.
    /// </summary>
    [Theory]
    [InlineData(200, 1, 1, null)]
    [InlineData(199, 1, 0, CurrencyType.Gold)]
    [InlineData(200, 0, 0, CurrencyType.WeaponScroll)]
    [InlineData(199, 0, 0, CurrencyType.Gold)]
    public void A_level_takes_both_prices_or_neither(int gold, int scrolls, int level, CurrencyType? missed)
    {
        using var game = Start();
        CurrencySaveData.GetCurrencySave(CurrencyType.Gold).SetToZero();
        var screen = game.OpenEquipment();
        // The money comes after the screen is open, so the mark on the card has to follow the
        // wallet and not just the state at opening.
        CurrencySaveData.GetCurrencySave(CurrencyType.Gold).ChangeAmount(gold);
        Own(CurrencyType.WeaponScroll, scrolls);
        var sword = Leader.GetWornUniques()[0];
        sword.SetLevel(0, invoke: true);
        // The first slot is the main hand. Its mark is lit just when both prices can be paid.
        Assert.Equal(level == 1, screen.Worn.EquipmentSlots[0].Card.UpgradeNotification.Active);

        game.TapThrough("MainHand/WoodenSword", "LevelUp");

        // Level is 0 or 1 here and doubles as the number of prices paid: 200 gold and 1 scroll
        // leave 0 and 0, while 199 and 1 stay as they were.
        Assert.Equal((level, gold - 200L * level, scrolls - level), (sword.Level, Wallet.Amount(CurrencyType.Gold), Wallet.Amount(CurrencyType.WeaponScroll)));
        Assert.Equal(missed is null ? "" : Translate.T("HintMessage/NotEnough", new CurrencyItem { currencyType = missed.Value }.GetItemName()), Toast);
    }

    [Fact]
    public void Nothing_beckons_to_raise_a_bow_that_nobody_can_hold()
    {
        using var game = Start();
        Leader.GetWornUniques()[0].SetLevel(9, invoke: true); // its last
        // Ample money, so that the marks stay dark because of the bow and not because of its
        // price.
        Own(CurrencyType.Gold, 1_000_000);
        Own(CurrencyType.WeaponScroll, 1000);
        Wardrobe.Give("DuskBow");
        var screen = game.OpenEquipment();

        // Checked twice, on the badge that sums up the gear and on the bow's own card.
        Assert.False(game.Get<Notification_HaveNewUnique>().UpgradeNotification!.Active);
        Assert.False(Assert.Single(screen.FindAllInChildren<UniqueEquipmentCard_Inventory>(), card => card.Object.Name == "DuskBow").UpgradeNotification.Active);
    }

    [Fact]
    public void An_amulet_has_no_level_to_buy()
    {
        using var game = Start();
        Wardrobe.Wear("SpareTooth");
        var slot = game.OpenEquipment().Worn.EquipmentSlots.Single(slot => slot.EquipmentPosition == EquipmentPosition.Necklace);
        // With gold and scrolls at hand, a missing price can't be what hides the level button.
        Own(CurrencyType.Gold, 1_000_000);
        Own(CurrencyType.AmuletScroll, 1000);
        game.TapThrough("Necklace/SpareTooth");

        var view = game.Get<UniqueEquipmentCard_DetailView>();
        // The delete button must still be there, which shows that the level button alone is
        // withheld and not the whole row.
        Assert.Equal((false, false, true), (view.LevelUpButton.Object.Active, slot.Card.UpgradeNotification.Active, view.DeleteButton.Object.Active));
    }

    [Fact]
    public void Salvage_spares_favourites_and_the_weapon_in_hand_and_a_salvaged_piece_stays_gone()
    {
        using var game = Start();
        var cap = Wardrobe.Wear("PostCap");
        game.OpenEquipment();
        game.TapThrough("MainHand/WoodenSword", "Salvage");
        Assert.Equal(Translate.T("HintMessage/EquippedWeaponCantBeSalvaged"), Toast);
        game.TapThrough("UniqueEquipmentDetailView/Window/Close", "Head/PostCap", "Switches/Favourite", "Salvage");
        // Sword and cap are both still worn: the first refusal was for the weapon in hand, the
        // second for the favourite.
        Assert.Equal((2, Translate.T("HintMessage/ItemFavourited")), (Leader.GetWornUniques().Count, Toast));

        game.Tap("Switches/Favourite");
        // Kept before salvage closes the page, because its buttons are pressed once more
        // afterwards.
        var view = game.Get<UniqueEquipmentCard_DetailView>();
        game.TapThrough("Salvage");
        game.Tap("Confirm");
        view.Header.FavouriteButton.OnClick.Invoke(); // while it slides away
        // Both handlers are called directly while the page leaves. Either could write the salvaged
        // piece back into the save, which the lookup by key would then find.
        view.EquipButton.OnClick.Invoke();
        game.Run(0.3f);
        Assert.Null(SaveHandler.GetWithKey<UniqueEquipmentSaveData>(cap.KEY));
        // Only the sword's key is left among what the hero wears.
        Assert.Equal((1, false), (Leader.EquippedUniqueKeys.Count, IsDetailOpen));
    }

    [Theory]
    [InlineData("MainHand/WoodenSword")]
    [InlineData("Body/GrannysQuilt")]
    public void A_level_brings_what_its_page_has_announced(string piece)
    {
        using var game = Start();
        Wardrobe.Wear("GrannysQuilt");
        Wardrobe.Wear("PostCap", tier: 4); // its rarity counts for both
        foreach (var currency in new[] { CurrencyType.Gold, CurrencyType.WeaponScroll, CurrencyType.ArmorScroll })
            Own(currency, 100_000);
        game.OpenEquipment();
        game.TapThrough(piece);
        var page = game.Get<UniqueEquipmentCard_DetailView>();
        // Raises the piece four times, so each announced value is also checked as the starting
        // value of the next.
        for (var level = 2; level < 6; level++)
        {
            // Taken before the purchase: the part behind the arrow is what the page announces for
            // the next level.
            var next = page.GainText.Text.Split(" → ")[1];
            game.TapThrough("LevelUp");
            // What was announced must now stand in front of the arrow, as the current value.
            Assert.Contains($" {next} → ", page.GainText.Text);
            if (piece.StartsWith("Main"))
                Assert.Contains(next.Replace("-", " - "), page.Info.PrimaryStatText.Text);
            else
                Assert.Equal(next, $"{PartyManager.Instance!.LeaderHeroPlayer!.GetMaxHealth()}");
        }
    }

    [Fact]
    public void A_hero_who_does_not_lead_has_figures_too()
    {
        using var game = Start();
        Wardrobe.Wear("PostCap", heroID: 1);
        var screen = game.OpenEquipment();
        game.TapThrough("NextHero");
        // Copies the texts now; the labels themselves will change once the hero leads.
        var shown = screen.Stats.Values.ConvertAll(value => value.ValueText.Text);

        PartyManager.Instance!.ChangeHero(1);
        game.Run(0.5f);
        // Figures worked out for a hero who does not lead must match those he has as leader,
        // markup included.
        Assert.Equal(screen.Stats.Values.ConvertAll(value => value.ValueText.Text), shown);
    }

    [Fact]
    public void Even_a_common_piece_is_discarded_only_after_a_question()
    {
        using var game = Start();
        var cap = Wardrobe.Wear("PostCap");
        game.OpenEquipment();

        // After Cancel the page stays open, so the next chain can begin with Salvage straight
        // away.
        game.TapThrough("Head/PostCap", "Salvage", "Cancel");
        Assert.Same(cap, SaveHandler.GetWithKey<UniqueEquipmentSaveData>(cap.KEY));

        game.TapThrough("Salvage", "Confirm");
        Assert.Equal((null, false), (SaveHandler.GetWithKey<UniqueEquipmentSaveData>(cap.KEY), IsDetailOpen));
    }

    [Fact]
    public void The_only_weapon_of_a_hero_is_not_discarded_though_he_has_laid_it_down()
    {
        using var game = Start();
        var sword = Assert.Single(Leader.GetWornUniques());
        // Now he wears nothing, so being worn can't be what protects the sword.
        sword.SetToUnEquip(Leader.ID, invoke: true);
        Wardrobe.Give("DuskBow"); // which he can't hold
        Assert.False(EquipmentActions.TrySalvage(sword));

        // A weapon he can hold lifts the protection; the bow above did not count as one.
        Wardrobe.Give("BreadKnife");
        Assert.True(EquipmentActions.TrySalvage(sword));
    }

    /// <summary>
    /// The lowest and the highest roll give the two ends of the range the card prints, 6 and 12.
    /// </summary>
    [Theory]
    [InlineData(1, 6)]
    [InlineData(100, 12)]
    public void The_card_names_what_this_very_piece_has_rolled(int roll, int health)
    {
        using var game = Start();
        var root = Wardrobe.Give("OldRoot");
        // The roll is set before the piece is worn and shown, so card and hero both see it.
        root.SavedAffixes[0].rolledValue = roll;
        root.SetToEquip(EquipmentPosition.MainHand, Leader.ID);
        game.OpenEquipment();

        game.TapThrough("MainHand/OldRoot", "Switches/Details");

        Assert.Equal($"+{health} base health (6-12)", game.Get<UniqueEquipmentCard_DetailView>().Info.AffixText.Layout.Text);
    }

    [Fact]
    public void A_reset_puts_a_common_copy_into_the_same_hand()
    {
        using var game = Start();
        var knife = Wardrobe.Wear("BreadKnife", tier: 4);
        // Changing the key of a saved affix leaves the knife in need of a reset, and its page then
        // offers Reset in place of the usual buttons.
        knife.SavedAffixes[0].Key = "Momentum";
        game.OpenEquipment();
        game.TapThrough("MainHand/BreadKnife");
        Assert.False(game.Get<UniqueEquipmentCard_DetailView>().Buttons.Active);

        game.TapThrough("Reset");

        var copy = Assert.Single(Leader.GetWornUniques());
        // The copy has the same ID but starts at tier 0 and needs no further reset. It is a new
        // piece in the main hand, and the old one must not drop into the bag.
        Assert.Equal((knife.ID, 0, false), (copy.ID, copy.Tier, copy.EquipmentBalancedUpdated().NeedsReset));
        Assert.DoesNotContain(knife, Bag);
    }

    [Fact]
    public void Every_piece_can_be_previewed_and_sets_are_lit_by_who_is_looked_at()
    {
        using var game = Start();
        Wardrobe.Wear("BeeVeil", heroID: 0);
        Wardrobe.Wear("BeeGloves", heroID: 0);
        // Previews must not create or equip anything; this count is compared after all rows have
        // been shown.
        var owned = SaveHandler.GetAll<UniqueEquipmentSaveData>().Count;
        var view = UniqueEquipmentCard_DetailView.Open(null)!;
        foreach (var row in GameDataManager.Instance.GetAllGameData<EquipmentData>()!)
        {
            view.BindPreview(row, heroID: 0, tier: 10, level: 3);
            // Pressing Equip on a preview must do nothing, though the handler is called directly.
            view.EquipButton.OnClick.Invoke();
            Assert.True(view.Info.Object.Active && !view.Buttons.Active, row.Key);
            // A brace would be a placeholder left unfilled, and the colour would mark something as
            // missing.
            Assert.DoesNotContain(view.FindAllInChildren<Label>(), label => label.Text.Contains('{') || label.Text.Contains(TextColors.Missing));
        }

        Assert.Equal(owned, SaveHandler.GetAll<UniqueEquipmentSaveData>().Count);
        view.BindPreview(Wardrobe.RowOf("BeeCoat"), heroID: 0, tier: 0, level: 0);
        // Hero 0 wears two pieces of the set, so the bonus for 2 is white and the one for 3 grey.
        // The previewed coat does not count as worn.
        Assert.Contains("<color=#FFFFFF>(2)", view.Info.SetAbilityText.Text);
        Assert.Contains("<color=#787878>(3)", view.Info.SetAbilityText.Text);
        // The same piece with an explicit empty list of worn gear, so no bonus may be lit although
        // the hero still wears two.
        view.BindSnapshotPreview(view.UniqueEquipmentSaveData!, heroID: 0, worn: []);
        Assert.DoesNotContain("#FFFFFF", view.Info.SetAbilityText.Text);
    }

    [Fact]
    public void The_first_hero_bears_the_name_of_the_player_who_speaks_in_dialogues()
    {
        using var game = Start();
        var name = PlayerSaveData.GetPlayerSaveData()!.playerName;
        Assert.Equal(name, game.OpenEquipment().Worn.HeroNameText.Text);
        game.TapThrough("Buttons/Party");
        // The party view must show the same name, and shows it in RaceText.
        Assert.Equal(name, game.Get<PartyView>().RaceText.Text);
    }

    [Fact]
    public void A_double_click_saves_one_preset_and_deletes_one()
    {
        using var game = Start();
        game.OpenEquipment();
        game.TapThrough("EquipmentPresetsButton");
        game.DoubleTap("SaveCurrentButton");
        Assert.Single(Leader.EquippedUniquePresets);

        // Two separate taps do save twice, making 3 presets. The double tap on delete then removes
        // one and leaves 2.
        game.TapThrough("SaveCurrentButton", "SaveCurrentButton");
        game.DoubleTap("DeleteButton");
        game.TapThrough("Confirm");
        Assert.Equal(2, Leader.EquippedUniquePresets.Count);
    }

    [Fact]
    public void A_preset_is_saved_under_its_typed_name_put_on_again_and_deleted()
    {
        using var game = Start();
        var cap = Wardrobe.Wear("PostCap");
        game.OpenEquipment();
        game.TapThrough("EquipmentPresetsButton");
        // The name contains markup, which has to appear as typed and not be taken as formatting.
        game.Get<EquipmentPresetPanel>().NameInput.Text = "<b>Boss";
        game.TapThrough("SaveCurrentButton");
        // The two items are the cap and the sword he started with.
        Assert.Equal("<b>Boss saved with 2 item(s).", game.Get<EquipmentPresetPanel>().StatusText.Layout.Text);

        // The panel is closed to reach UnEquipAll beneath it. Without that step the preset would
        // have nothing to put back and the check on the cap would prove nothing.
        game.TapThrough("EquipmentPresetPanel/Window/Close", "UnEquipAll", "Confirm", "EquipmentPresetsButton", "EquipButton", "DeleteButton", "Confirm");

        Assert.Equal((EquipmentPosition.Head, 0), (cap.EquipmentPosition, Leader.EquippedUniquePresets.Count));
        Assert.True(game.Get<EquipmentPresetPanel>().EmptyText.Object.Active);
    }

    [Fact]
    public void What_has_left_the_tables_stops_no_screen()
    {
        // An ID used for both pieces and a hero, so that the lookup of their table rows finds
        // nothing.
        const int gone = 987_654;
        using var game = Start();
        for (var i = 0; i < 3; i++)
            SaveHandler.Set(new UniqueEquipmentSaveData { KEY = $"{i}", ID = gone, amount = 1 });
        // The hero's save must exist before he can wear the cap and be made leader.
        SaveHandler.Set(new HeroSaveData { KEY = $"{gone}", ID = gone });
        Wardrobe.Wear("PostCap", heroID: gone);
        PartyManager.Instance!.ChangeHero(gone);

        game.OpenEquipment();
        game.TapThrough("Head/PostCap", "UniqueEquipmentDetailView/Window/Close", "Buttons/Merge", "Content/Card");
        // Tapping a piece without a row must choose nothing for merging.
        Assert.Null(game.Get<UniqueEquipmentMergeView>().Selection.Target);
        game.TapThrough("MergeView/Window/Close", "Buttons/Party", "Ready");
        // Leaving the party view hands the lead to another hero.
        Assert.NotEqual(gone, PartySaveData.LeaderID);
    }

    /// <summary>As after the shop's tour in mission 6: the chest's piece lies in the bag.</summary>
    private static UniqueEquipmentSaveData BeginEquipLesson()
    {
        // The lesson depends on saved state: the stage and the purchase are set together and then
        // stored.
        var lessons = TutorialSaveData.GetOrCreateSave();
        (lessons.EquipmentShopStage, lessons.EquipmentShopTutorialChestPurchased) = (SkillShopTutorialStage.ShopClosed, true);
        SaveHandler.Set(lessons);
        var quilt = UniqueEquipmentSaveData.Create(Wardrobe.RowOf("GrannysQuilt").ID, tier: 0, isNew: true);
        // Given the reward's key before it is saved, so that it lies in the save as the chest's
        // piece.
        quilt.KEY = TutorialChestPurchase.EquipmentRewardKey;
        SaveHandler.Set(quilt);
        // Comes last, because whoever hears of it must already find both the progress and the
        // quilt in the save.
        TutorialSaveData.NotifyChestProgressChanged(equipment: true);
        return quilt;
    }
}
