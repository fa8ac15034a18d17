using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Items.Cards;

/// <summary>Writes amounts on cards and buttons.</summary>
internal static class AmountLabel
{
    /// <summary>The dark red of a shortfall can't be read in a dark outline: such a text is brown in a light one.</summary>
    public static void Write(Label label, string text)
    {
        var isShort = text.Contains(TextColors.Missing);
        label.Text = text;
        (label.Color, label.OutlineColor) = isShort ? (Palette.Ink, Palette.Cream) : (Palette.Cream, Palette.Dark);
        if (isShort)
            label.Outline = MathF.Max(label.Outline, 3f); // a plain button's letters have none
    }
}
