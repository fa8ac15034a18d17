using Velmoor.Engine.Ui;
using Velmoor.Game.Hud.Badges;

namespace Velmoor.Game.Tests.Hud;

public class BadgeTests
{
    [Fact]
    public void Badges_beckon_until_a_screen_lies_over_them()
    {
        using var game = new GameHost();
        var canvas = new SceneObject("Canvas").Add(new Canvas()).Object;
        var onHud = AddBadges(canvas.AddChild("Hud"));
        Assert.True(CountPoses(onHud) > 20);

        var screen = canvas.AddChild("Screen");
        screen.AddChild("Backdrop", new Backdrop());
        var onScreen = AddBadges(screen);
        game.Step();
        Assert.Equal(1, CountPoses(onHud)); // nothing moves, so nothing is drawn anew
        Assert.True(CountPoses(onScreen) > 20);

        screen.Destroy();
        Assert.True(CountPoses(onHud) > 20);

        int CountPoses((Transform Dot, Transform Arrow) badges)
        {
            var poses = new HashSet<(Vector3, Vector3)>();
            for (var frame = 0; frame < 150; frame++)
            {
                game.Step();
                poses.Add((badges.Dot.LocalScale, badges.Arrow.LocalPosition));
            }

            return poses.Count;
        }
    }

    private static (Transform Dot, Transform Arrow) AddBadges(SceneObject parent) => (
        parent.AddChild("Dot", new Image()).Object.Add(new NotificationDot()).Transform,
        parent.AddChild("Arrow", new Image()).Object.Add(new NotificationBob()).Transform);
}
