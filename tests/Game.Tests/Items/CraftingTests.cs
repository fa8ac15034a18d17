/*
 * Exercises crafting, paying and recipe unlocking through a running game, and where materials come
 * from partly on hand-made rows. Most tests start a game, put goods in the purse and bag with
 * reward strings, then either call the rules directly or open a view and tap its buttons. Results
 * are read back from Wallet, SaveHandler and KnownRecipes, which are reached statically, so a game
 * must be started before they are used and is disposed when its test is done. Tests about kills
 * compare snapshots from KilledGames, and those about accounts start several games in turn on one
 * AccountFolder.
 */
using Velmoor.Engine.Storage;
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.EndlessDungeon.Runs;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Crafting;
using Velmoor.Game.Items.Inventory;
using Velmoor.Game.Items.Purchases;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Game.Tests.Startup;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Tests.Items;

public class CraftingTests
{
    /// <summary>
    /// Counts the saved gear anew on each read, so a test must keep the earlier number itself to
    /// tell how many pieces were added.
    /// </summary>
    private static int Pieces => SaveHandler.GetAll<UniqueEquipmentSaveData>().Count;
    /// <summary>
    /// Looked up on each use because the tables belong to a started game; reading it before one is
    /// started has nothing to look in.
    /// </summary>
    private static CraftingData Socks => GameDataManager.Instance.GetGameDataWithKey<CraftingData>("Make_WetSocks")!;

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Every_recipe_takes_just_its_price_and_gives_its_result(bool withUniversal)
    {
        // One game serves all recipes, so each round must end with no gold: the check for zero at
        // the end of a round is also what makes the next round's gift exact.
        using var game = Rewards.NewGame();
        foreach (var recipe in KnownRecipes.Available)
        {
            // Clears the results and leftovers of the recipe before, which would otherwise count
            // as material for this one.
            SaveHandler.RemoveAll<RawItemSaveData>();
            Rewards.Give($"Gold({recipe.GoldNeed * 2})");
            foreach (var line in new CraftOrder(recipe, 2).Plan)
            {
                // The plan is for two crafts, so its amounts already cover both and are not
                // doubled again, unlike the gold above.
                var row = RawItemData.Find(line.ItemKey)!;
                var isReplaced = withUniversal && !CraftingData.IsUniversalRawItemKey(row.Key)
                    && !CraftingData.IsUniversalRawItemKey(recipe.Result_ItemKey); // which would be made of itself
                // Universal material stands in at a rate of rarity plus one: a line needing 4 of a
                // material of rarity 2 is given as 4 * 3 = 12 universal pieces.
                var (key, each) = isReplaced ? (CraftingData.UniversalRawItemKey, row.Rarity + 1) : (row.Key, 1);
                Rewards.Give($"GetRawItem({key}:{line.AmountNeed * each})");
            }

            // The order is built again now that the goods are in the bag, and the gear is counted
            // before Make so that only new pieces show in the difference.
            var (order, before) = (new CraftOrder(recipe, 2), Pieces);
            Assert.True(order.Validate(), recipe.Key);
            order.Make();

            // Sums all materials, the result included if it is one. For a material result the
            // check reads left 2, made 2 and no new gear; for gear it reads left 0, made 0 and two
            // new pieces. Anything left over from the price would make left larger than made.
            var left = SaveHandler.GetAll<RawItemSaveData>().Sum(material => material.amount);
            var made = RawItemSaveData.GetAmount(recipe.Result_ItemKey);
            Assert.Equal((0, made, 2), (Wallet.Amount(CurrencyType.Gold), left, made + Pieces - before));
        }
    }

