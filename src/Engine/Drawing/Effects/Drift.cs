using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Drawing.Effects;

/// <summary>Keeps what drifts through the air of a land, such as snow or fireflies, where the camera looks.</summary>
public sealed class Drift : Component
{
    protected override void OnFrameUpdate()
    {
        if (Camera.Main?.Transform is not { Forward.Y: < 0f } eye)
            return;
        var ground = eye.Position - eye.Forward * (eye.Position.Y / eye.Forward.Y);
        Transform.Position = ground with { Y = 0f };
    }
}
