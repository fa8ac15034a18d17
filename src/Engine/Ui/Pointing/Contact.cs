using Velmoor.Engine.Input;
using Velmoor.Engine.Scenes;
using Velmoor.Engine.Timing;

namespace Velmoor.Engine.Ui.Pointing;

/// <summary>Follows one finger: what it hovers over, presses, drags and clicks.</summary>
internal sealed class Contact(Finger finger)
{
    private const float DragDistance = 14f; // in units; a thumb is never quite still
    private const float DoubleClickSeconds = 0.4f; // between the two: nobody reads a window so fast
    private const float DoubleClickDistance = 60f; // in units
    private const float SecondsToStopClicking = 1.3f; // once a talk is over

    private readonly Press?[] _presses = new Press?[3];
    private SceneObject? _hovered;
    private Vector2 _position;
    private int _look;
    private (SceneObject? Clickable, bool IsClick, Vector2 Position, float Time)? _lastPress;

    public void Step()
    {
        var movement = finger.Position - _position;
        _position = finger.Position;
        if (movement != Vector2.Zero || (_look != Changes.Look && finger.IsThere))
            Hover();
        _look = Changes.Look;

        for (var button = 0; button < _presses.Length; button++)
        {
            if (finger.WasReleased(button) && _presses[button] is not null)
                End(button);
            if (finger.WasPressed(button))
                Begin(button);
            if (_presses[button] is { } press && movement != Vector2.Zero)
                Move(press, movement);
            if (finger.WasReleased(button) && !finger.IsHeld(button) && _presses[button] is not null)
                End(button);
        }

        if (finger.Id == 0 && Controls.Scroll != Vector2.Zero && Hits.TopAt(_position) is { } hit
            && ScrollerOf(PointerAct.ScrollWheel, hit.Object, Controls.Scroll) is { } scroller)
        {
            NewEvent(0, hit.Object, Controls.Scroll).SendTo(scroller, PointerAct.ScrollWheel);
        }
    }

    /// <summary>Who gets a drag or a turn of the wheel: of lists in lists the one that can move that way.</summary>
    private static SceneObject? ScrollerOf(PointerAct act, SceneObject? thing, Vector2 way)
    {
        var nearest = PointerEvent.ReceiverOf(act, thing);
        for (var at = nearest; at is not null; at = PointerEvent.ReceiverOf(act, at.Parent))
        {
            if (at.Find<ScrollView>() is not { } list || list.CanMove(way))
                return at;
        }

        return nearest;
    }

    private static SceneObject? FindClickable(Vector2 place) => PointerEvent.ReceiverOf(PointerAct.Click, Hits.TopAt(place)?.Object);

    private void Hover()
    {
        var over = finger.IsThere ? Hits.TopAt(_position)?.Object : null;
        var receiver = PointerEvent.ReceiverOf(PointerAct.Enter, over) ?? PointerEvent.ReceiverOf(PointerAct.Leave, over);
        if (receiver == _hovered)
            return;

        var left = _hovered;
        _hovered = receiver;
        if (left.Exists())
            NewEvent(0, left).SendTo(left, PointerAct.Leave);
        if (receiver.Exists())
            NewEvent(0, receiver).SendTo(receiver, PointerAct.Enter);
    }

    private void Begin(int button)
    {
        var isDeliberate = Pointers.IsNextPressDeliberate;
        Pointers.IsNextPressDeliberate = false;
        if (Hits.TopAt(_position)?.Object is not { } target)
            return;
        if (target.FindInParents<ScrollView>() is { IsRunning: true } list)
            target = list.Object; // whoever stops a list does not mean what runs past
        var press = new Press(NewEvent(button, target));
        _presses[button] = press;
        press.Click = PointerEvent.ReceiverOf(PointerAct.Click, target);
        press.Counts = press.Click is null || isDeliberate || !(IsUnnoticed(press.Click) || IsSecondOfDoubleClick());
        if (press.Counts)
        {
            press.Up = PointerEvent.ReceiverOf(PointerAct.Up, target);
            press.Event.SendTo(target, PointerAct.Down);
        }
        else
        {
            press.Click = null; // it may still drag a list
        }
    }

