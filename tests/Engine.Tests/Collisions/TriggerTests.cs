using Velmoor.Engine.Collisions;
using Velmoor.Engine.Tweens;

namespace Velmoor.Engine.Tests.Collisions;

public class TriggerTests
{
    [Theory]
    [InlineData("walks on", "begin stay end")]
    [InlineData("is warped away", "begin end")]
    [InlineData("is switched off", "begin end")]
    [InlineData("is put to sleep", "begin end")]
    [InlineData("is destroyed", "begin end")]
    [InlineData("trigger is switched off", "begin end")]
    [InlineData("trigger is switched off and on", "begin end begin")]
    [InlineData("game is paused", "begin stay stay")]
    public void A_trigger_tells_who_comes_and_goes(string what, string told)
    {
        using var game = new GameHost();
        var zone = new SceneObject("Zone");
        var trigger = zone.Add(new SphereCollider { Radius = 2f, IsTrigger = true });
        var diary = zone.Add<Diary>();
        var hero = new SceneObject("Hero");
        hero.Transform.Position = new Vector3(-2.2f, 0f, 0f);
        var body = hero.Add(new CapsuleCollider());
        game.Step();

        switch (what)
        {
            case "walks on":
                game.Step();
                hero.Transform.Position = new Vector3(2.6f, 0f, 0f);
                break;
            case "is warped away": hero.Transform.Position = new Vector3(900f, 0f, 0f); break;
            case "is switched off": body.Enabled = false; break;
            case "is put to sleep": hero.Active = false; break;
            case "is destroyed": hero.Destroy(); break;
            case "trigger is switched off": trigger.Enabled = false; break;
            case "trigger is switched off and on": trigger.Enabled = false; trigger.Enabled = true; break;
            case "game is paused":
                TimeScale.Hold(hero, 0f);
                game.Step();
                break;
        }

        game.Step();
        Assert.Equal(told, string.Join(' ', diary.Lines));
    }

    [Fact]
    public void Nothing_fast_slips_through_in_a_long_frame()
    {
        using var game = new GameHost();
        var zone = new SceneObject("Zone");
        zone.Add(new SphereCollider { Radius = 1f, IsTrigger = true });
        zone.Add<Fuse>();
        var diary = zone.Add<Diary>();
        var arrow = new SceneObject("Arrow");
        arrow.Transform.Position = new Vector3(-2f, 0f, 0f);
        arrow.Add(new SphereCollider { Radius = 0.1f });
        arrow.Add<Arrow>();
        game.Step(0.15f);
        Assert.Contains("begin", diary.Lines);
        Assert.True(arrow.Transform.Position.X > 2f);
    }

    private sealed class Diary : Component
    {
        public List<string> Lines { get; } = [];

        protected override void OnOverlapBegin(Collider other) => Lines.Add("begin");
        protected override void OnOverlapStay(Collider other) => Lines.Add("stay");

        protected override void OnOverlapEnd(Collider other)
        {
            Assert.NotNull(other.Get<Collider>()); // its object can still be asked
            Lines.Add("end");
        }
    }

    private sealed class Arrow : Component
    {
        protected override void OnPhysicsStep() => Transform.Position += new Vector3(0.7f, 0f, 0f);
    }

    /// <summary>Works once and is gone. That keeps nobody behind it from hearing, nor does the game's first tween.</summary>
    private sealed class Fuse : Component
    {
        protected override void OnOverlapBegin(Collider other)
        {
            Tween.Call(0.1f, static () => { });
            Destroy();
        }
    }
}
