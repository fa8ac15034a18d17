using Velmoor.Engine.Input;
using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Ui;

/// <summary>Does something when it is tapped.</summary>
public class Button : Touchable
{
    public EventList OnClick { get; } = new();

    /// <summary>Acts as a tap would, when it can be tapped.</summary>
    public void Click()
    {
        if (IsInteractable)
            OnClick.Invoke();
    }

    protected override void OnPointerClick(PointerEvent pointer)
    {
        if (pointer.Button == 0)
            Click();
    }
}
