/*
 * Plays the shop lessons of missions 4 and 6 through the menus a player would use. A test starts
 * the mission, sets how many keys are owned, enters the shop, and then follows the tutorial hand
 * with TapPointedAt or tries to leave. The outcome is read from the lesson's gate, the wallet and
 * whether a ShopView is still in the scene.
 */
using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors.Bars;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Heroes;
using Velmoor.Game.Items;
using Velmoor.Game.Items.RewardViews;
using Velmoor.Game.Missions.Tutorial;
using Velmoor.Game.Missions.Tutorial.Highlight;
using Velmoor.Game.Shop.Views;
using Velmoor.Game.Startup;
using Velmoor.Game.Tests.Hud;
using static Velmoor.Game.Missions.Tutorial.SkillShopTutorialStage;

namespace Velmoor.Game.Tests.Shop;

public class ShopLessonTests
{
    [Theory]
    [InlineData(4, CurrencyType.SilverSkillKey, 1)]
    [InlineData(6, CurrencyType.SilverKey, 0)] // without a key the chest is free
    public void The_hand_leads_to_the_chest_and_out_again_and_nobody_leaves_before(int mission, CurrencyType key, int keys)
    {
        using var game = MissionScene.Play(mission);
        Own(key, keys);
        game.Enter();

        game.Push(Key.Escape);
        game.Run(0.3f);
        // The stage has not moved, so Escape has neither closed the shop nor skipped the lesson.
        Assert.Equal(ShopOpened, Stage());
        game.TapPointedAt("Open");
        game.RunUntil(() => GetItemView_Chest.IsOpen);
        Assert.False(game.Get<ShopView>().CanCloseWithBackNavigation());
        game.CloseRewards();
        game.TapPointedAt("Close");
        game.RunUntil(() => Scene.Find<ShopView>() is null);

        // Zero is right for both rows: mission 4 spends its one key, and mission 6 starts with
        // none and is charged none.
        Assert.Equal((ShopClosed, 0), (Stage(), Wallet.Amount(key)));
        Assert.True(mission == 4 ? Skill102EquipTutorialGate.IsPending() : EquipmentEquipTutorialGate.IsPending());

        SkillShopTutorialStage Stage() => mission == 4 ? SkillShopTutorialGate.GetCurrentStage() : EquipmentShopTutorialGate.GetCurrentStage();
    }

    [Fact]
    public void A_lesson_that_finds_another_page_open_turns_back_to_its_chest()
    {
        using var game = MissionScene.Play(4);
        Own(CurrencyType.SilverSkillKey, 2);
        game.Enter().Tabs.Choose((int)ShopView.ShopPageId.Currency);

        game.RunUntil(() => Menus.PointedAt?.Name == "Open");
        game.Run(0.4f);
        game.TapAt(Taps.MiddleOf(Menus.PointedAt!) + new Vector2(0f, -100f)); // on the picture, where the hand is

        game.RunUntil(() => GetItemView_Chest.IsOpen);
    }

    [Fact]
    public void Nobody_is_kept_in_the_shop_while_a_boss_hides_the_hand()
    {
        using var game = MissionScene.Play(4);
        Own(CurrencyType.SilverSkillKey, 1);
        // The foe is alerted on its own, and the shop is entered once the boss fight counts as
        // active, since that is what hides the hand.
        Arena.AddFoe("Gulp", PartyManager.Instance!.LeaderHeroPlayer!.Transform.Position + Vector3.UnitZ * 8f).SetToAlert(invokeOthers: false);
        game.RunUntil(() => StatsBarBoss.IsBossFightActive);
        game.Enter();

        game.Push(Key.Escape);

        game.RunUntil(() => Scene.Find<ShopView>() is null);
    }

    [Theory]
    [InlineData(45)]
    [InlineData(1)] // is back before the answer
    public void A_slow_line_lets_the_player_go_and_the_next_visit_ends_the_lesson(int secondsAway)
    {
        using var game = MissionScene.Play(4);
        Own(CurrencyType.SilverSkillKey, 2);
        var shop = game.Enter();
        // The answer to the opening takes 20 seconds. The checks below fall at about 4 seconds,
        // when the toast is up, and at about 16, when the overlay has let go although no answer is
        // due yet.
        HostedServices.Host.Faults.Delay = TimeSpan.FromSeconds(20);
        game.TapPointedAt("Open");
        Assert.False(shop.CanCloseWithBackNavigation());

        game.Pass(4);
        Assert.Equal("Looking for your things", Toast);
        game.Pass(12);
        Assert.Null(Scene.Find<SharedButtonTutorialOverlay>());
        game.Tap("ShopView/Window/Close");
        HostedServices.Host.Faults.Delay = TimeSpan.Zero;
        game.Pass(secondsAway);
        game.Enter();
        game.TapPointedAt("Close");
        game.RunUntil(() => Scene.Find<ShopView>() is null);

        // One of the two keys is left: the slow opening was charged once, and the second visit
        // went straight to Close without another chest.
        Assert.Equal((ShopClosed, 1), (SkillShopTutorialGate.GetCurrentStage(), Wallet.Amount(CurrencyType.SilverSkillKey)));
    }
}
