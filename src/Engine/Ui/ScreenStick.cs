using Velmoor.Engine.Input;
using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Ui;

/// <summary>
/// The stick under the player's thumb: it stands wherever a finger comes down on its box. Arrow keys, WASD and a pad move
/// the same stick, and press its object as a finger would, so that whoever listens there needs to know of nothing else. A
/// <see cref="Backdrop"/> keeps them off as well.
/// </summary>
[HookOrder(-10)] // before those who read it
public class ScreenStick : UiComponent
{
    /// <summary>The pointer as which keys and pad press it.</summary>
    public const int KeysId = -1;

    private int? _pointer;
    private Vector2 _value;

    /// <summary>Moves under the finger that holds the stick; switched off while there is none.</summary>
    public Box? Ring { get; set; }

    /// <summary>Lies in the ring.</summary>
    public Box? Knob { get; set; }

    /// <summary>How far the thumb goes until the stick is at its end.</summary>
    public float Reach { get; set; } = 110f;

    /// <summary>Right and up, at most 1 long.</summary>
    public Vector2 Value => _pointer == KeysId ? Controls.Stick : _value;

    public float Horizontal => Value.X;
    public float Vertical => Value.Y;
    public bool IsHeld => _pointer is not null;

    /// <summary>Lets go of it: it stands in the middle until the next press.</summary>
    public void Release()
    {
        _pointer = null;
        _value = Vector2.Zero;
        Ring?.Object.Active = false;
    }

    protected override void OnActivated()
    {
        base.OnActivated();
        Release();
    }

    protected override void OnDeactivated()
    {
        Release();
        base.OnDeactivated();
    }

    protected override void OnPointerDown(PointerEvent pointer)
    {
        if (_pointer is not null)
            return;
        _pointer = pointer.PointerId;
        if (Ring is null || _pointer == KeysId)
            return;
        Ring.Object.Active = true;
        Ring.Transform.Position = new Vector3(pointer.Position, 0f);
        Knob?.AnchoredPosition = Vector2.Zero;
    }

    protected override void OnDragMove(PointerEvent pointer)
    {
        if (pointer.PointerId != _pointer)
            return;
        var way = (Box.FromWindow(pointer.Position) - Box.FromWindow(pointer.PressPosition)) / Reach;
        _value = way.LengthSquared() > 1f ? way.Normalized() : way;
        Knob?.AnchoredPosition = _value * Reach;
    }

    protected override void OnPointerUp(PointerEvent pointer)
    {
        if (pointer.PointerId == _pointer)
            Release();
    }

    protected override void OnFrameUpdate()
    {
        var isMoved = Controls.Stick != Vector2.Zero && !Backdrop.IsAnyInPlay;
        if (isMoved && _pointer is null)
            KeysPointer().SendTo(Object, PointerAct.Down);
        else if (!isMoved && _pointer == KeysId)
            KeysPointer().SendTo(Object, PointerAct.Up);
    }

    private PointerEvent KeysPointer()
    {
        var middle = new Vector2(Transform.Position.X, Transform.Position.Y);
        return new PointerEvent { PointerId = KeysId, Position = middle, PressPosition = middle, Target = Object };
    }
}
