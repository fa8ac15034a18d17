using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Views.Party;
using Velmoor.Game.Items;
using Velmoor.Game.Tests.Hud;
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
        Own(CurrencyType.Gold, 24_999);
        game.Tap("Offers/Hire1");
        game.Settle();
        Assert.Equal(["Ysolde", "Pim", "Oru"], game.Get<PartyView>().BagContainer.Children.Select(card => card.Name));
        game.Tap("Unlock1");
        Assert.Equal(("Pim", 24_999), (Hero.CharacterData!.Key, Gold));

        Own(CurrencyType.Gold, 25_001);
        game.Tap("Unlock1");
        game.Settle();
        Assert.Equal(("Pim", 25_001), (Hero.CharacterData!.Key, Gold)); // the question comes first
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
}
