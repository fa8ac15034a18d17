using Velmoor.Engine.Ui;
using Velmoor.Game.Attacks;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.Drops;
using Velmoor.Game.Items.Drops.Kinds;
using Velmoor.Game.Items.FlyOuts;
using Velmoor.Game.Items.Inventory;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Ui;
using static Velmoor.Game.Tests.Levels.Travel;

namespace Velmoor.Game.Tests.Items;

public class DropTests
{
    [Fact]
    public void Coins_come_to_the_hero_and_the_rest_waits_to_be_touched()
    {
        using var game = MissionScene.Play(0);
        DropItem.ClearAllDropItems(); // the loose gold of the area
        var (place, gold) = (Hero.Transform.Position, Wallet.Amount(CurrencyType.Gold));
        for (var i = 0; i < 8; i++)
            DropItemManager.DropGold(place, amount: 5);
        var wool = DropItemManager.DropRawItem(place, RawItemData.Find("MeadowWool")!, amount: 2);

        game.Run(2f);
        Assert.Equal(gold + 40, Wallet.Amount(CurrencyType.Gold));
        Assert.Same(wool, Assert.Single(DropItem.GetDropItems()));

        Hero.Agent.Warp(wool.Transform.Position);
        game.Run(0.3f);
        Assert.Equal(2, RawItemSaveData.GetAmount("MeadowWool"));
        Assert.Null(Scene.Find<DropItemLabel>());
    }

    [Fact]
    public void While_a_mission_asks_for_materials_no_six_foes_in_a_row_go_without()
    {
        using var game = MissionScene.Play(10);
        var (without, longest) = (0, 0);
        for (var foes = 0; foes < 60; foes++)
        {
            var wolf = Arena.AddFoe("Wolf", Hero.Transform.Position + Vector3.UnitZ * 30f);
            wolf.KillGameActor(new AttackMessage { attacker = Hero, defender = wolf });
            without = DropItem.GetDropItems().Any(drop => drop.DropManagerItemType == ItemType.RawItem) ? 0 : without + 1;
            longest = Math.Max(longest, without);
            DropItem.ClearAllDropItems();
        }

        Assert.Equal(5, longest);
    }

    [Theory]
    [InlineData(0.2f, 0.1f, 1)]
    [InlineData(0.2f, 0f, 1)]
    [InlineData(-7.5f, 0.1f, 2)]
    [InlineData(0.2f, 3f, 2)]
    public void Names_of_drops_never_lie_across_each_other(float east, float north, int namesShown)
    {
        using var game = MissionScene.Play(0);
        DropItem.ClearAllDropItems(); // the loose gold of the area
        var wool = RawItemData.Find("MeadowWool")!;
        var place = Hero.Transform.Position + new Vector3(4f, 0f, 0f);
        DropItemManager.DropRawItem(place, wool, amount: 1).PlayDropAnimation(place);
        DropItemManager.DropRawItem(place, wool, amount: 1).PlayDropAnimation(place + new Vector3(east, 0f, north));

        game.Run(1f);
        Assert.Equal(namesShown, CountNames());

        Hero.Agent.Warp(Hero.Transform.Position + Vector3.UnitZ); // the camera hurries after him
        game.Step();
        Assert.Equal(namesShown, CountNames());

        static int CountNames() => Scene.FindAll<DropItemLabel>().Count(label => label.AmountText.ActiveAndEnabled);
    }

    [Fact]
    public void A_won_coin_flies_to_the_gold_counter_which_waits_for_it()
    {
        using var game = MissionScene.Play(0);
        DropItem.ClearAllDropItems(); // the loose gold of the area
        Own(CurrencyType.Gold, 100);
        game.Run(1f);
        var coin = DropItemManager.DropGold(Hero.Transform.Position, amount: 5);
        var bursts = CoinBurstController.Instance!;
        Assert.True(bursts.TryGetBurstDestination(CoinBurstDestinationId.Gold, out var counter));
        var number = counter.Object.Get<CurrencyView>().AmountText;

        game.Run(0.5f);
        Assert.Equal((105, "100"), (Wallet.Amount(CurrencyType.Gold), number.Text));
        game.RunUntil(() => !coin.Exists(), withinSeconds: 2f);
        var icon = bursts.Object.GetInChildren<Image>();
        Assert.Equal(0, icon.Color.A); // it covers no hero
        game.RunUntil(() => !icon.Object.Active, withinSeconds: 2f);

        Assert.Equal(Color.White, icon.Color);
        Assert.InRange(Vector2.Distance(icon.Box.AnchoredPosition, counter.RectIn(Box.Of(bursts.Object)).Center), 0f, 5f);
        Assert.Equal("105", number.Text);

        DropItemManager.DropGold(Hero.Transform.Position, amount: 5);
        var bag = UIController.PopupUI(Template.Named(nameof(InventoryOverview)), UILayers.Screens); // nobody can fly to a counter that a window stops
        game.Run(1f);
        Assert.Equal("110", number.Text);
        UIController.CloseUIImmediately(bag);
        game.Step();
        Assert.Equal("110", number.Text);
    }

