using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Gear.Stats;

namespace Velmoor.Game.Tests.Gear;

public class HomeDPSViewTests
{
    [Fact]
    public void The_scarecrow_of_Mossgate_tells_the_damage_of_the_last_five_seconds()
    {
        using var game = MissionScene.Play(3);
        var (scarecrow, readout) = (game.Get<Dummy>(), game.Get<HomeDPSView>().ValueText);
        scarecrow.TakeDamage(new AttackMessage { damage = 100 });
        game.Run(2f);
        scarecrow.TakeDamage(new AttackMessage { damage = 50 });
        game.Run(1f);
        Assert.InRange(float.Parse(readout.Text["DPS: ".Length..]), 49f, 61f); // redrawn twice a second

        game.Run(5f);
        Assert.Equal($"DPS: {0:F1}", readout.Text);
    }
}
