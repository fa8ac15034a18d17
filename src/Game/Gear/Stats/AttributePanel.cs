/*
 * Holds two labels side by side and lets callers write each on its own: the main value with an
 * optional colour, the smaller note without one.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Gear.Stats;

/// <summary>A value with a smaller line beside it, on a dark ground.</summary>
public sealed class AttributePanel : Component
{
    public required Label ValueText { get; init; }
    public required Label SecoundaryText { get; init; }

    /// <param name="colorHex">Digits without "#"; blank for white.</param>
    public void SetText(string text, string? colorHex)
    {
        // The two ways of colouring differ: a blank colour resets the label itself to white, while
        // a given one goes into the text and leaves the label's own colour alone. "FF0000" is
        // passed on as "#FF0000".
        if (string.IsNullOrWhiteSpace(colorHex))
            (ValueText.Color, ValueText.Text) = (Color.White, text);
        else
            ValueText.Text = text.ColorChange("#" + colorHex);
    }

    public void SetSecoundText(string text) => SecoundaryText.Text = text;

    [Template(nameof(AttributePanel))]
    private static void Build(SceneObject root)
    {
        root.Add(new ColumnLayout());
        var row = new Pane(root).Panel(look: Palette.Slate, padding: 12f).Row(alignment: Spot.Left);
        root.Add(new AttributePanel
        {
            ValueText = row.Text("", "Value", color: Color.White),
            SecoundaryText = row.Text("", "Note", Letters.Small, Palette.Cream),
        });
    }
}
