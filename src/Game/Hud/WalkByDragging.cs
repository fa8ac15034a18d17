using Velmoor.Engine.Input;
using Velmoor.Game.Ui.Steering;

namespace Velmoor.Game.Hud;

/// <summary>Whoever drags from this piece of the HUD means to walk.</summary>
internal sealed class WalkByDragging : Component
{
    protected override void OnDragBegin(PointerEvent pointer) => PassOn(pointer, PointerAct.Down);
    protected override void OnDragMove(PointerEvent pointer) => PassOn(pointer, PointerAct.DragMove);
    protected override void OnDragEnd(PointerEvent pointer) => PassOn(pointer, PointerAct.Up);

    private static void PassOn(PointerEvent pointer, PointerAct act)
    {
        if (InputManager.Instance is { Controller.Object: { } stick })
            pointer.SendTo(stick, act);
    }
}
