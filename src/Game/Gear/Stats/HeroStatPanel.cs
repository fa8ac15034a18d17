/*
 * Writes one hero stat as a line of name and value; the base class reads the stats and calls
 * SetValueText whenever it shows them.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Heroes;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Gear.Stats;

/// <summary>A line such as "Critical Chance 5%".</summary>
public sealed class HeroStatPanel : HeroValueViewBase
{
    /// <summary>
    /// The value keeps one colour here, since ChangeColor is not read.
    /// </summary>
    protected override void SetValueText() => ValueText.Text = $"{Figure.Name} {Value.ColorChange(TextColors.Value).SizeChange(30)}";

    internal static HeroStatPanel Add(Pane parent, string statTag)
    {
        var figure = HeroFigure.Of(statTag);
        var line = parent.Row(statTag, alignment: Spot.Left).Object.AddChild("Line", new Panel { Look = Palette.Mark }).Sized(height: 48f).Object;
        line.Add(new RowLayout { Padding = new Margins(12f, 0f, 18f, 0f), Spacing = 6f, Alignment = Spot.Left });
        Kit.Icon(line, "Icon", figure.Icon, 33f);
        var text = Kit.Label(line, "Text", "", Letters.Small with { Size = 26f, Wrap = false }, Palette.Cream);
        // The component sits on the outer row, the parent of the marked line.
        return line.Parent!.Add(new HeroStatPanel { Figure = figure, ValueText = text });
    }
}
