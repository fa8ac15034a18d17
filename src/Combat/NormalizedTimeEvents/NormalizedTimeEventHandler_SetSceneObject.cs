namespace QV.NormalizedTimeEvents;

/// <summary>Switches an object on or off, such as the trail of a blade.</summary>
public sealed class NormalizedTimeEventHandler_SetSceneObject : NormalizedTimeEventHandlerBase
{
    public SceneObject? Target { get; set; }
    public bool Active { get; set; } = true;

    protected override void HandleNormalizedTimeReached()
    {
        if (Target.Exists())
            Target.Active = Active;
    }
}
