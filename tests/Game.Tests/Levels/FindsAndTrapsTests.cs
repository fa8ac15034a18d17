using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks.Feel;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Drops;
using Velmoor.Game.Items.RewardViews;
using Velmoor.Game.Levels.Props.Spikes;
using Velmoor.Game.Levels.Props.Treasure;
using Velmoor.Game.Tests.Shop;
using static Velmoor.Game.Tests.Levels.Travel;
using static Velmoor.Game.Tests.Missions.Deeds;

namespace Velmoor.Game.Tests.Levels;

public class FindsAndTrapsTests
{
    [Theory]
    [InlineData(4, 4, false)]
    [InlineData(12, 7, true)]
    public void A_sealed_chest_opens_once_for_five_stamina_and_counts_as_one(int stamina, int left, bool opens)
    {
        using var game = MissionScene.Play(45); // asks for two
        game.GoTo("Area0");
        Own(CurrencyType.Stamina, stamina);
        var keys = Wallet.Amount(CurrencyType.SilverKey);
        game.StandAt(Place("orchard chest").Transform.Position - Vector3.UnitX * 1.2f, seconds: 1f);

        var button = game.Get<InteractiveButton>();
        game.Tap("UnsealButton/Open");
        game.Push(Key.Enter);

        Assert.Equal((left, keys + (opens ? 1 : 0)), (Wallet.Amount(CurrencyType.Stamina), Wallet.Amount(CurrencyType.SilverKey)));
        Assert.Equal((opens, opens ? 1 : 0), (!button.Exists(), Mission.CurrentValue));
    }

    [Fact]
    public void A_key_opens_a_chest_also_while_a_hit_stops_time()
    {
        using var game = MissionScene.Play(45);
        game.GoTo("Area0");
        Own(CurrencyType.Stamina, 5);
        game.StandAt(Place("orchard chest").Transform.Position - Vector3.UnitX * 1.2f, seconds: 1f);

        game.Get<CombatFeelDirector>().PlayHitStop(0.1f);
        game.Step();
        game.Push(Key.Enter);

        Assert.Equal(0, Wallet.Amount(CurrencyType.Stamina));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_a_chest_held_is_seen_until_the_next_key_and_only_after_a_fight(bool isInFight)
    {
        using var game = MissionScene.Play(20);
        game.GoTo("Area0");
        Own(CurrencyType.Stamina, 5);
        game.StandAt(Place("orchard chest").Transform.Position - Vector3.UnitX * 1.2f, seconds: 1f);
        var foe = Arena.AddFoe("Wolf", Hero.Transform.Position - Vector3.UnitX * 6f);
        if (isInFight)
            foe.SetToAlert(invokeOthers: false);

        Controls.Press(Key.Enter);
        game.Run(seconds: 0.1f);
        Controls.Release(Key.Enter);
        game.Run(seconds: 0.5f);
        Assert.Equal(isInFight ? 0 : 1, Scene.InPlay<GetItemView>().Count);

        foe.KillGameActor(null);
        game.RunUntil(static () => Scene.InPlay<GetItemView>().Count == 1, withinSeconds: 12f);
        game.Step();
        game.Push(Key.Enter);
        Assert.Empty(Scene.InPlay<GetItemView>());
    }

    [Fact]
    public void The_victory_chest_comes_at_the_kill_and_is_that_of_its_boss()
    {
        using var game = MissionScene.Play(20);
        game.GoTo("Cave_BossRoom");
        game.RunUntil(() => Scene.Find<Boss>() is not null);
        Assert.Null(Scene.Find<InteractiveProp_TreasureChest>());

        game.Get<Boss>().KillGameActor(null);

        Assert.Equal("Boss_Gulp", game.Get<InteractiveProp_TreasureChest>().Get<GetItemHandler>().SourceKey);
    }

    [Fact]
    public void Loose_gold_waits_to_be_walked_to_and_a_fountain_serves_one_wounded_hero()
    {
        using var game = MissionScene.Play(20);
        game.GoTo("Area0");
        game.GoTo("Area0"); // it lies behind a gate, and the hero was away for the toll
        var heaps = FindHeaps();
        var gold = Wallet.Amount(CurrencyType.Gold);
        game.Run(seconds: 3.5f);
        Assert.Equal(gold, Wallet.Amount(CurrencyType.Gold));
        game.StandAt(heaps.First(heap => heap.Exists()).Transform.Position, seconds: 0.5f);
        Assert.InRange(Wallet.Amount(CurrencyType.Gold) - gold, 10, 5 * 49);

        foreach (var (percent, isWholeAfter) in new[] { (100, true), (50, true), (50, false) })
        {
            game.StandAt(Place("orchard gold").Transform.Position);
            Hero.SetHealthByRatio(percent);
            game.StandAt(Place("orchard spring").Transform.Position + Vector3.UnitZ * 1.3f);
            Assert.Equal(isWholeAfter, Hero.GetHealthRatio() == 1f);
        }

        game.GoTo("Area0");
        Assert.Empty(FindHeaps());
        game.Sleep(TimeSpan.FromMinutes(5));
        game.GoTo("Area0");
        game.Run(seconds: 2.5f);
        FindHeaps()[0].PickUpAction(Hero); // as for a pet: the gold counts at once, and he is gone before it comes
        game.GoTo("Area0");
        Assert.Empty(FindHeaps());

        static List<DropItem> FindHeaps() =>
            [.. DropItem.GetDropItems().Where(drop => Vector3.Distance(drop.Transform.Position, Place("orchard gold").Transform.Position) < 4f)];
    }

    [Fact]
    public void Spikes_hurt_on_entry_and_every_five_metres_and_forget_who_has_left_play()
    {
        using var game = new GameHost();
        Arena.Open().Add<SpikedFloorManager>();
        game.Instantiate("NailAlley");
        game.Instantiate("NailAlley").Transform.Position = Vector3.UnitZ * 2f;
        var hero = Arena.AddHero(at: new Vector3(9f, 0f, 0f));
        var hit = (hero.GetMaxHealth() + 19) / 20;

        foreach (var (z, hits) in new[] { (-6f, 1), (-1.1f, 1), (-0.9f, 2), (30f, 2), (0f, 3) })
        {
            StepTo(z);
            Assert.Equal(hero.GetMaxHealth() - hits * hit, hero.GetCurrentHealth());
        }

        hero.Object.Active = false;
        hero.Transform.Position = Vector3.UnitZ * 20f;
        hero.Object.Active = true;
        var health = hero.GetCurrentHealth();
        StepTo(40f);
        Assert.Equal(health, hero.GetCurrentHealth());

        void StepTo(float z)
        {
            hero.WarpTo(Vector3.UnitZ * z);
            game.Run(seconds: 0.1f);
        }
    }
}