    [Fact]
    public void A_changed_amount_of_universal_material_is_asked_for_again()
    {
        // Twelve universal pieces pay for two pairs of socks with no other material in the bag.
        // The wool that arrives while the question is open lowers that to eleven, so the amount
        // the player agreed to no longer holds.
        using var game = Rewards.NewGame();
        var crafted = 0;
        CraftingPanel.OnItemCrafted += () => crafted++;
        Rewards.Give("Gold(1000);GetRawItem(UniversalRawMaterial:12)");
        UIController.PopupUI(Template.Named("CraftingView"), UILayers.Screens);

        foreach (var button in new[] { "Make_WetSocks/Row/Craft", "More", "Confirm" })
            TapSoon(game, button);
        // Must come after the question has been shown and before it is confirmed; given earlier,
        // the wool would already be part of the first question.
        Rewards.Give("GetRawItem(MeadowWool:1)");
        TapSoon(game, "Confirm");
        // The stale confirmation neither crafts nor takes gold.
        Assert.Equal((0, 1000), (crafted, Wallet.Amount(CurrencyType.Gold)));

        game.Run(0.3f);
        // Holding on to the click lets the second call reach the same button even if the first one
        // has closed the view, which a search by name might not.
        var confirm = game.Get<PurchaseConfirmationView>().PurchaseButton.OnClick;
        confirm.Invoke();
        confirm.Invoke(); // a double tap
        // Two pieces come from the one order of two, not from the two taps. Of 12 universal pieces
        // 11 are spent beside the wool, which leaves 1.
        Assert.Equal(
            (2, 2, 1000L - 2 * Socks.GoldNeed, 1), (crafted, Pieces, Wallet.Amount(CurrencyType.Gold), RawItemSaveData.GetAmount(CraftingData.UniversalRawItemKey)));
    }

    [Fact]
    public void A_game_killed_during_a_craft_has_paid_and_got_or_neither()
    {
        // Filled in by the prepare step, as the recipe can only be read while a game runs, and
        // used after the games are over.
        var price = 0;
        var found = KilledGames.During(
            missionID: 12,
            prepare: game =>
            {
                price = Socks.GoldNeed;
                Rewards.Give("Gold(1000);GetRawItem(MeadowWool:3);GetRawItem(RiverPebble:3)");
                UIController.PopupUI(Template.Named("CraftingView"), UILayers.Screens);
                game.Run(0.5f);
                Scene.FindAll<CraftingPanel>().Single(panel => panel.Object.Name == "Make_WetSocks").AttempCraftItem();
            },
            act: game => TapSoon(game, "Confirm"),
            look: _ => (Gold: Wallet.Amount(CurrencyType.Gold), Wool: RawItemSaveData.GetAmount("MeadowWool"), Pieces));

        // The first snapshot is the state before the craft. Without repeats exactly two states may
        // remain, in this order: nothing changed, or gold, wool and gear all changed together. A
        // state with the gold gone and no new piece would be a third entry and fail.
        var before = found[0];
        Assert.Equal([before, (before.Gold - price, before.Wool - 3, before.Pieces + 1)], found.Distinct());
    }

    [Fact]
    public void A_result_that_cannot_be_granted_is_refused()
    {
        using var game = Rewards.NewGame();
        // The recipe sets no price and no materials, so the refusal comes down to a result key
        // that names no gear.
        Assert.False(new CraftOrder(new CraftingData { Result_ItemType = "UniqueEquipment", Result_ItemKey = "Nothing" }, 1).Validate());
    }

    [Fact]
    public void New_recipes_come_first_and_stay_listed_when_their_material_is_gone()
    {
        using var game = Rewards.NewGame();
        Rewards.Give("GetRawItem(HonestClay:1)");
        UIController.PopupUI(Template.Named("CraftingView"), UILayers.Screens);
        game.Step();
        // Copied into a list at once, since the panels in the scene change below and the old order
        // is needed for comparison.
        var known = Listed();

        SaveHandler.RemoveAll<RawItemSaveData>();
        Rewards.Give("GetRawItem(MilkTooth:1)");
        game.Step();

        Assert.Contains("Sort_MilkTooth", known);
        // Whatever stands before the last known.Count names is new. With 4 known and 6 listed, the
        // first 2 are new and the last 4 must be the old ones in their old order, though the clay
        // that revealed them is gone.
        Assert.Contains("Bind_WarmHide", Listed().SkipLast(known.Count));
        Assert.Equal(known, Listed().TakeLast(known.Count));

        List<string> Listed() => [.. Scene.FindAll<CraftingPanel>().Select(panel => panel.Object.Name)];
    }

