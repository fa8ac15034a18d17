using Velmoor.Engine.Input;
using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Ui;

/// <summary>Goes on and off when it is tapped.</summary>
public class Toggle : Touchable
{
    private bool _isOn;

    public EventList<bool> OnChanged { get; } = new();

    /// <summary>Seen only while it is on.</summary>
    public Graphic? Mark { get; set; }

    public bool IsOn
    {
        get => _isOn;
        set
        {
            if (_isOn == value)
                return;
            SetQuietly(value);
            if (IsCreated) // not while it is being written or copied
                OnChanged.Invoke(value);
        }
    }

    /// <summary>Shows a value without telling anybody.</summary>
    public void SetQuietly(bool isOn)
    {
        _isOn = isOn;
        ShowState();
    }

    protected virtual void ShowState() => Mark?.Object.Active = _isOn;

    protected override void OnActivated()
    {
        base.OnActivated();
        ShowState();
    }

    protected override void OnPointerClick(PointerEvent pointer)
    {
        if (pointer.Button == 0 && IsInteractable)
            IsOn = !_isOn;
    }
}
