using Velmoor.Engine.Drawing.Models;
using Velmoor.Game.Gear;

namespace Velmoor.Game.Tests.Gear;

/// <summary>What players see of their gear.</summary>
public class GearLookTests
{
    [Fact]
    public void A_hero_shows_what_hangs_on_him()
    {
        using var game = new GameHost();
        var hero = game.Instantiate("Hero_Human");
        var body = hero.GetInChildren<Model>();

        var hat = game.Instantiate("Equipment/PartyHat");
        Assert.Empty(body.Worn); // nobody wears it yet
        hat.SetParent(hero);
        Assert.Equal(["PartyHat:0"], body.Worn);
        hat.Get<GearLook>().Rarity = 4;
        Assert.Equal(["PartyHat:4"], body.Worn);
        hat.Destroy();
        game.Step();
        Assert.Empty(body.Worn);
    }
}
