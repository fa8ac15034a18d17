using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Ui;

/// <summary>
/// All that screens are built from. Texts are terms, which follow the player's language, or stand as they are written.
/// </summary>
/// <example>
/// <code>
/// [Template("LarderView")]
/// private static void Build(SceneObject root)
/// {
///     var window = Kit.Window(root, "Larder/Title", isFull: true);
///     var shelves = window.Tabs("Shelves", "Larder/Jars", "Larder/Sacks");
///     var food = window.Cards("Food");
///     var view = window.AsPopup(new LarderView { Shelves = shelves, Food = food });
///     var buttons = window.Row();
///     buttons.Button("Mix", "Larder/Mix", Meaning.Magic).OnClick.Wire(view.MixChosen);
///     buttons.Button("Eat", "Larder/Eat", Meaning.Go).OnClick.Wire(view.EatChosen);
/// }
/// </code>
/// </example>
public static class Kit
{
    /// <summary>A paper window with a banner and a close button, in the middle of a dimmed screen; as high as its content, or full.</summary>
    /// <param name="isBroad">A full one that takes the width of a wide window, too. One as high as its content does so when it must.</param>
    public static Window Window(SceneObject root, string title, bool isFull = false, bool isBroad = false)
    {
        if (root.Find<CanvasGroup>() is null)
            root.Add(new CanvasGroup()); // the whole fades when it closes
        root.AddChild("Backdrop", new Backdrop { Color = Palette.Dim });
        var paper = root.AddChild("Window", new Panel { Look = Palette.Paper });
        if (isFull)
            paper.Filling(new Margins(30f, 156f, 30f, 36f)).Box.MaxWidth = isBroad ? null : 1380f; // clear of the counters above, and its last line of short messages
        else
            AsHighAsContent(paper.Box, 940f);
        return new Window(paper, title);
    }

    /// <summary>Near the middle of its parent, below the counters, and broader than it likes only where it would be too high.</summary>
    internal static void AsHighAsContent(Box box, float width)
    {
        box.Between(0f, 0.5f, 1f, 0.5f, new Margins((1080f - width) / 2f, 40f, (1080f - width) / 2f, -40f));
        (box.FitsHeight, box.MaxWidth, box.MaxWidthWhenHigh) = (true, width, 1880f);
    }

    /// <summary>Builds on in any object; it gets a column if it has no group yet.</summary>
    public static Pane In(SceneObject thing) => new(thing);

    public static Label Label(SceneObject parent, string name, string text, TextStyle style, Color? color = null, float outline = 0f)
    {
        var label = parent.AddChild(name, new Label { Style = style, Color = color ?? Palette.Ink, Outline = outline });
        LocalizedText.Write(label, text);
        return label;
    }

    /// <summary>An icon for coloured ground. On paper, those without colours of their own are brown.</summary>
    public static Image Icon(SceneObject parent, string name, Sprite? icon, float size, bool isOnPaper = false)
    {
        var isBrown = isOnPaper && icon is IconSprite { IsColored: false };
        return parent.AddChild(name, new Image
        {
            Sprite = icon ?? Sprite.None,
            Color = isBrown ? Palette.FadedInk : Color.White,
            Shadow = isBrown ? Color.Clear : Palette.IconShadow,
            KeepsAspect = true,
            CatchesPointer = false,
        }).Sized(size, size);
    }

    /// <param name="isStacked">Puts the icon above the text, as on a bar of menus.</param>
    public static KitButton Button(
        SceneObject parent, string name, string text, Meaning meaning, Sprite? icon = null, string? note = null, bool isStacked = false)
    {
        var panel = parent.AddChild(name, new Panel { Look = Palette.Of(meaning), UnusableLook = Palette.Unusable });
        var face = panel.Sized(height: isStacked ? 150f : 108f).Object.Add(new RowLayout { Alignment = Spot.Center, Spacing = 12f });
        var lines = note is null && !isStacked ? face.Object : face.Object.AddChild("Lines", new ColumnLayout { Alignment = Spot.Center }).Object;
        var isPaper = meaning == Meaning.Plain;
        if (icon is not null)
            Icon(isStacked ? lines : face.Object, "Icon", icon, isStacked ? 78f : 60f, isPaper).Object.SiblingIndex = 0;

        var button = new KitButton
        {
            Panel = panel,
            TargetGraphic = panel,
            Face = face,
            TakesDoubleClicks = meaning is not (Meaning.Spend or Meaning.Danger), // who pays or destroys twice wants to see the first
        };
        var (ink, noteInk, outline) = isPaper ? (Palette.Ink, Palette.FadedInk, 0f) : (Palette.Cream, Palette.Gold, 3.5f);
        if (text.Length > 0)
        {
            button.Caption = Label(lines, "Caption", text, isStacked ? Letters.Caption with { Size = 30f } : Letters.Caption, ink, outline);
            button.Side = isStacked ? 9f : 24f;
        }

        if (note is not null)
            button.Note = Label(lines, "Note", note, Letters.Small with { Align = TextAlign.Center }, noteInk, outline * 0.8f);
        return panel.Object.Add(button);
    }
}
