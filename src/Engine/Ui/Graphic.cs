using Velmoor.Engine.Sprites;

namespace Velmoor.Engine.Ui;

/// <summary>Something that is seen in the rectangle of its object, and that a finger may meet there.</summary>
public abstract class Graphic : UiComponent
{
    public Color Color { get; set => Show(ref field, value); } = Color.White;

    /// <summary>A gradient over it, tinted by <see cref="Color"/>.</summary>
    public Shade Shade { get; set => Show(ref field, value); } = Color.White;

    /// <summary>Whether a finger meets it, or goes through to what lies behind.</summary>
    public bool CatchesPointer { get; set; } = true;

    /// <summary>The colours to draw with.</summary>
    protected Shade Ink => Shade * Color;

    /// <summary>The button or the like whose state it shows.</summary>
    protected internal Touchable? Shown { get; internal set; }

    /// <summary>Draws it in its box: x right and y down from the upper left corner.</summary>
    protected internal abstract void Draw(UiPainter painter, Vector2 size);
}
