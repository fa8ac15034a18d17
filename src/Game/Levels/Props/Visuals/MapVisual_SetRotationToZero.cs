namespace Velmoor.Game.Levels.Props.Visuals;

/// <summary>Lines a decoration up with the world's axes at its start.</summary>
public sealed class MapVisual_SetRotationToZero : Component
{
    protected override void OnStarted() => Transform.Rotation = Quaternion.Identity;
}
