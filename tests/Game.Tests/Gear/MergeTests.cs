using System.Net;
using System.Text.RegularExpressions;
using Velmoor.Engine.Ui;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Details;
using Velmoor.Game.Gear.Merging;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Hud.Badges;
using Velmoor.Game.Items;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Game.Tests.Save;
using Velmoor.Game.Ui;
using static Velmoor.Game.Tests.Gear.GearGame;

namespace Velmoor.Game.Tests.Gear;

public class MergeTests
{
    [Theory]
    [InlineData(0, "Doughnut:0 Doughnut:0", true)]
    [InlineData(0, "Doughnut:0 OnionRing:0 Doughnut:1", false)]
    [InlineData(3, "OnionRing:3", true)]
    [InlineData(3, "BeeCoat:3 OnionRing:4", false)]
    [InlineData(4, "OnionRing:3 Doughnut:3", true)]
    [InlineData(4, "OnionRing:3 Doughnut:4", false)]
    [InlineData(5, "Doughnut:5", true)]
    [InlineData(5, "OnionRing:5 Doughnut:3", false)]
    [InlineData(8, "OnionRing:6", true)]
    [InlineData(9, "Doughnut:6 Doughnut:6", true)]
    [InlineData(9, "Doughnut:6 OnionRing:6", false)]
    [InlineData(10, "Doughnut:10", false)]
    public void Each_tier_asks_for_its_own_food(int tier, string others, bool merges)
    {
        using var game = new GameHost();
        Arena.Open();
        var target = Wardrobe.Give("Doughnut", tier);
        var foods = others.Split(' ').Select(food => Wardrobe.Give(food.Split(':')[0], int.Parse(food.Split(':')[1]))).ToList();
        var selection = new MergeSelection();
        selection.Clear();

        Assert.Equal(merges ? null : "NotEnoughCardToMerge", selection.Stage(target));
        if (!merges)
            return;
        foods.ForEach(food => selection.Stage(food));
        Assert.Equal(SelectState.AllSelected, selection.State);
        selection.Merge();
        Assert.Equal((target.ID, tier + 1), (Assert.Single(Bag).ID, Bag[0].Tier));
    }

    [Fact]
    public void The_badge_counts_no_weapons_that_heroes_hold()
    {
        using var game = Start();
        foreach (var hero in new[] { Leader.ID, HeroSaveData.UnlockHero(1).ID })
            Wardrobe.Give("OldRoot", tier: 0).SetToEquip(EquipmentPosition.MainHand, hero);
        Wardrobe.Give("OldRoot", tier: 0);
        Assert.False(Notification_HaveMergeables.HaveUniqueMergeables());

        Wardrobe.Give("OldRoot", tier: 0);
        Assert.True(Notification_HaveMergeables.HaveUniqueMergeables());
    }

    [Fact]
    public void Whichever_weapon_a_player_loves_the_missions_bring_its_food()
    {
        using var game = new GameHost();
        Arena.Open();
        var missions = MainMissionSaveData.Rows!.Where(MainMissionSequence.IsMainMission).OrderBy(mission => mission.ID).ToList();
        var weapons = GameDataManager.Instance.GetAllGameData<EquipmentData>()!
            .Where(row => row.Available && row.GetEquipmentGroup() == EquipmentGroup.Weapon);
        foreach (var row in weapons)
        {
            SaveHandler.GetAll<UniqueEquipmentSaveData>().ForEach(SaveHandler.Remove);
            Wardrobe.Wear(row.Key);

            Assert.Equal((row.Key, 1, 2, 5, 6), (row.Key, TierAfter(0, 26), TierAfter(27, 68), TierAfter(69, 119), TierAfter(120, 261)));

            int TierAfter(int from, int to)
            {
                GetItemHandler.GetItemsFromCodeSilently(
                [
                    .. missions.Where(mission => mission.ID >= from && mission.ID <= to).SelectMany(mission => mission.ResolveRewardItems())
                        .Where(reward => reward.itemType == ItemType.UniqueEquipment),
                ]);
                return MergeUp(row);
            }
        }

        static int MergeUp(EquipmentData row)
        {
            var selection = new MergeSelection();
            while (true)
            {
                selection.Clear();
                var own = SaveHandler.GetAll<UniqueEquipmentSaveData>().Where(piece => piece.ID == row.ID).OrderByDescending(piece => piece.Tier).ToList();
                if (own.Find(selection.IsMergable) is not { } target)
                    return own[0].Tier;
                selection.Stage(target);
                foreach (var food in selection.ListForDisplay().Where(piece => piece != target).OrderBy(piece => piece.ID == row.ID))
                    selection.Stage(food);
                selection.Merge();
            }
        }
    }

