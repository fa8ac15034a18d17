using Velmoor.Engine.Input;
using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Ui;

/// <summary>Chooses a value from 0 to 1.</summary>
public class Slider : Touchable
{
    private float _value;

    /// <summary>Hears every change, by hand or by code.</summary>
    public EventList<float> OnChanged { get; } = new();

    /// <summary>Reaches from the left end to the value.</summary>
    public Box? Filling { get; set; }

    public Box? Handle { get; set; }

    /// <summary>What the handle moves along; its own box when null.</summary>
    public Box? Way { get; set; }

    public float Value
    {
        get => _value;
        set
        {
            value = Math.Clamp(value, 0f, 1f);
            if (_value == value)
                return;
            SetQuietly(value);
            if (IsCreated) // not while it is being written or copied
                OnChanged.Invoke(value);
        }
    }

    /// <summary>Shows a value without telling anybody.</summary>
    public void SetQuietly(float value)
    {
        _value = Math.Clamp(value, 0f, 1f);
        Filling?.AnchorMax = Filling.AnchorMax with { X = _value };
        if (Handle is null)
            return;
        Handle.AnchorMin = Handle.AnchorMin with { X = _value };
        Handle.AnchorMax = Handle.AnchorMax with { X = _value };
    }

    protected override void OnActivated()
    {
        base.OnActivated();
        SetQuietly(_value);
    }

    protected override void OnPointerDown(PointerEvent pointer)
    {
        base.OnPointerDown(pointer);
        Follow(pointer);
    }

    protected override void OnDragMove(PointerEvent pointer) => Follow(pointer);

    private void Follow(PointerEvent pointer)
    {
        if (pointer.Button != 0 || !IsInteractable)
            return;
        var way = Way ?? Box;
        var rect = way.Rect;
        Value = (way.FromWindow(pointer.Position).X - rect.X) / MathF.Max(rect.Width, 1f);
    }
}