    [Fact]
    public void A_potion_touched_in_the_air_heals_a_fifth_once_it_has_landed()
    {
        using var game = MissionScene.Play(0);
        DropItem.ClearAllDropItems(); // the loose gold of the area
        Hero.SetHealthByRatio(10);
        var healed = new List<int>();
        Hero.OnHeal.Add(healed.Add);

        DropItemManager.DropPotion(Hero.Transform.Position).PlayDropAnimation(Hero.Transform.Position);
        game.Run(0.4f);
        Assert.Empty(healed);
        game.Run(0.6f);

        Assert.Equal([(int)MathF.Ceiling(Hero.GetMaxHealth() * 0.2f)], healed);
    }

    [Theory]
    [InlineData("Wolf")]
    [InlineData("Gulp")]
    public void Foes_and_bosses_leave_potions_and_scrolls(string key)
    {
        using var game = MissionScene.Play(0);
        DropItem.ClearAllDropItems(); // the loose gold of the area
        DebugDropRate.SetDebugDropRateMultiplier(100f);

        Arena.AddFoe(key, Hero.Transform.Position + Vector3.UnitZ * 3f).KillGameActor(null);

        Assert.Single(DropItemManager.AllDropItems, drop => drop is DropItem_Potion);
        Assert.Single(DropItemManager.AllDropItems, drop => drop is DropItemCurrency_UpgradeMaterial);
    }

    [Fact]
    public void A_magnet_fetches_the_loot_and_a_large_potion_heals_all_wounds()
    {
        using var game = MissionScene.Play(0);
        DropItem.ClearAllDropItems(); // the loose gold of the area
        Hero.SetHealthByRatio(10);
        DropItemManager.DropRawItem(Hero.Transform.Position, RawItemData.Find("MeadowWool")!, amount: 1);
        game.Run(1f);

        foreach (var template in new[] { "DropItem_Magnet", "DropItem_MaxPotion" })
            DropItemManager.Spawn<DropItem>(template, Hero.Transform.Position);
        game.Run(1f);

        Assert.Equal((1, Hero.GetMaxHealth()), (RawItemSaveData.GetAmount("MeadowWool"), Hero.GetCurrentHealth()));
        Assert.Empty(DropItem.GetDropItems());
    }

    [Fact]
    public void Near_coins_merge_the_oldest_make_room_and_keys_outlast_all()
    {
        using var game = Rewards.NewGame();
        var manager = new SceneObject("Drops").Add(new DropItemManager { DefaultDropLifetimeSeconds = 3f, PotionDropLifetimeSeconds = 4f });
        DropItemManager.DropDungeonKey(Vector3.Zero);
        foreach (var x in new[] { 0f, 1f, -1.1f, 1.3f, 5f })
            DropItemManager.DropGold(Vector3.UnitX * x, amount: 1);
        DropItemManager.DropPotion(Vector3.Zero);

        game.Run(1.2f);
        Assert.Equal("DungeonKey1 Gold3 Gold1 Gold1 Potion", Lying());
        manager.MaxManagedDropItems = 4;
        game.Run(0.6f);
        Assert.Equal("DungeonKey1 Gold1 Gold1 Potion", Lying());
        game.Run(1.9f);
        Assert.Equal("DungeonKey1 Potion", Lying());
        game.Run(1f);
        Assert.Equal("DungeonKey1", Lying());

        static string Lying() =>
            string.Join(' ', DropItemManager.AllDropItems.Select(drop => $"{drop.DropManagerItemType}{(drop as DropItemCurrency)?.Amount}"));
    }
}
