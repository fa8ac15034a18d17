using Velmoor.Engine.Pathfinding;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Tests.Actors;

public class SparrowTests
{
    [Fact]
    public void They_fly_from_the_hero_and_come_back_when_he_has_gone()
    {
        using var game = new GameHost(new GameOptions { Begin = _ => Scene.Load("area:Area0") });
        var flock = Scene.FindByName("Sparrows(Clone)")!.Transform;
        var hero = Scene.Get<HeroPlayer>().Get<NavAgent>();
        game.Run(seconds: 5f);
        Assert.InRange(Farthest(), 0f, 3f);

        hero.Warp(flock.Position);
        game.Run(seconds: 2f);
        Assert.All(flock.Object.Children, bird => Assert.True(bird.Transform.Position.Y > 5f));

        hero.Warp(Vector3.Zero);
        game.Run(seconds: 2f);
        Assert.InRange(Farthest(), 0f, 3f);

        float Farthest() => flock.Object.Children.Max(bird => Vector3.Distance(bird.Transform.Position, flock.Position));
    }
}