    [Theory]
    [InlineData("BeeCoat", 3, "New: +8% poison damage", "level 40")]
    [InlineData("BeeCoat", 4, "no new line before Legendary", "level 50")]
    [InlineData("BeeCoat", 9, "no new line before Mythic", "level 100")]
    [InlineData("BeeCoat", 10, "New: ", "level 110")]
    [InlineData("QueensLocket", 5, "no new line before Legendary", "")] // has no levels
    [InlineData("Doughnut", 4, "no new line before Legendary", "level 50", false)] // its own is always the same
    public void The_merge_screen_says_what_the_next_tier_brings(string key, int tier, string lines, string levels, bool isRolled = true)
    {
        using var game = new GameHost();
        Arena.Open();
        var gain = EquipmentTexts.GetTierGain(Wardrobe.RowOf(key), tier);

        Assert.Contains(lines, Regex.Replace(gain, "<.*?>", ""));
        Assert.Contains(levels, gain);
        Assert.Equal(levels.Length > 0, gain.Contains("level"));
        Assert.Equal(isRolled, gain.Contains("rolled"));
    }

    [Fact]
    public void A_favourite_weapon_is_merged_in_the_hand_and_the_account_never_holds_half_of_it()
    {
        using var game = Start();
        var sword = Leader.GetWornUniques()[0];
        (sword.Tier, sword.Level) = (0, 0);
        sword.SetFavourited(true);
        var (first, second, held) = (Wardrobe.Give("WoodenSword"), Wardrobe.Give("WoodenSword"), Wardrobe.Wear("WoodenSword", heroID: 1));
        second.SetLevel(7, invoke: false);
        var view = OpenMerge(game);
        var merges = 0;
        UniqueEquipmentMergeView.OnItemMerged += Count;

        Tap(sword, held);
        Assert.Equal(Translate.T("HintMessage/EquippedWeaponCantBeFood"), Toast);
        Tap(first, second, first); // takes both foods back
        Assert.Equal((SelectState.SelectingFoodA, false), (view.Selection.State, view.MergeButton.Interactable));
        Tap(first, second);
        game.Await(SaveHandler.FlushPendingWritesAsync());
        var before = StoredTiers(game);
        HostedServices.Host.Faults.Delay = TimeSpan.FromSeconds(0.1);
        game.Tap("MergeView/Window/Buttons/Merge");
        var stored = Enumerable.Range(0, 8).Select(_ => StoredTiers(game)).ToList();

        HostedServices.Host.Faults.Delay = TimeSpan.Zero;
        game.Await(SaveHandler.FlushPendingWritesAsync());
        UniqueEquipmentMergeView.OnItemMerged -= Count;
        var result = Assert.Single(Leader.GetWornUniques());
        Assert.Equal((1, 7, true, EquipmentPosition.MainHand, 1), (result.Tier, result.Level, result.Favourited, result.EquipmentPosition, merges));
        Assert.All(stored, tiers => Assert.Contains(tiers, new[] { before, stored[^1] }));
        Assert.Equal(("0 0 0 0 0", "0 0 1"), (before, stored[^1]));

        void Count() => merges++;

        void Tap(params UniqueEquipmentSaveData[] pieces)
        {
            foreach (var piece in pieces)
            {
                view.Cards.FindAllInChildren<UniqueEquipmentCard_MergeCard>().Single(card => card.UniqueEquipmentSaveData == piece).Object.Name = "Wanted";
                game.Tap("Content/Wanted");
                view.Cards.Object.FindByName("Wanted")!.Name = "Card";
            }
        }
    }

    [Theory]
    [InlineData("Doughnut", 0, true)]
    [InlineData("Doughnut", 1, true)]
    [InlineData("OnionRing", 0, true)] // as food
    [InlineData("OnionRing", 1, false)] // the leader may be meant
    public void What_comes_of_a_worn_piece_is_worn_in_its_place_but_by_nobody_else(string wornKey, int wearer, bool isWorn)
    {
        using var game = Start();
        var (ring, food) = (Wardrobe.Give("Doughnut", tier: 3), Wardrobe.Give("OnionRing", tier: 3));
        var hero = HeroSaveData.UnlockHero(wearer == 0 ? Leader.ID : 1);
        (wornKey == "Doughnut" ? ring : food).SetToEquip(EquipmentPosition.Ring2, hero.ID);
        var view = OpenMerge(game);
        view.Pick(ring);
        view.Pick(food);
        game.TapThrough("MergeView/Window/Buttons/Merge");

        var result = SaveHandler.GetAll<UniqueEquipmentSaveData>().Single(static piece => piece.Row!.Key == "Doughnut");
        Assert.Equal((4, isWorn ? EquipmentPosition.Ring2 : EquipmentPosition.Bag), (result.Tier, result.EquipmentPosition));
        Assert.Equal(isWorn ? hero : null, result.FindWearer());
    }

