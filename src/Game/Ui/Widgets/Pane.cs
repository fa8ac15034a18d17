using Velmoor.Engine.Sprites;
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
            thing.Add(new ColumnLayout { Spacing = 18f, Alignment = Spot.Top });
    }

    public SceneObject Object { get; }
    public Box Box => Object.Get<Box>();

    /// <summary>The next things stand side by side and share the width.</summary>
    public Pane Row(string name = "Row", float spacing = 18f, Spot alignment = Spot.Center) =>
        new(Object.AddChild(name, new RowLayout { Spacing = spacing, Alignment = alignment }).Object);

    public Pane Column(string name = "Column", float spacing = 12f, Spot alignment = Spot.Top) =>
        new(Object.AddChild(name, new ColumnLayout { Spacing = spacing, Alignment = alignment }).Object);

    /// <summary>
    /// Two columns side by side where a broad window has room for them, and else one below the other. There only the second
    /// may take what height is left.
    /// </summary>
    /// <param name="firstWidth">How broad the first is beside the second.</param>
    public (Pane First, Pane Second) Halves(float spacing = 24f, float firstWidth = 1f)
    {
        const float leastWidth = 1500f;
        var halves = Object.AddChild("Halves", new ColumnLayout { Spacing = spacing, RowFrom = leastWidth }).Object;
        var (first, second) = (AddHalf("First", firstWidth), AddHalf("Second", 1f));
        first.Box.FlexibleHeight = 0f;
        return (first, second);

        Pane AddHalf(string name, float width)
        {
            var half = halves.AddChild(name, new ColumnLayout { Spacing = spacing, Alignment = Spot.Top }).Flexible(width);
            half.Box.PreferredWidth = 0f; // or the one with the longer texts would be wider
            return new Pane(half.Object);
        }
    }

    /// <summary>A light panel on the paper.</summary>
    public Pane Panel(string name = "Panel", PanelLook? look = null, float padding = 24f)
    {
        var panel = Object.AddChild(name, new Panel { Look = look ?? Palette.Panel }).Object;
        panel.Add(new ColumnLayout { Spacing = 12f, Padding = padding, Alignment = Spot.Top });
        return new Pane(panel);
    }

    /// <summary>Things of one size, so many side by side. They share the width and are as high as the highest.</summary>
    public Pane Grid(string name, int columns, float spacing = 12f) =>
        new(Object.AddChild(name, new GridLayout { Columns = columns, CellSize = Vector2.Zero, Spacing = new Vector2(spacing) }).Object);

    /// <summary>Things of one size, as many side by side as leave each the least width that it needs.</summary>
    public Pane Grid(string name, float leastWidth, float spacing = 12f) =>
        new(Object.AddChild(name, new GridLayout { LeastWidth = leastWidth, CellSize = Vector2.Zero, Spacing = new Vector2(spacing) }).Object);

    /// <summary>Makes all of a panel a button. It yields under the finger.</summary>
    public TapButton AsButton() => Object.Add(new TapButton { TargetGraphic = Object.Find<Panel>() });

    /// <summary>Takes what room is left.</summary>
    public Pane Fill()
    {
        (Box.FlexibleWidth, Box.FlexibleHeight) = (1f, 1f);
        return this;
    }

    public Label Text(string text, string name = "Text", TextStyle? style = null, Color? color = null) =>
        Kit.Label(Object, name, text, style ?? Letters.Text, color);

    public Label Heading(string text, string name = "Heading") => Kit.Label(Object, name, text, Letters.Heading);

    public Image Icon(Sprite? icon, float size = 72f, string name = "Icon") => Kit.Icon(Object, name, icon, size, isOnPaper: true);

    public KitButton Button(string name, string text, Meaning meaning, Sprite? icon = null, string? note = null, bool isStacked = false) =>
        Kit.Button(Object, name, text, meaning, icon, note, isStacked).Flexible(width: 1f);

    public TabBar Tabs(string name, params ReadOnlySpan<string> texts) => TabBar.Add(Object, name, texts);

    public Bar Bar(string name, Color? color = null) => Widgets.Bar.Add(Object, name, color);

    public Stepper Stepper(string name, int least, int most) => Widgets.Stepper.Add(Object, name, least, most);

    /// <summary>A switch with a text before it.</summary>
    public Switch Switch(string name, string text) => Widgets.Switch.Add(Object, name, text);

    /// <summary>A slider, with a text before it unless that is empty.</summary>
    public Slider Slider(string name, string text = "") => Fields.AddSlider(Object, name, text);

    /// <summary>A line that the player writes.</summary>
    public TextInput Input(string name, string placeholder = "", int maxLength = 0) => Fields.AddInput(Object, name, placeholder, maxLength);

    public Chip Chip(string name, Sprite icon) => Widgets.Chip.Add(Object, name, icon);

    /// <summary>A single card, such as one of a few rewards.</summary>
    public Card Card(string name, float side = 150f) => Widgets.Card.Add(Object, name, side);

    /// <summary>An entry of a list: icon, title and a smaller line. What is added to it stands at its end.</summary>
    public ListRow ListRow(string name, Sprite? icon, string title, string? note = null) => new(Object, name, icon, title, note);

    /// <summary>A hollow in which a column of any length scrolls. It takes what height is left.</summary>
    public ScrollPane Scroll(string name) => new(Object, name);

    /// <summary>A hollow in which cards of any number scroll, so many side by side, or as many as fit.</summary>
    public CardGrid Cards(string name, int columns = 0) => CardGrid.Add(Object, name, columns);
}