    [Fact]
    public void A_refused_purchase_stays_open_and_a_paid_one_closes_itself_and_not_what_it_opened()
    {
        using var game = Rewards.NewGame();
        // The paid action opens another window while this one is still finishing, which would show
        // up a view that closes whatever is on top instead of itself.
        PurchaseConfirmationView.Open()!.SetView(50, CurrencyType.Gem,
            () => UIController.PopupUI(Template.Named("InventoryOverview"), UILayers.Prompts));

        // With no gems the tap must leave the view open, or the second tap would find no button.
        // The final 70 is 120 - 50, so the price is taken once.
        TapSoon(game, "Confirm");
        Rewards.Give("Gems(120)");
        TapSoon(game, "Confirm");

        Assert.Equal(70, Wallet.Amount(CurrencyType.Gem));
        Assert.Equal((false, true), (UIController.IsShowing(PurchaseConfirmationView.Shop), UIController.IsShowing("InventoryOverview")));
    }

    [Theory]
    [InlineData(40, false, false, "40/<color=#B43D3D>100</color>")]
    [InlineData(40, true, false, "<color=#B43D3D>40</color>/100")]
    [InlineData(250, false, true, "150/100")]
    public void A_price_marks_what_is_short(int owned, bool marksOwned, bool afterPaying, string text)
    {
        // Starts from a bare host with a save in memory, so the purse holds just the amount of the
        // case. GetCurrency adds to the purse here. With afterPaying, 250 owned is shown as 250 -
        // 100 = 150, which still covers the price and gets no colour.
        using var game = new GameHost();
        SaveHandler.InitializeInMemory();
        ItemSystem.GetCurrency(CurrencyType.Gold, owned);

        Assert.Equal(text, PurchaseButton.GetCostText(CurrencyType.Gold, 100, showCost: true, showCurrencyIcon: false, marksOwned, afterPaying));
    }

    [Fact]
    public void A_button_is_grey_while_its_price_is_out_of_reach()
    {
        using var game = Rewards.NewGame();
        var button = new Pane(UIController.GetRectTransformWithLayer(UILayers.Screens)!).PriceButton("Buy");
        button.SetCost(CurrencyType.Gold, 100);
        Assert.Equal(Palette.Unusable, button.Button.Panel.Look);

        // Exactly the price is enough. The look is read without running the game in between, so it
        // has to follow the purse rather than wait for a later frame.
        Rewards.Give("Gold(100)");
        Assert.Equal(Palette.Of(Meaning.Spend), button.Button.Panel.Look);
    }

    [Theory]
    [InlineData(3, 3)]
    [InlineData(6, 2, 3)]
    public void The_maximum_spares_universal_material_first_and_then_takes_it(int materials, params int[] quantities)
    {
        // Gold for three pairs is the upper limit, as 99 universal pieces are more than enough. A
        // pair takes 3 wool, so 6 of each material make 2 pairs on their own: the first tap stops
        // at 2 and the next goes to 3. With 3 of each, the one pair they make is already chosen,
        // so the first tap goes straight to 3.
        using var game = Rewards.NewGame();
        Rewards.Give($"Gold({3 * Socks.GoldNeed});GetRawItem(MeadowWool:{materials});GetRawItem(RiverPebble:{materials});GetRawItem(UniversalRawMaterial:99)");
        var view = UIController.PopupUI(Template.Named(nameof(CraftQuantitySelectionView)), UILayers.Screens)!.Get<CraftQuantitySelectionView>();
        view.SetView(Socks, _ => { });
        game.Run(0.5f);
        foreach (var quantity in quantities)
        {
            game.Tap("Choice/Maximum");
            Assert.Equal(quantity, view.Quantity.Value);
        }

        // Once even universal material allows no more, the button has nothing left to do.
        Assert.False(view.MaximumButton.Interactable);
    }