    [Theory]
    [InlineData("merged")]
    [InlineData("fed")]
    [InlineData("merged with all")]
    [InlineData("reset")]
    public void An_outfit_follows_its_piece_into_what_comes_of_it(string way)
    {
        using var game = Start();
        var ysolde = HeroSaveData.UnlockHero(1);
        var ring = Wardrobe.Wear("Doughnut", heroID: ysolde.ID);
        var outfit = ysolde.SaveCurrentEquipmentAsPreset("Sunday");
        ring.SetToUnEquip(ysolde.ID, invoke: true);
        UniqueEquipmentSaveData[] others = [Wardrobe.Give("Doughnut"), Wardrobe.Give("Doughnut")];

        if (way == "merged with all")
            game.Await(EquipmentMergeAllService.CommitAsync(EquipmentMergeAllService.BuildCurrentPlan()));
        else if (way == "reset")
            EquipmentActions.TryBalanceReset(ring);
        else
            Merge(way == "fed" ? [.. others, ring] : [ring, .. others]);

        Assert.True(ysolde.ApplyEquipmentPreset(outfit, out _));
        var worn = Assert.Single(ysolde.GetWornUniques(), piece => piece.EquipmentPosition == EquipmentPosition.Ring1);
        Assert.Equal(("Doughnut", way == "reset" ? 0 : 1), (worn.Row!.Key, worn.Tier));
    }

    [Theory]
    [InlineData("OnionRing", "StampRing", "Doughnut", true)] // the leader wears what comes of it
    [InlineData("DuskBow", "Hummingbow", "WoodenSword", false)] // she couldn't hold it
    public void Who_has_fed_a_piece_to_another_keeps_on_what_she_wears(string fed, string worn, string raised, bool isWorn)
    {
        using var game = Start();
        var food = Wardrobe.Wear(fed, tier: 3, heroID: 1);
        var (ysolde, place) = (HeroSaveData.Find(1)!, food.EquipmentPosition);
        var outfit = ysolde.SaveCurrentEquipmentAsPreset("Sunday");
        var piece = Wardrobe.Give(worn);
        piece.SetToEquip(place, ysolde.ID);

        var result = Merge(isWorn ? Wardrobe.Wear(raised, tier: 3) : Wardrobe.Give(raised, tier: 3), food);
        result.SetToEquip(place, Leader.ID);
        Assert.False(ysolde.ApplyEquipmentPreset(outfit, out _));

        Assert.Equal((ysolde, Leader), (piece.FindWearer(), result.FindWearer()));
    }

    [Fact]
    public void A_double_click_picks_a_piece_and_does_not_take_it_back()
    {
        using var game = Start();
        Wardrobe.Give("Doughnut", tier: 3);
        Wardrobe.Give("OnionRing", tier: 3);
        var view = OpenMerge(game);

        game.DoubleTap("Content/Card");

        Assert.NotNull(view.Selection.Target);
    }

    [Fact]
    public void Where_nothing_can_be_merged_a_piece_tells_how_many_others_it_lacks()
    {
        using var game = Start();
        var ring = Wardrobe.Give("Doughnut");
        Wardrobe.Give("Doughnut");
        var view = OpenMerge(game);
        Assert.Equal(Translate.T("EquipmentMerge/NoTarget"), view.Slots.Guide.Text);

        view.Pick(ring);
        game.Step();
        Assert.Contains("needs 1 more", Toast);
    }

