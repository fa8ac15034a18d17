using Velmoor.Game.Ui.Steering;

namespace Velmoor.Game.Heroes.Skills;

/// <summary>A skill that can hold the player's stick. It answers to nothing but what it implements itself.</summary>
public interface ISwallowsInput : IControllable
{
    void IControllable.MouseDown(float time) { }
    void IControllable.HoldStart() { }
    void IControllable.Holding() { }
    void IControllable.MouseStill() { }
    void IControllable.MouseUp() { }
    void IControllable.MouseFree() { }
    void IControllable.Tap() { }
    void IControllable.DragStart(Vector3 direction) { }
    void IControllable.Dragging(Vector3 direction) { }
    void IControllable.DragEnd(Vector3 direction) { }
    void IControllable.Swipe(Vector3 way) { }
}
