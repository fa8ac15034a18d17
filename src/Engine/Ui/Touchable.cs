using Velmoor.Engine.Input;
using Velmoor.Engine.Timing;

namespace Velmoor.Engine.Ui;

/// <summary>What buttons, toggles, sliders and inputs share: whether they react, and how they show it.</summary>
public abstract class Touchable : UiComponent
{
    private const float SecondsToNotice = 0.3f; // nobody's hand answers faster to what the eyes see

    private float _shownSince;
    private bool _isHovered;
    private bool _isPressed;

    /// <summary>Off lets it show and keep fingers from what lies behind, but not react.</summary>
    public bool Interactable { get; set => Show(ref field, value); } = true;

    /// <summary>What shows its state.</summary>
    public Graphic? TargetGraphic
    {
        get;
        set
        {
            field?.Shown = null;
            Show(ref field, value);
            value?.Shown = this;
        }
    }

    /// <summary>Whether it would react now, with all groups around it.</summary>
    public bool IsInteractable => Interactable && ActiveAndEnabled && CanvasGroup.LetsInteract(Object);

    public TouchState State =>
        !IsInteractable ? TouchState.Disabled
        : _isPressed ? TouchState.Pressed
        : _isHovered ? TouchState.Highlighted
        : TouchState.Normal;

    /// <summary>It has just come up: a press was meant for what was there before, or for nothing.</summary>
    internal bool IsUnnoticed => Time.UnscaledNow - _shownSince < SecondsToNotice;

    protected override void OnActivated()
    {
        base.OnActivated();
        _shownSince = Time.UnscaledNow;
    }

    protected override void OnDeactivated()
    {
        (_isHovered, _isPressed) = (false, false);
        base.OnDeactivated();
    }

    protected override void OnPointerEnter(PointerEvent pointer) => Show(ref _isHovered, true);
    protected override void OnPointerLeave(PointerEvent pointer) => Show(ref _isHovered, false);

    protected override void OnPointerDown(PointerEvent pointer)
    {
        if (pointer.Button == 0)
            Show(ref _isPressed, true);
    }

    protected override void OnPointerUp(PointerEvent pointer)
    {
        if (pointer.Button == 0)
            Show(ref _isPressed, false);
    }
}

public enum TouchState
{
    Normal,
    Highlighted,
    Pressed,
    Disabled,
}