    [Theory]
    [InlineData(3, 1)]
    [InlineData(4, 2)] // together
    public void A_merge_eats_no_hero_s_last_weapon_though_he_has_laid_it_down(int tier, int swords)
    {
        using var game = Start();
        Leader.GetWornUniques()[0].Tier = 3;
        for (var i = 1; i < swords; i++)
            Wardrobe.Give("WoodenSword", tier: 3);
        var bow = Wardrobe.Give("DuskBow", tier); // which he can't wield
        game.OpenEquipment();
        game.TapThrough("UnEquipAll", "Confirm", "Buttons/Merge");
        var view = game.Get<UniqueEquipmentMergeView>();

        Merge();
        Assert.Equal((swords + 1, Translate.T("HintMessage/LastWeaponCantBeFood")), (Bag.Count, Toast));

        Wardrobe.Give("HazelStaff");
        view.ClearAllStagedCards();
        Merge();
        Assert.Equal(["HazelStaff:0", $"DuskBow:{tier + 1}"], Bag.Select(piece => $"{piece.Row!.Key}:{piece.Tier}"));

        void Merge()
        {
            Bag.Where(piece => piece.Row!.Key == "WoodenSword").Prepend(bow).ToList().ForEach(view.Pick);
            game.TapThrough("MergeView/Window/Buttons/Merge");
        }
    }

    [Theory]
    [InlineData(2, 0, 0, "")]
    [InlineData(9, 0, 4, "2x1")]
    [InlineData(81, 0, 39, "3x3")]
    [InlineData(4, 2, 2, "2x1")]
    [InlineData(13, 0, 5, "2x1 1x1")]
    public void Merge_all_plans_with_spare_pieces_only(int common, int great, int merges, string results)
    {
        using var game = new GameHost();
        Arena.Open();
        for (var i = 0; i < common + great; i++)
            Wardrobe.Give("Bucket", tier: i < common ? 0 : 1);
        Wardrobe.Give("Bucket").Edit(piece => piece.Favourited = true);
        Wardrobe.Give("Bucket").Edit(piece => piece.Level = 1);
        Wardrobe.Wear("Bucket", heroID: 0);
        for (var i = 0; i < 3; i++)
            Wardrobe.Give("Bucket", tier: 3);

        var plan = EquipmentMergeAllService.BuildCurrentPlan();

        Assert.Equal((merges, results), (plan.MergeCount, string.Join(' ', plan.Results.Select(result => $"{result.Tier}x{result.Count}"))));
        Assert.Equal(2 * merges + plan.ResultCount, plan.Inputs.Count);
    }

    [Fact]
    public void Merge_all_refuses_a_changed_bag_and_tries_again_after_a_refused_write()
    {
        using var game = Start();
        var buckets = Enumerable.Range(0, 9).Select(_ => Wardrobe.Give("Bucket")).ToList();
        var faults = HostedServices.Host.Faults;
        OpenMerge(game);
        game.TapThrough("MergeAll");
        buckets[4].isNew = true;
        game.TapThrough("Confirm");
        var view = game.Get<EquipmentMergeAllConfirmationView>();
        Assert.Equal((Translate.T("EquipmentMergeAll_Changed"), false), (view.StatusText.Text, view.ConfirmButton.Interactable));

        game.TapThrough("Cancel", "MergeAll");
        faults.Refusal = HttpStatusCode.BadRequest;
        game.TapThrough("Confirm");
        view = game.Get<EquipmentMergeAllConfirmationView>();
        Assert.Equal((Translate.T("EquipmentMergeAll_Failed"), 9), (view.StatusText.Text, Bag.Count));

        (faults.Refusal, faults.IsOffline) = (null, true);
        game.TapThrough("Confirm", "Cancel");
        Assert.Equal((true, 9), (view.Exists(), Bag.Count));
        faults.IsOffline = false;
        game.RunUntil(() => !view.Exists());
        Assert.Equal((2, "0 2"), (Assert.Single(Bag).Tier, StoredTiers(game)));
    }

    [Fact]
    public void Merge_all_works_after_an_earlier_write_was_refused_and_counts_for_the_crafting_mission()
    {
        using var game = MissionScene.Play(28, new GameOptions { FailsOnErrors = false });
        Bag.ForEach(SaveHandler.Remove);
        HostedServices.Host.Faults.Refusal = HttpStatusCode.BadRequest;
        for (var i = 0; i < 3; i++)
            Wardrobe.Give("Bucket");
        Assert.False(game.Await(SaveHandler.FlushPendingWritesAsync()).CompletedSuccessfully);
        HostedServices.Host.Faults.Refusal = null;
        OpenMerge(game);

        game.TapThrough("MergeAll", "Confirm");

        Assert.Equal((1, 1), (Assert.Single(Bag).Tier, MainMissionSaveData.GetSave()!.CurrentValue));
    }

