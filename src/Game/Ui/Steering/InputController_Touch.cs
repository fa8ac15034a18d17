using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui.Steering;

/// <summary>Follows the one finger that came down on the play area. Mouse, keys and pad count as fingers.</summary>
public sealed class InputController_Touch : InputController
{
    private const float RestOfKeys = 0.3f; // a change of direction is no letting go

    private int _activePointerId;
    private bool _beganWithoutScreen;
    private float? _letGoAt;

    /// <summary>The player has let go of the stick on purpose, with no screen open and nobody speaking. A forced release does not count.</summary>
    [field: ThreadStatic]
    public static event Action? OnLetGo;

    private static bool IsWorldFree => !UIController.HasOpenUI() && !UIPauseManager.HasActivePauseRequesters;

    protected override void OnPointerDown(PointerEvent pointer)
    {
        if (IsPressed)
            return;
        (_activePointerId, _beganWithoutScreen, _letGoAt) = (pointer.PointerId, IsWorldFree, null);
        BeginPress(pointer.Position);
    }

    protected override void OnDragMove(PointerEvent pointer)
    {
        if (pointer.PointerId == _activePointerId)
            LastPoint = pointer.Position;
    }

    protected override void OnPointerUp(PointerEvent pointer)
    {
        if (!IsPressed || pointer.PointerId != _activePointerId)
            return;
        LastPoint = pointer.Position;
        ForceMouseUp();
        if (_beganWithoutScreen && IsWorldFree && !IsOverButton(pointer))
            _letGoAt = Time.UnscaledNow + (pointer.PointerId == ScreenStick.KeysId ? RestOfKeys : 0f);
    }

    protected override void OnFrameUpdate()
    {
        if (Time.UnscaledNow >= _letGoAt)
        {
            _letGoAt = null;
            if (Ready is not null && IsWorldFree)
                OnLetGo?.Invoke();
        }

        base.OnFrameUpdate();
    }

    protected override void OnAppPause(bool paused)
    {
        if (paused)
            ForceMouseUp();
    }

    protected override void OnAppFocus(bool focused)
    {
        if (!focused)
            ForceMouseUp();
    }

    public override void ForceMouseUp()
    {
        _letGoAt = null;
        base.ForceMouseUp();
    }

    /// <summary>Keys have no place on the screen.</summary>
    private bool IsOverButton(PointerEvent pointer) =>
        pointer.PointerId != ScreenStick.KeysId && Hits.TopAt(pointer.Position) is { } top && top.FindInParents<InputController>() != this;
}