    [Fact]
    public void Each_thing_in_the_bag_says_what_it_is_for()
    {
        using var game = Rewards.NewGame();
        foreach (var currency in Enum.GetValues<CurrencyType>())
            Own(currency, 1);
        foreach (var material in GameDataManager.Instance.GetAllGameData<RawItemData>()!)
            Rewards.Give($"GetRawItem({material.Key}:1)");
        var bag = UIController.PopupUI(Template.Named(nameof(InventoryOverview)), UILayers.Screens)!.Get<InventoryOverview>();

        for (var i = 0; i < InventoryOverview.ListEntries().Count; i++)
        {
            // Taps the entry by its place in the list. A text holding "Purpose/" would be a
            // translation key shown in place of its words.
            bag.Cards.OnTapped.Invoke(i);
            var info = Scene.Get<ItemInfoView>();
            Assert.True(info.PurposeText.Text is { Length: > 0 } purpose && !purpose.Contains("Purpose/"), info.ItemNameText.Text);
            // Closed and stepped before the next round, so that the search finds the view of the
            // next entry and not this one.
            UIController.CloseUIImmediately(info.Object);
            game.Step();
        }
    }

    [Theory]
    [InlineData("dungeon-entrance", "EnterButton", Meaning.Go)]
    [InlineData("rune-reforge", "RerollAll", Meaning.Spend)]
    public void A_screen_greys_what_an_empty_purse_cannot_pay(string screen, string button, Meaning meaning)
    {
        using var game = MissionScene.Play(20);
        ScreenScene.All.Single(one => one.Name == screen).Open();
        game.Run(0.5f);
        // Checked first so that the grey below is known to come from the empty purse and not from
        // a button that was grey all along.
        Assert.Equal(Palette.Of(meaning), Look());

        // A free entry would keep the dungeon open to a player without money, so it is used up
        // before the purse is emptied.
        FreeEntries.TryConsume();
        foreach (var currency in Enum.GetValues<CurrencyType>())
            Own(currency, 0);
        game.Run(1.5f);
        Assert.Equal(Palette.Unusable, Look());

        // Looks the button up again on each call, so the check does not depend on the screen
        // keeping the same object.
        PanelLook Look() => game.Get<UIController>().Object.FindByName(button)!.Get<KitButton>().Panel.Look;
    }

    [Fact]
    public void Sources_are_the_workbench_and_then_the_areas_by_their_icons()
    {
        // Mixes the separators and a stray space on purpose: all of them must split, and
        // "Nowhere", which has no area row, must drop out.
        var item = new RawItemData { DropFrom = "crafting; Wolf", AvailableArea = "Wood|Cave,Nowhere;Grove" };
        AreaData[] areas = [new() { Key = "Cave" }, new() { Key = "Wood", IconPath = "Tree" }, new() { Key = "Grove", IconPath = "Tree" }];

        var sources = ItemDropSourceResolver.Resolve(item, areas, [new CharacterData { Key = "Wolf", AppearArea = "Wood;Grove" }]);

        // Wood and Grove share an icon and become one source, with Wolf attached as it appears
        // there. Cave stands alone and without a foe. The order is that of the material's own
        // list, not of the area table, where Cave comes first.
        Assert.Equal(["True ", "False Wood Grove Wolf", "False Cave"],
            sources.Select(from => $"{from.IsCrafting} {string.Join(' ', from.AreaKeys.Concat(from.CharacterKeys))}"));
    }

