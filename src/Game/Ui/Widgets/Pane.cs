using Velmoor.Engine;
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui.Widgets;

/// <summary>
/// A part of a screen that is being written: each call adds the next thing below or beside the last. Names are what tests
/// and tutorials call the things by.
/// </summary>
public class Pane
{
    public Pane(SceneObject thing)
    {
        Object = thing;
        if (thing.Find<LayoutGroup>() is null)
            thing.Add(new ColumnLayout { Spacing = 18f });
    }

    public SceneObject Object { get; }
    public Box Box => Object.Get<Box>();

    /// <summary>The next things stand side by side and share the width.</summary>
    public Pane Row(string name = "Row", float spacing = 18f, Spot alignment = Spot.Center) =>
        new(Object.AddChild(name, new RowLayout { Spacing = spacing, Alignment = alignment }).Object);

    public Pane Column(string name = "Column", float spacing = 12f, Spot alignment = Spot.Top) =>
        new(Object.AddChild(name, new ColumnLayout { Spacing = spacing, Alignment = alignment }).Object);

    /// <summary>A light panel on the paper.</summary>
    public Pane Panel(string name = "Panel", PanelLook? look = null, float padding = 24f)
    {
        var panel = Object.AddChild(name, new Panel { Look = look ?? Palette.Panel }).Object;
        panel.Add(new ColumnLayout { Spacing = 12f, Padding = padding });
        return new Pane(panel);
    }

    /// <summary>Takes what room is left.</summary>
    public Pane Fill()
    {
        (Box.FlexibleWidth, Box.FlexibleHeight) = (1f, 1f);
        return this;
    }

    public Label Text(string text, string name = "Text", TextStyle? style = null, Color? color = null) =>
        Kit.Label(Object, name, text, style ?? Letters.Text, color);

    public Label Heading(string text, string name = "Heading") => Kit.Label(Object, name, text, Letters.Heading);

    public Image Icon(string icon, float size = 72f, string name = "Icon") => Kit.Icon(Object, name, icon, size, isOnPaper: true);

    public KitButton Button(string name, string text, Meaning meaning, string? icon = null, string? note = null) =>
        Kit.Button(Object, name, text, meaning, icon, note).Flexible(width: 1f);

    public TabBar Tabs(string name, params ReadOnlySpan<string> texts) => TabBar.Add(Object, name, texts);

    public Bar Bar(string name, Color? color = null) => Widgets.Bar.Add(Object, name, color);

    public Stepper Stepper(string name, int least, int most) => Widgets.Stepper.Add(Object, name, least, most);

    /// <summary>A switch with a text before it.</summary>
    public Switch Switch(string name, string text) => Widgets.Switch.Add(Object, name, text);

    public Slider Slider(string name) => Fields.AddSlider(Object, name);

    /// <summary>A line that the player writes.</summary>
    public TextInput Input(string name, string placeholder = "", int maxLength = 0) => Fields.AddInput(Object, name, placeholder, maxLength);

    public Chip Chip(string name, string icon) => Widgets.Chip.Add(Object, name, icon);

    /// <summary>A clock and the time left until a moment.</summary>
    public Countdown Countdown(string name = "Countdown")
    {
        var row = Row(name, spacing: 9f);
        row.Icon("TimerIcon", 42f);
        var label = row.Text("", style: Letters.Small with { Weight = 900 });
        return row.Object.Add(new Countdown { Label = label });
    }

    /// <summary>An entry of a list: icon, title and a smaller line. What is added to it stands at its end.</summary>
    public Pane ListRow(string name, string icon, string title, string? note = null)
    {
        var panel = Object.AddChild(name, new Panel { Look = Palette.Panel }).Object;
        panel.Add(new RowLayout { Spacing = 18f, Padding = new Margins(18f, 15f), Alignment = Spot.Left, ExpandsHeight = false });
        var row = new Pane(panel);
        row.Icon(icon, 84f);
        var lines = row.Column("Lines", spacing: 0f, alignment: Spot.Left);
        lines.Box.FlexibleWidth = 1f;
        lines.Text(title, "Title", Letters.Text with { Weight = 900 });
        if (note is not null)
            lines.Text(note, "Note", Letters.Small, Palette.FadedInk);
        return row;
    }

    /// <summary>A hollow in which a column of any length scrolls. It takes what height is left.</summary>
    public ScrollPane Scroll(string name) => new(Object, name);

    /// <summary>A hollow in which cards of any number scroll, so many side by side, or as many as fit.</summary>
    public CardGrid Cards(string name, int columns = 0) => CardGrid.Add(Object, name, columns);
}
