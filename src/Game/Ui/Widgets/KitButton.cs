using Velmoor.Engine.Input;
using Velmoor.Engine.Sound;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui.Widgets;

/// <summary>A button that sinks into its lip when it is pressed.</summary>
public sealed class KitButton : Button
{
    private const float SinkSeconds = 0.06f;

    private float _sunk;

    public required Panel Panel { get; set; }

    /// <summary>Holds what lies on the button, and lets it sink.</summary>
    public required RowLayout Face { get; set; }

    /// <summary>Room to the left and right of that.</summary>
    public float Side { get; set; }

    /// <summary>What it says; null for an icon alone.</summary>
    public Label? Caption { get; set; }

    /// <summary>A tap while it can't be used: the place to tell why.</summary>
    public EventList OnRefused { get; } = new();

    public string Sound { get; set; } = "interface/Tap";

    protected override void OnActivated()
    {
        base.OnActivated();
        Sink(0f);
    }

    protected override void OnPointerDown(PointerEvent pointer)
    {
        base.OnPointerDown(pointer);
        if (IsInteractable)
            SinkTo(1f);
    }

    protected override void OnPointerUp(PointerEvent pointer)
    {
        base.OnPointerUp(pointer);
        SinkTo(0f);
    }

    protected override void OnPointerClick(PointerEvent pointer)
    {
        if (pointer.Button != 0)
            return;
        Audio.Play(IsInteractable ? Sound : "interface/Refused");
        if (IsInteractable)
            base.OnPointerClick(pointer);
        else
            OnRefused.Invoke();
    }

    protected override void OnDeactivated()
    {
        Sink(0f);
        base.OnDeactivated();
    }

    private void SinkTo(float depth)
    {
        Tween.KillAll(this);
        Tween.Value(_sunk, depth, SinkSeconds, Sink).Unscaled().On(this);
    }

    private void Sink(float depth)
    {
        _sunk = Panel.Sunk = depth;
        var down = 0.8f * depth * PanelLook.LipHeight;
        Face.Padding = new Margins(Side, down, Side, PanelLook.LipHeight - down);
    }
}
