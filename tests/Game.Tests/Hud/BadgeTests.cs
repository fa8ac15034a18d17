using Velmoor.Engine.Ui;
using Velmoor.Game.Hud.Badges;

namespace Velmoor.Game.Tests.Hud;

public class BadgeTests
{
    [Fact]
    public void Badges_beckon_until_a_screen_lies_over_them()
    {
        using var game = new GameHost();
        var hud = new SceneObject("Hud").Add(new Canvas()).Object;
        var dot = hud.AddChild("Dot", new Image()).Object.Add(new NotificationDot()).Transform;
        var arrow = hud.AddChild("Arrow", new Image()).Object.Add(new NotificationBob()).Transform;

        Assert.True(Watch() > 20);
        var screen = new SceneObject("Screen").Add(new Canvas { Order = 1 }).Object;
        screen.AddChild("Backdrop", new Backdrop());
        game.Step();
        Assert.Equal(1, Watch()); // nothing moves, so nothing is drawn anew
        screen.Destroy();
        Assert.True(Watch() > 20);

        int Watch()
        {
            var poses = new HashSet<(Vector3, Vector3)>();
            for (var frame = 0; frame < 150; frame++)
            {
                game.Step();
                poses.Add((dot.LocalScale, arrow.LocalPosition));
            }

            return poses.Count;
        }
    }
}