    [Fact]
    public void No_material_sends_the_player_to_a_place_where_nobody_drops_it()
    {
        using var game = Rewards.NewGame();
        var tables = GameDataManager.Instance;

        // The resolver does return areas without a foe, so this checks the tables themselves. The
        // query yields offenders only, and a failure names the material and the area.
        Assert.Empty(
            from material in tables.GetAllGameData<RawItemData>()!
            from source in ItemDropSourceResolver.Resolve(material, tables.GetAllGameData<AreaData>()!, tables.GetAllGameData<CharacterData>()!)
            where !source.IsCrafting && source.CharacterKeys.Count == 0
            select $"{material.Key} in {source.AreaKeys[0]}");
    }

    [Fact]
    public void Every_foe_of_an_arena_or_the_dungeon_is_told_as_a_source_of_its_materials()
    {
        using var game = Rewards.NewGame();
        var tables = GameDataManager.Instance;
        var (areas, characters) = (tables.GetAllGameData<AreaData>()!, tables.GetAllGameData<CharacterData>()!);

        // Both game modes are joined inside the pattern, so the tutorial area is left out for
        // either. The bracket after the key keeps a foe from matching a longer name: "Wolf(" fits
        // "Wolf(3)" but not "WolfKing(1)".
        Assert.Empty(
            from area in areas
            where area.GetGameMode() is GameMode.ClearWaves or GameMode.EndlessDungeon && area.Key != LevelManager.TutorialAreaKey
            from wave in EnemyGroupData.OfArea(area.Key)
            from foe in characters
            where wave.EnemyGroup.Split(';').Any(entry => entry.StartsWith(foe.Key + "(", StringComparison.Ordinal))
            from material in foe.GetRawItemDropList()
            let sources = ItemDropSourceResolver.Resolve(RawItemData.Find(material)!, areas, characters)
            where !sources.Exists(source => source.AreaKeys.Contains(area.Key) && source.CharacterKeys.Contains(foe.Key))
            select $"{material} of {foe.Key} in {area.Key}");
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(5, true)]
    public void Notes_buy_a_recipe_once(int notes, bool isBought)
    {
        using var game = Rewards.NewGame();
        Own(CurrencyType.CraftingRecipe, notes);
        UIController.PopupUI(Template.Named(nameof(CraftmanShopView)), UILayers.Screens);
        game.Run(0.5f);
        var offer = Scene.FindAll<CraftingRecipeUnlockPurchase>()[0];
        // Taken before the first tap, so the second lands on the same spot whatever the purchase
        // has changed there.
        var place = Taps.MiddleOf(offer.Object);

        game.TapAt(place);
        game.TapAt(place);

        Assert.Equal(isBought, KnownRecipes.IsRecipeUnlocked(offer.CraftingRecipeKey));
        // One cost is taken for two taps, and with no notes nothing is taken at all.
        Assert.Equal(isBought ? notes - offer.Cost : notes, Wallet.Amount(CurrencyType.CraftingRecipe));
    }

