/*
 * Walks the hero through Area0 by key, drag or pad stick. Each way must cover 8.6 along Z in two
 * seconds, give or take 0.3.
 */
using Velmoor.Engine.Input;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Tests.DevTools;

public class AreaSceneTests
{
    [Theory]
    [InlineData("a key")]
    [InlineData("a drag")]
    [InlineData("the pad")]
    public void A_hero_walks_up_the_street_by(string what)
    {
        using var game = new GameHost(new GameOptions { Begin = _ => Scene.Load("area:Area0") });
        var hero = Scene.Get<HeroPlayer>().Transform;
        var start = hero.Position;
        switch (what)
        {
            case "a key":
                Controls.Press(Key.W);
                break;
            case "a drag":
                Controls.Touch(new Vector2(500f, 300f));
                // This frame lets the game see the touch where it starts, before the finger moves.
                game.Step();
                Controls.Move(new Vector2(500f, 800f));
                break;
            default:
                Controls.MovePadStick(Vector2.UnitY);
                break;
        }

        game.Run(seconds: 2f);
        Assert.Equal(start.Z + 8.6f, hero.Position.Z, 0.3f);
        // Once the controls are released, the hero must not walk on during another second.
        Controls.ReleaseAll();
        game.Run(seconds: 1f);
        Assert.Equal(start.Z + 8.6f, hero.Position.Z, 0.3f);
    }
}
