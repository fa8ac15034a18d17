using Velmoor.Engine.Input;
using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Ui;

/// <summary>Does something when it is tapped.</summary>
public class Button : Touchable
{
    public EventList OnClick { get; } = new();

    /// <summary>Off where the second click of a double click would only do the same once more, such as save a copy.</summary>
    public bool TakesDoubleClicks { get; set; } = true;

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