    [Fact]
    public void A_recipe_that_was_paid_for_outlives_a_kill()
    {
        var found = KilledGames.During(
            missionID: 12,
            prepare: game =>
            {
                Rewards.Give("CraftingRecipe(5)");
                UIController.PopupUI(Template.Named(nameof(CraftmanShopView)), UILayers.Screens);
            },
            act: game => TapSoon(game, "Learn"),
            look: _ => (Notes: Wallet.Amount(CurrencyType.CraftingRecipe), Known: KnownRecipes.Available.Count(KnownRecipes.ShouldDisplayRecipe)));

        // Makes sure the purchase went through in the last snapshot; without it the next check
        // would also pass if nothing was ever bought.
        Assert.True(found[^1].Notes < found[0].Notes);
        Assert.All(found, game => Assert.Equal(game.Notes < found[0].Notes, game.Known > found[0].Known));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // when only the device remembered it
    public void A_recipe_that_was_paid_for_is_known_on_every_device(bool wasBoughtLongAgo)
    {
        using var folder = new AccountFolder();
        string recipe;
        using (var game = MissionScene.Play(12, folder.Options))
        {
            Rewards.Give("CraftingRecipe(5)");
            UIController.PopupUI(Template.Named(nameof(CraftmanShopView)), UILayers.Screens);
            recipe = Scene.FindAll<CraftingRecipeUnlockPurchase>()[0].CraftingRecipeKey;
            if (wasBoughtLongAgo)
            {
                // Without this mark, the next start treats the recipes on the device as not yet
                // given to the account.
                Preferences.Delete("CraftingRecipesHandedOver"); // which older versions don't know
                KnownRecipes.TryMarkRecipeUnlocked(recipe);
            }
            else
            {
                TapSoon(game, "Learn");
            }
        }

        if (wasBoughtLongAgo)
            Starting.Playing(folder.Options).Dispose();

        AssertKnownOnAnotherDevice(recipe, folder);
    }

    [Fact]
    public void A_material_tells_once_of_its_recipe_even_while_Craft_is_locked()
    {
        using var game = MissionScene.Play(5);
        Rewards.Give("GetRawItem(DewPearl:1)");
        Assert.Equal(Translate.T("HintMessage/UnlockedNewCraftingRecipe"), CommonSteps.Toast);

        // Gives the first message time to go, so the next check sees only what the second pearl
        // brings about.
        game.Run(5f);
        Rewards.Give("GetRawItem(DewPearl:1)");
        Assert.Equal("", CommonSteps.Toast);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // from somebody else, or before accounts remembered it
    public void A_recipe_that_was_found_is_known_on_every_device(bool didDeviceKnow)
    {
        const string recipe = "Copy_Bucket";
        using var folder = new AccountFolder();
        using (MissionScene.Play(12, folder.Options))
        {
            // The device knowing the recipe already must not keep the find from being recorded in
            // the account.
            if (didDeviceKnow)
                KnownRecipes.TryMarkRecipeUnlocked(recipe);
            Rewards.Give("GetRawItem(DewPearl:1)");
        }

        AssertKnownOnAnotherDevice(recipe, folder);
    }

    [Fact]
    public void What_one_player_has_learnt_goes_into_nobody_else_s_account()
    {
        using var folder = new AccountFolder();
        using (MissionScene.Play(12, folder.Options))
        {
            // Leaves out the first recipe that costs notes, so that the next player still has one
            // to buy in the shop.
            foreach (var recipe in KnownRecipes.Available.Where(static recipe => recipe.NotesToUnlock > 0).Skip(1))
                KnownRecipes.TryMarkRecipeUnlocked(recipe.Key);
        }

        using (var title = new GameHost(folder.Options))
            title.Await(HostedServices.Host.VisitAsync(accounts => accounts.SignUpAsync("mira@mill.example", "blue door"))).Stay();
        using var game = MissionScene.Play(12, folder.Options);
        Rewards.Give("CraftingRecipe(5)");
        UIController.PopupUI(Template.Named(nameof(CraftmanShopView)), UILayers.Screens);
        TapSoon(game, "Learn");

        // Only the recipe just bought may be in the new account, although the device remembers the
        // others from the first player.
        Assert.Single(PartySaveData.GetPartySaveData().RecipeKeys);
    }

    private static void AssertKnownOnAnotherDevice(string recipe, AccountFolder folder)
    {
        // The account's own files stay in the folder, so whatever is still known afterwards came
        // from there. No game may be running on the folder at this point.
        foreach (var file in Directory.GetFiles(folder.Options.DataFolder!, "preferences.json*")) // it has none of these
            File.Delete(file);
        using (Starting.Playing(folder.Options))
            Assert.True(KnownRecipes.IsRecipeUnlocked(recipe));
    }

    private static void TapSoon(GameHost game, string name)
    {
        // Windows need a moment to open before they can be tapped. The wait comes before the tap
        // and not after, so a caller that reads a result sees the state straight after the tap.
        game.Run(0.3f);
        game.Tap(name);
    }
}
