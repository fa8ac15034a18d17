namespace Velmoor.Game.Actors.Views;

/// <summary>Shows a developer when a character may not move.</summary>
public sealed class CharacterIsRootDebugger : Component
{
    public required SceneObject DebugSphere { get; init; }
    public required CharacterActor CharacterActor { get; init; }

    protected override void OnFrameUpdate() => DebugSphere.Active = CharacterActor.isRooted;
}
