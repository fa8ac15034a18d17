using Velmoor.Engine.Input;

namespace Velmoor.Game.Ui.Widgets;

/// <summary>Acts only after it was held until its bar is full, and then in every frame until it is let go.</summary>
public class PressAndHoldButton : Component
{
    private float _fill;
    private bool _isPressedDown;

    public required Bar FillBar { get; set; }
    public float RequiredHoldTime { get; set; } = 3f;

    protected override void OnPointerDown(PointerEvent pointer) => _isPressedDown = true;

    protected override void OnFrameUpdate()
    {
        if (!_isPressedDown)
            return;

        _fill += Time.UnscaledDelta / RequiredHoldTime;
        FillBar.Jump(_fill);
        if (_fill >= 1f)
            DoAction();
    }

    protected override void OnPointerUp(PointerEvent pointer) => LetGo();

    protected override void OnDeactivated() => LetGo();

    protected virtual void DoAction() { }

    protected void LetGo()
    {
        (_isPressedDown, _fill) = (false, 0f);
        FillBar.Jump(0f);
    }
}
