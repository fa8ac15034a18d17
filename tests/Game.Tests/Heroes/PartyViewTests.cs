using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Input;
using Velmoor.Engine.Timing;
using Velmoor.Engine.Ui;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Views.Party;
using Velmoor.Game.Hud.Badges;
using Velmoor.Game.Hud.Unlocks;
using Velmoor.Game.Items;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Views;
using Velmoor.Game.Tests.Hud;
using Velmoor.Game.Tests.Shop;
using Velmoor.Game.Ui;
using static Velmoor.Game.Tests.Hud.Menus;
using static Velmoor.Game.Tests.Levels.Travel;

namespace Velmoor.Game.Tests.Heroes;

public class PartyViewTests
{
    [Fact]
    public void A_hero_joins_for_gold_once_and_leads_with_the_same_wounds()
    {
        using var game = MissionScene.Play(20);
        Hero.SetHealthToRatio(50);
        var health = PartyManager.Instance!.LeaderHealthPercent;
        Own(CurrencyType.Gold, 14_999);
        game.Tap("Offers/Hire1");
        game.Settle();
        Assert.Equal(["Ysolde", "Pim", "Oru"], game.Get<PartyView>().BagContainer.Children.Select(card => card.Name));
        game.Tap("Unlock1");
        Assert.Equal(("Pim", 14_999), (Hero.CharacterData!.Key, Gold));

        Own(CurrencyType.Gold, 15_001);
        game.Tap("Unlock1");
        game.Settle();
        Assert.Equal(("Pim", 15_001), (Hero.CharacterData!.Key, Gold)); // the question comes first
        game.Tap("Buttons/Confirm");
        Assert.Equal(("Ysolde", 1), (Hero.CharacterData!.Key, Gold));
        Assert.False(Menu.HeroShopButtons[0].Object.Active);
        game.Tap("Row/Oru"); // is only shown
        Assert.Equal(("Ysolde", "Oru"), (Hero.CharacterData!.Key, game.Get<PartyView>().RaceText.Text));
        game.Tap("Row/Pim");
        game.Tap("Window/Close");
        Assert.Equal("Pim", Hero.CharacterData!.Key);
        Assert.InRange(PartyManager.Instance.LeaderHealthPercent!.Value, health!.Value, health.Value + 4);

        game.Settle();
        Controls.Press(Key.W);
        game.Settle();
        Assert.Equal("Default", Hero.animator.CurrentState().Name);
    }

    [Fact]
    public void A_hero_bought_for_gems_leads_only_when_asked_to()
    {
        using var game = MissionScene.Play(20);
        Own(CurrencyType.Gem, 30);
        game.Tap("Offers/Hire1");
        game.Settle();
        game.Tap("Foot/ShopOffer");
        game.Confirm();
        Assert.Equal(("Pim", "Ysolde"), (Hero.CharacterData!.Key, game.Get<PartyView>().RaceText.Text));

        game.Tap("Foot/Ready");
        Assert.Equal("Ysolde", Hero.CharacterData!.Key);
    }

    [Fact]
    public void Who_buys_a_hero_and_follows_what_is_shown_fights_on_as_well_a_minute_later()
    {
        using var game = MissionScene.Play(59);
        game.Run(2f);
        var before = StatsSnapshot.Of(Hero);
        Own(CurrencyType.Gem, 30);
        game.Enter(ShopView.ShopPageId.SpecialBundle);
        game.TapOn("Hero_Ysolde", "InfoButton");
        game.Run(1f);
        Assert.Equal("Ysolde", game.Get<PartyView>().RaceText.Text); // what she can do is read before she is paid
        game.Push(Key.Escape);
        game.Run(1f);
        var start = Time.UnscaledNow;
        game.TapOn("Hero_Ysolde", "Buy");
        game.Confirm();

        game.RunUntil(() => UIController.IsShowing(nameof(PartyView))); // welcomes her
        foreach (var step in (string[])["Lead the way!", "Put on "])
        {
            game.Run(1f); // to read it
            Assert.StartsWith(step, game.Get<PartyView>().ReadyButton.Caption!.Text);
            game.Tap("Foot/Ready");
        }

        game.Run(1f);
        Assert.True(Scene.FindAll<Model>().Single(body => body.Object is { Name: "Ysolde", Parent.Name: "HeroStage" }).Worn.Count > 1); // more than her bow
        game.Tap("PartyView/Window/Close");
        game.Run(1f);
        game.Push(Key.Escape);
        game.RunUntil(() => PopUPMenuUI_NewFunctionUnlock.IsOpen); // flies to where the heroes wait
        game.RunUntil(() => !PopUPMenuUI_NewFunctionUnlock.IsOpen);
        var after = StatsSnapshot.Of(Hero);
        Assert.InRange(Time.UnscaledNow - start, 5f, 60f);
        Assert.Equal("Ysolde", Hero.CharacterData!.Key);
        Assert.NotEmpty(Hero.AvailableSkillControllers());
        Assert.InRange(after.Health, before.Health * 0.9f, before.Health * 1.1f); // she has a little less by nature
        Assert.True(after.AttackMin + after.AttackMax >= before.AttackMin + before.AttackMax);
        Assert.False(game.Get<Notification_OpenSkillView>().NotificationDot!.Active); // no slot is left that she could fill
    }
}
