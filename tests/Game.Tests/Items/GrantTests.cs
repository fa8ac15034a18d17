using Velmoor.Engine.Input;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Engine.Windows;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.FlyOuts;
using Velmoor.Game.Items.Inventory;
using Velmoor.Game.Items.Purchases;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Items.RewardViews;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Shop.Products;
using Velmoor.Game.Shop.Rows;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Tests.Items;

public class GrantTests
{
    [Theory]
    [InlineData("GetSkill(99999)")]
    [InlineData("GetEquipment(Nothing)")]
    [InlineData("GetRawItem(Nothing)")]
    [InlineData("Mount(1)")]
    [InlineData("Key(1)")]
    [InlineData("99(1)")]
    public void An_entry_that_cannot_be_granted_does_not_take_the_rest_with_it(string entry)
    {
        using var game = Rewards.NewGame();

        Rewards.Give($"{entry};Gold(7)");

        Assert.False(GetItemHandler.CanGrant(GetItemsData.FetchGetItemList(entry)[0]));
        Assert.Equal((7, 0), (Wallet.Amount(CurrencyType.Gold), Wallet.Amount(CurrencyType.EndlessDungeonPremiumKey)));
    }

    [Fact]
    public void A_chest_or_an_offer_without_a_row_costs_nothing()
    {
        using var game = MissionScene.Play(20);
        var gold = Wallet.Amount(CurrencyType.Gold);
        var chest = new SceneObject("Chest");
        var reward = chest.Add(new GetItemHandler { SourceKey = "Nothing" });

        chest.Add(new PurchaseWithCurrency_Chests { GetItemHandler = reward, AmountNeed = 5 }).Purchase();
        Checkout.Begin(new IAPData { IsAvailable = true, StoreProductType = "Single_Gold_5", RewardGetItemsData = "Nothing" }, grant: () => { });

        Assert.Equal((gold, false), (Wallet.Amount(CurrencyType.Gold), UIController.IsShowing(PurchaseConfirmationView.Shop)));
    }

    [Fact]
    public void Gold_is_announced_before_the_wallet_changes_and_shown_after()
    {
        using var game = Rewards.NewGame();
        var heard = new List<string>();
        ItemSystem.OnItemCollected += (kind, amount) => heard.Add($"{kind} {amount}");
        ItemSystem.OnGoldCollected += _ => heard.Add($"owns {Wallet.Amount(CurrencyType.Gold)}");
        CurrencySaveData.OnAmountChanged += () => heard.Add("wallet");
        GetItemHandler.OnGetItems += (_, _) => heard.Add("view");

        Rewards.Give("Gold(100)");

        Assert.Equal(["Gold 100", "owns 0", "wallet", "view"], heard);
    }

    [Theory]
    [InlineData("Gold(1);UpgradeMaterial_Weapon(1)", GetItemHandler.QuickView)]
    [InlineData("Gold(1);GetSkill(Stomp)", GetItemHandler.NoView)]
    [InlineData("MonthlyPet(1);RecipeToken(1)", GetItemHandler.ChestView)]
    public void The_first_telling_entry_chooses_the_view(string reward, int view) =>
        Assert.Equal(view, GetItemHandler.ResolveGetItemViewID(GetItemsData.FetchGetItemList(reward), GetItemHandler.NoView));

    [Fact]
    public void A_chest_shows_each_card_then_all_and_goes_with_the_next_tap()
    {
        using var game = Rewards.NewGame();
        var (opened, closed) = (0, 0);
        LuckyChestView.OnChestOpened += () => opened++;
        GetItemView_Chest.OnClose += () => closed++;

        Rewards.Give("Gold(1);Gems(2);GetSkill(Stomp)", GetItemHandler.ChestView);
        game.Run(0.6f);
        game.Tap("Next"); // on the chest, to open it
        Assert.Equal((1, 0f), (opened, TimeScale.Current));
        for (var tap = 0; tap < 3; tap++)
        {
            game.Run(0.4f);
            game.Tap("Next");
        }

        game.Run(1.2f);
        Assert.Equal((1, 3, 0), (opened, game.Get<RewardGrid>().FindAllInChildren<GetItemCard>().Count, closed));
        game.Tap("Next");
        game.Run(0.3f);
        Assert.Equal((1, false, 1f), (closed, GetItemView_Chest.IsOpen, TimeScale.Current));
    }

