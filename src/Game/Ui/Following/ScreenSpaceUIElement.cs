using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui.Following;

/// <summary>A piece of the interface that stays over something in the world: a bar, a number, a label.</summary>
public class ScreenSpaceUIElement : Component
{
    private Vector3? _trackingPosition;

    /// <summary>One of <see cref="ScreenSpaceLayers"/>.</summary>
    public int UiLayer { get; set; }

    /// <summary>From what it follows, in metres of the world.</summary>
    public Vector3 Offset { get; set; }

    public Transform? Target { get; private set; }

    /// <summary>One of <see cref="ScreenSpaceTurns"/>.</summary>
    internal virtual int Turn => ScreenSpaceTurns.Fixed;

    /// <summary>The registry that lists it.</summary>
    internal ScreenSpaceUIReferences? ListedIn { get; set; }

    protected override void OnActivated() => Join();

    protected override void OnStarted()
    {
        Join();
        Transform.LocalScale = Vector3.One;
    }

    protected override void OnDeactivated() => ListedIn?.Unregister(this);

    public virtual void SetTarget(Transform? target) => (Target, _trackingPosition) = (target, null);

    /// <summary>Stays over a place in the world, whatever its target does.</summary>
    public virtual void SetTrackingPosition(Vector3 point) => _trackingPosition = point;

    public void SetOffset(Vector3 offset) => Offset = offset;

    public void AdjustScale(float emphasis) => Transform.LocalScale = new Vector3(1f + 0.4f * emphasis);

    /// <summary>Goes to its place now, without waiting for the end of the frame.</summary>
    public void SetPosition()
    {
        if (ScreenSpaceUIReferences.Instance is { } references)
            RefreshScreenPosition(references);
    }

    public void AttachToConfiguredLayer()
    {
        if (ScreenSpaceUIReferences.Instance?.GetLayer(UiLayer) is { } layer && Object.Parent != layer)
            Object.SetParent(layer, keepWorldPlacement: false);
    }

    public virtual void RefreshScreenPosition(ScreenSpaceUIReferences references)
    {
        if ((_trackingPosition ?? TargetPosition()) is { } point)
            references.Place(this, point + Offset);
    }

    /// <summary>Called once all have taken their places in this frame. Before, others of its kind may still stand where they were in the last.</summary>
    internal virtual void GiveWay(ScreenSpaceUIReferences references) { }

    /// <summary>The part of it that must stay readable; empty for what may be covered.</summary>
    internal virtual Rect WordsIn(Box window) => default;

    /// <summary>Null without a target, or when it was destroyed.</summary>
    protected Vector3? TargetPosition() => Target is not null && Target.Object.Exists() ? Target.Position : null;

    private void Join()
    {
        AttachToConfiguredLayer();
        ScreenSpaceUIReferences.Instance?.Register(this);
    }
}
