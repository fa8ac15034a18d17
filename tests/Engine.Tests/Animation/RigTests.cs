using Velmoor.Engine.Animation;
using Velmoor.Engine.Drawing.Models;

namespace Velmoor.Engine.Tests.Animation;

public class RigTests
{
    [Fact]
    public void What_a_hand_holds_follows_it_through_the_clip_and_beyond()
    {
        using var game = new GameHost();
        var body = new Template("Body", root =>
        {
            root.Add(new Model { Recipe = "Person" });
            root.Add(new Rig());
            root.Add(new Animator
            {
                Controller = AnimatorController.Read(
                    """{ "layers": { "Base Layer": { "states": { "Point": "Point" } } } }""",
                    """{ "Point": { "seconds": 1, "loops": true, "poses": { "0": { "armRight": -90 } } } }"""),
            });
        }).Instantiate();
        var rig = body.Get<Rig>();
        var held = rig.Anchor("gripRight")!.Transform;
        var down = held.Position;
        body.Get<Animator>().Play("Point");
        game.Run(0.5f);
        var ahead = held.Position;
        Assert.True(ahead.Z > down.Z + 0.1f && ahead.Y > down.Y + 0.1f, $"from {down} to {ahead}");

        rig.Turn("root", Angle.AroundUp(90f));
        Assert.Equal(0f, Vector3.Distance(Vector3.Transform(ahead, Angle.AroundUp(90f)), held.Position), 0.001f);
        game.Step();
        Assert.Equal(0f, Vector3.Distance(ahead, held.Position), 0.001f); // for one frame only
        Assert.Null(rig.Anchor("tail"));
    }
}
