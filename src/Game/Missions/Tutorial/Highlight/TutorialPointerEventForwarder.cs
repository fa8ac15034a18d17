using Velmoor.Engine.Input;

namespace Velmoor.Game.Missions.Tutorial.Highlight;

/// <summary>Passes press and release on the overlay to the thing below it, for what is held and not clicked.</summary>
public sealed class TutorialPointerEventForwarder : Component
{
    private SceneObject? _targetObject;
    private PointerEvent? _press;

    protected override void OnFrameUpdate()
    {
        if (!Controls.WasConfirmPressed)
            return;
        var middle = new Vector2(Transform.Position.X, Transform.Position.Y);
        OnPointerDown(new PointerEvent { Position = middle, PressPosition = middle, Target = _targetObject });
        Release();
    }

    protected override void OnPointerDown(PointerEvent pointer)
    {
        _press = pointer;
        Forward(pointer, PointerAct.Down);
    }

    protected override void OnPointerUp(PointerEvent pointer) => Release();

    /// <summary>A lesson may end under the finger; its target must not stay held.</summary>
    protected override void OnDeactivated() => Release();

    public void Bind(SceneObject destination) => _targetObject = destination;

    private void Release()
    {
        if (_press is not { } press)
            return;
        _press = null;
        Forward(press, PointerAct.Up);
    }

    private void Forward(PointerEvent pointer, PointerAct act)
    {
        if (_targetObject is { ActiveInHierarchy: true })
            pointer.SendTo(_targetObject, act);
    }
}
