namespace Velmoor.Game.Levels.Props;

/// <summary>A wider volume around a ring, in which the ring shows.</summary>
public sealed class MouseUpCircleVisibilityTrigger : MapPropBase
{
    public required MouseUpRingTrigger Owner { get; init; }

    public override void OnPlayerEnter() => Owner.SetPlayerNear(true);

    public override void OnPlayerExit() => Owner.SetPlayerNear(false);
}