    [Theory]
    [InlineData(1920, 1080, 13)]
    [InlineData(1920, 1080, 80)] // such as after merging everything
    [InlineData(540, 960, 80)]
    public void A_large_reward_fits_between_its_banner_and_the_hint(int width, int height, int count)
    {
        using var game = Rewards.NewGame();
        Screen.Resize(width, height);
        var pieces = GameDataManager.Instance.GetAllGameData<EquipmentData>()!.Take(count).Select(row => new UniqueEquipmentSaveData { ID = row.ID });
        GetItemHandler.ShowItemsInView([.. pieces], GetItemHandler.QuickView);
        game.Run(1f);

        var view = game.Get<GetItemView_Quick>();
        var window = view.Get<Box>();
        var cards = view.FindAllInChildren<GetItemCard>().ConvertAll(card => card.Get<Box>().RectIn(window));
        var (banner, hint) = (Find("Banner"), Find("TapHint"));
        float[] upwards = [hint.Bottom, cards.Min(card => card.Y), cards.Max(card => card.Bottom), banner.Y, banner.Bottom, window.Rect.Bottom];
        Assert.Equal(count, cards.Count);
        Assert.Equal(upwards.Order(), upwards);
        Assert.InRange(cards.Max(card => MathF.Max(-card.X, card.Right)), 0f, view.Get<Canvas>().WindowSize.X / 2f);
        Assert.Equal(count < 80, view.Object.GetInChildren<GetItemCard>().NameText.ActiveAndEnabled); // 80 names would be too small to read

        Rect Find(string name) => view.Object.FindByName(name)!.Get<Box>().RectIn(window);
    }

    [Fact]
    public void A_second_chest_waits_until_the_first_has_gone_and_neither_goes_before_its_one_card_could_be_read()
    {
        using var game = Rewards.NewGame();
        Rewards.Give("Gold(1)", GetItemHandler.ChestView);
        Rewards.Give("Gems(2)", GetItemHandler.ChestView);
        game.Run(1.1f);
        game.Push(Key.Enter); // the name has only just come
        game.Run(0.3f);
        Assert.Equal("x1", game.Get<GetItemView_Chest>().ItemCard.Card.Foot.Text);
        game.Push(Key.Enter);
        game.Run(1.6f);

        Assert.Equal("x2", game.Get<GetItemView_Chest>().ItemCard.Card.Foot.Text);
        game.Tap("Next");
        game.Run(0.3f);
        Assert.False(GetItemView_Chest.IsOpen);
    }

    [Theory]
    [InlineData("InventoryOverview", 5f, GetItemHandler.QuickView, true)]
    [InlineData("InventoryOverview", 60f, GetItemHandler.QuickView, false)]
    [InlineData("InventoryOverview", 60f, GetItemHandler.ChestView, true)]
    [InlineData("EquipmentView", 5f, GetItemHandler.ChestView, false)] // where the player has seen what came out
    public void A_reward_that_has_waited_behind_a_screen_for_long_or_was_seen_there_comes_as_a_line(string screen, float seconds, int view, bool opensView)
    {
        using var game = MissionScene.Play(20);
        Wardrobe.Wear("OldRoot"); // it is another one
        game.Run(1f);
        UIController.PopupUI(Template.Named(screen), UILayers.Screens);
        UnseenRewards.Grant(GetItemsData.FetchGetItemList("GetEquipment(OldRoot:1);UpgradeMaterial_Ring(3)"), view);
        game.Run(seconds);
        Assert.True(UnseenRewards.HasAny());

        Scene.Get<PopUpView>().CloseView();
        game.Run(1f);
        Assert.Equal(opensView, Scene.Find<GetItemView>() is { ActiveAndEnabled: true });
        Assert.Equal(opensView ? null : "Yours: Old Root, Ring Scroll x3", Scene.Find<HintMessage>()?.Message);
    }

    [Fact]
    public void The_quick_view_stacks_like_pieces_and_keeps_the_back_key_from_the_screen_below()
    {
        using var game = Rewards.NewGame();
        UIController.PopupUI(Template.Named("InventoryOverview"), UILayers.Screens);

        Rewards.Give("GetEquipment(OldRoot:1);GetEquipment(OldRoot:2);GetEquipment(OldRoot:1)", GetItemHandler.QuickView);
        var view = game.Get<GetItemView_Quick>();
        Assert.Equal(["x2", "x1"], view.FindAllInChildren<GetItemCard>().Select(card => card.Card.Foot.Text));

        game.Push(Key.Escape);
        game.Run(0.5f);
        Assert.Equal((false, true), (view.Object.Active, UIController.HasOpenPopup()));
    }

    [Fact]
    public void Rewards_fly_once_for_each_kind_and_then_tell_once()
    {
        using var game = Rewards.NewGame();
        var counter = Template.Named("TopPanel").Instantiate(UIController.GetRectTransformWithLayer(UILayers.Details)).GetInChildren<CurrencyView>();
        var (bursts, told) = (CoinBurstController.Instance!, 0);

        var reward = GetItemsData.FetchGetItemList("Stamina(1000);UpgradeMaterial_Helmet(3);UpgradeMaterial_Boots(4);SilverKey(1)");
        bursts.PlayRewardBurst(reward, bursts.Transform, () => told++);
        bursts.PlayRewardBurst(ItemType.Stamina, 5, bursts.Transform);

        var icons = bursts.FindAllInChildren<Image>();
        Assert.Equal((37, 0), (icons.Count, told));
        Assert.Equal(["HelmetScroll", "Stamina"], icons.Select(icon => ((IconSprite)icon.Sprite!).Name).Distinct().Order());
        counter.Transform.LocalScale = new Vector3(0.9f); // a finger presses it
        game.Run(1.6f);
        Assert.Equal((0, 1, Vector3.One), (bursts.FindAllInChildren<Image>().Count, told, counter.Transform.LocalScale));
    }
}