    [Theory]
    [InlineData("Bucket")]
    [InlineData("OnionRing")] // what it has no room for can be merged, too
    public void Merge_all_makes_room_in_a_full_account(string merged)
    {
        using var game = MissionScene.Play(28, new GameOptions { FailsOnErrors = false });
        Bag.ForEach(SaveHandler.Remove);
        for (var i = 0; i < 81; i++)
            Wardrobe.Give("Bucket").Edit(piece => piece.Favourited = merged != "Bucket");
        game.Await(SaveHandler.FlushPendingWritesAsync());
        FullAccount.Overfill(game, "OnionRing", amount: 9);
        OpenMerge(game);

        game.TapThrough("MergeAll", "Confirm");

        Assert.DoesNotContain(Bag, piece => piece.Row!.Key == merged && piece is { Tier: 0, Favourited: false });
        Assert.True(game.Await(SaveHandler.FlushPendingWritesAsync()).CompletedSuccessfully);
    }

    [Theory]
    [InlineData(0f)]
    [InlineData(4f)] // and other play waits already
    [InlineData(12f)]
    public void Merge_all_lets_the_player_go_on_when_the_line_stays_cut_and_its_late_update_brings_nothing_back(float secondsAway)
    {
        using var game = Start();
        for (var i = 0; i < 6; i++)
            Wardrobe.Give("Bucket");
        OpenMerge(game);
        game.TapThrough("MergeAll");
        HostedServices.Host.Faults.IsOffline = true;
        if (secondsAway > 0f)
            Own(CurrencyType.Gold, 7);
        game.Run(secondsAway);

        game.TapThrough("Confirm");
        game.RunUntil(() => !UIController.IsShowing(nameof(EquipmentMergeAllConfirmationView)), withinSeconds: 10f);
        Assert.Equal([1, 1], Bag.Select(piece => piece.Tier));
        Bag[0].Salvage();
        HostedServices.Host.Faults.IsOffline = false;
        game.Await(SaveHandler.FlushPendingWritesAsync());
        game.Run(0.5f);

        Assert.Equal((1L, "0 1"), (Assert.Single(Bag).amount, StoredTiers(game)));
    }

    [Theory]
    [InlineData(false, false, "0 0 0 0 1worn")]
    [InlineData(false, true, "0 0 0 0 1worn")]
    [InlineData(true, false, "0worn 1 1")]
    [InlineData(true, true, "0worn 1 1")]
    public void A_game_killed_during_a_merge_holds_the_pieces_or_the_result(bool mergesAll, bool isLineCut, string result)
    {
        const string Pieces = "0 0 0 0 0 0 0worn";

        var found = KilledGames.During(6, Prepare, Merge, _ => string.Join(' ', SaveHandler.GetAll<UniqueEquipmentSaveData>().Select(Describe).Order()));

        Assert.Equal([Pieces, result], found.Distinct());

        static string Describe(UniqueEquipmentSaveData piece) => piece.Tier + (Leader.GetWornUniques().Contains(piece) ? "worn" : "");

        static void Prepare(GameHost game)
        {
            Bag.ForEach(SaveHandler.Remove);
            for (var i = 0; i < 6; i++)
                Wardrobe.Give("WoodenSword");
            OpenMerge(game);
        }

        void Merge(GameHost game)
        {
            HostedServices.Host.Faults.IsOffline = isLineCut;
            if (mergesAll)
            {
                game.TapThrough("MergeAll", "Confirm");
            }
            else
            {
                Leader.GetWornUniques().Concat(Bag.Take(2)).ToList().ForEach(game.Get<UniqueEquipmentMergeView>().Pick);
                game.TapThrough("MergeView/Window/Buttons/Merge");
            }

            game.Run(isLineCut ? 9f : 0f);
            HostedServices.Host.Faults.IsOffline = false;
            game.Await(SaveHandler.FlushPendingWritesAsync());
        }
    }

    private static UniqueEquipmentSaveData Merge(params UniqueEquipmentSaveData[] pieces)
    {
        var selection = new MergeSelection();
        selection.Clear();
        Assert.All(pieces, piece => Assert.Null(selection.Stage(piece)));
        return selection.Merge();
    }

    private static UniqueEquipmentMergeView OpenMerge(GameHost game)
    {
        game.OpenEquipment();
        game.TapThrough("Buttons/Merge");
        return game.Get<UniqueEquipmentMergeView>();
    }

    /// <summary>Of all pieces in the database.</summary>
    private static string StoredTiers(GameHost game)
    {
        var pieces = game.Await(HostedServices.Database.Root().Child($"users/{SaveHandler.UserGuid}/UniqueEquipments").ReadAsync());
        return string.Join(' ', pieces.Children.Select(piece => piece.Child("Tier").Value).Order());
    }
}
