using Velmoor.Game.DevTools;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Ui.Steering;

namespace Velmoor.Game.Tests.Heroes;

public class PartyManagerTests
{
    [Fact]
    public void A_new_leader_takes_over_the_place_the_wounds_and_the_stick()
    {
        using var game = new GameHost();
        Arena.Open();
        var place = new Vector3(3f, 0f, 4f);
        var pim = Arena.AddHero("Pim", place, isUnlocked: true);
        pim.SetHealthByRatio(50);
        HeroSaveData.UnlockHero(1);

        PartyManager.Instance!.ChangeHero(1);

        var ysolde = PartyManager.Instance.LeaderHeroPlayer!;
        Assert.False(pim.Exists());
        Assert.Equal((place, "DuskBow"), (ysolde.Transform.Position, ysolde.uniqueWeapon!.EquipmentData!.Key));
        Assert.Equal(0.5f, ysolde.GetHealthRatio(), tolerance: 0.02f);
        Assert.Same(ysolde, InputManager.Instance!.Controllable);
    }
}
