using Velmoor.Game.Heroes;

namespace Velmoor.Game.Actors.Cameras;

/// <summary>Stays with the hero's target, for a camera to look at.</summary>
public sealed class CameraAimPoint : Component
{
    protected override void OnFrameUpdate()
    {
        if (PartyManager.Instance?.LeaderHeroPlayer?.Target.OrNull() is { } target)
            Transform.Position = target.Transform.Position;
    }
}
