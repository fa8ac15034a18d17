using Velmoor.Engine.Animation;
using Velmoor.Engine.Pathfinding;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Tests.Actors;

public class BystanderTests
{
    [Theory]
    [InlineData(0f, -2.5f)]
    [InlineData(2f, -1f)] // over the shoulder
    [InlineData(0.5f, 2f)] // from behind: she turns round
    public void People_greet_a_hero_who_comes_by_and_watch_him(float x, float z)
    {
        using var game = new GameHost(new GameOptions { Begin = _ => Scene.Load("area:Area0") });
        var hetty = Scene.FindByName("post office")!;
        var home = hetty.Transform.Forward;
        var hero = Scene.Get<HeroPlayer>();

        hero.Get<NavAgent>().Warp(hetty.Transform.Position + new Vector3(x, 0f, z));
        game.RunUntil(() => hetty.Get<Animator>().CurrentState().IsName("Greet"), withinSeconds: 1f);
        game.Run(seconds: 1.5f);
        Assert.InRange(Angle.Between(Gaze(), (hero.Transform.Position - hetty.Transform.Position).Flat()), 0f, 30f);

        hero.Get<NavAgent>().Warp(Vector3.Zero);
        game.Run(seconds: 2f);
        Assert.InRange(Angle.Between(hetty.Transform.Forward, home), 0f, 1f);

        Vector3 Gaze()
        {
            var rig = hetty.Get<Rig>();
            var head = rig.Bones[rig.Skeleton.Find("head")];
            return Vector3.TransformNormal(Vector3.TransformNormal(Vector3.UnitZ, head), hetty.Transform.ToWorld).Flat();
        }
    }
}
