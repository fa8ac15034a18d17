using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Drawing.Effects;

/// <summary>Keeps what drifts through the air of a land, such as snow or fireflies, where the camera looks.</summary>
public sealed class Drift : Component
{
    protected override void OnFrameUpdate()
    {
        if (Camera.Main?.GroundAt(new Vector2(0.5f, 0.5f)) is { } ground)
            Transform.Position = ground;
    }
}
