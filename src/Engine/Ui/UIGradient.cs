using Velmoor.Engine.Sprites;

namespace Velmoor.Engine.Ui;

/// <summary>Draws a gradient over the graphics of its object.</summary>
public sealed class UIGradient : UiComponent
{
    private Gradient? _gradient;

    public Gradient? Gradient
    {
        get => _gradient;
        set => SetGradient(value);
    }

    /// <summary>Null takes it away.</summary>
    public void SetGradient(Gradient? gradient)
    {
        Show(ref _gradient, gradient);
        if (ActiveAndEnabled)
            Apply(gradient);
    }

    protected override void OnActivated()
    {
        base.OnActivated();
        Apply(_gradient);
    }

    protected override void OnDeactivated()
    {
        Apply(null);
        base.OnDeactivated();
    }

    private void Apply(Gradient? gradient)
    {
        foreach (var component in Object.ComponentSpan)
        {
            if (component is Graphic graphic)
                graphic.Shade = gradient is null ? Color.White : gradient;
        }
    }
}