    private static bool IsUnnoticed(SceneObject clickable) => clickable.Find<Touchable>() is { IsUnnoticed: true };

    /// <summary>
    /// Whoever clicks twice at once means one thing. If the first click has opened or closed a window or moved a list, the second
    /// would meet what nobody has seen yet. Fast clicks on one button all count.
    /// </summary>
    private bool IsSecondOfDoubleClick() =>
        _lastPress is { } last && Time.UnscaledNow - last.Time < (HasClickedThrough(last.Clickable) ? SecondsToStopClicking : DoubleClickSeconds)
        && Vector2.Distance(last.Position, _position) < DoubleClickDistance * Canvas.PixelsPerUnit
        && (FindClickable(last.Position) != last.Clickable
            || (last.IsClick && last.Clickable?.Find<Button>() is { TakesDoubleClicks: false }));

    /// <summary>If a window or a lesson has come up since, the click is meant for that.</summary>
    private static bool HasClickedThrough(SceneObject? clicked) => !Backdrop.IsAnyInPlay
        && clicked?.FindInParents<IClickedThrough>(includeInactive: true) is Component { Object.ActiveInHierarchy: false };

    private void Move(Press press, Vector2 movement)
    {
        press.Event.Movement = movement;
        if (!press.Event.IsDragging)
        {
            var way = _position - press.Event.PressPosition;
            var unnoticed = DragDistance * Canvas.PixelsPerUnit;
            if (way.Length() < unnoticed || !press.Event.Target.Exists())
                return;
            press.Drag ??= ScrollerOf(PointerAct.DragMove, press.Event.Target, way) ?? ScrollerOf(PointerAct.DragBegin, press.Event.Target, way);
            if (press.Drag is null)
                return;
            press.Event.Position = press.Event.PressPosition + way.Normalized() * unnoticed;
            press.Event.IsDragging = true;
            if (press.Drag != press.Click)
                press.Click = null; // whoever drags a list does not mean its buttons
            if (press.Drag != press.Up)
                LetGo(press);
            press.Event.SendTo(press.Drag, PointerAct.DragBegin);
        }

        press.Event.Position = _position;
        if (press.Drag.Exists())
            press.Event.SendTo(press.Drag, PointerAct.DragMove);
    }

    private void End(int button)
    {
        var press = _presses[button]!;
        _presses[button] = null;
        press.Event.Position = _position;
        if (press.Counts)
        {
            var met = FindClickable(_position);
            _lastPress = (met, met == press.Click, _position, Time.UnscaledNow); // a finger that slipped and dragged the list clicked nothing
        }

        LetGo(press);
        if (!finger.WasLost && press.Click.Exists() && FindClickable(_position) == press.Click)
            press.Event.SendTo(press.Click, PointerAct.Click);
        if (press.Event.IsDragging && press.Drag.Exists())
            press.Event.SendTo(press.Drag, PointerAct.DragEnd);
    }

    private static void LetGo(Press press)
    {
        var up = press.Up;
        press.Up = null;
        if (up.Exists())
            press.Event.SendTo(up, PointerAct.Up);
    }

    private PointerEvent NewEvent(int button, SceneObject target, Vector2 scroll = default) => new()
    {
        PointerId = finger.Id,
        Button = button,
        Position = _position,
        PressPosition = _position,
        Scroll = scroll,
        Target = target,
    };

    private sealed class Press(PointerEvent pointer)
    {
        public PointerEvent Event => pointer;
        public bool Counts { get; set; }
        public SceneObject? Up { get; set; }
        public SceneObject? Click { get; set; }
        public SceneObject? Drag { get; set; }
    }
}
