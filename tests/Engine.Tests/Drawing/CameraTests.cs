using System.Numerics;
using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Scenes;
using Velmoor.Engine.Timing;
using Velmoor.Engine.Windows;

namespace Velmoor.Engine.Tests.Drawing;

public class CameraTests
{
    [Fact]
    public void A_point_on_the_ground_lies_under_its_own_pixel()
    {
        using var game = new GameHost();
        var camera = new SceneObject("Camera").Add(new Camera { FieldOfView = 40f });
        camera.Transform.Place(new Vector3(3f, 8f, -6f), Angle.Rotation(new Vector3(50f, 20f, 0f)));
        var point = new Vector3(4f, 0f, 2f);

        var pixel = camera.WorldToScreen(point);
        var ground = camera.GroundAt(new Vector2(pixel.X, pixel.Y) / Screen.Size);

        Assert.InRange(pixel.X, 0f, Screen.Width);
        Assert.True(Vector3.Distance(point, ground!.Value) < 0.001f);
        Assert.True(camera.WorldToViewport(camera.Transform.Position - camera.Transform.Forward).Z < 0f); // behind it
        Assert.True(camera.Sees(point, 0.1f));
        Assert.False(camera.Sees(point - camera.Transform.Forward * 30f, 0.1f));
        Assert.False(camera.Sees(camera.Transform.Position + camera.Transform.Forward * (camera.Far + 1f), 0.5f));
    }

    [Fact]
    public void A_jolt_shakes_on_through_a_hit_stop_and_ends()
    {
        using var game = new GameHost();
        var camera = new SceneObject("Camera").Add(new Camera());
        TimeScale.Hold(camera, 0f);

        CameraImpulse.Play(new Vector3(0.5f), seconds: 0.3f);
        game.Run(seconds: 0.1f);
        Assert.NotEqual(Vector3.Zero, camera.View.Eye);
        game.Run(seconds: 0.3f);
        Assert.Equal(Vector3.Zero, camera.View.Eye);
    }

    [Fact]
    public void The_jolts_of_a_crowd_do_not_add_up()
    {
        using var game = new GameHost();
        var camera = new SceneObject("Camera").Add(new Camera());
        var one = Tremble(jolts: 1);
        for (var i = 0; i < 5; i++)
            Tremble(jolts: 4);
        Assert.InRange(Tremble(jolts: 4), 0.01f, one);

        float Tremble(int jolts)
        {
            const int frames = 12;
            var sum = 0f;
            for (var frame = 0; frame < frames; frame++)
            {
                if (frame % (frames / jolts) == 0)
                    CameraImpulse.Play(new Vector3(0.5f), seconds: 0.2f);
                game.Step(1f / 60f);
                sum += camera.View.Eye.Length();
            }

            return sum / frames;
        }
    }
}
