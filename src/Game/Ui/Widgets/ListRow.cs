using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui.Widgets;

/// <summary>An entry of a list. What is added to it stands at its end.</summary>
public sealed class ListRow : Pane
{
    public ListRow(SceneObject parent, string name, Sprite? icon, string title, string? note) : base(AddPanel(parent, name))
    {
        if (icon is not null)
            Icon(icon, 84f);
        var lines = Column("Lines", spacing: 0f, alignment: Spot.Left);
        lines.Box.FlexibleWidth = 1f;
        Title = lines.Text(title, "Title", Letters.Text with { Weight = 900 });
        Note = note is null ? null : lines.Text(note, "Note", Letters.Small, Palette.FadedInk);
    }

    public Label Title { get; }

    /// <summary>Null when it was made without one.</summary>
    public Label? Note { get; }

    private static SceneObject AddPanel(SceneObject parent, string name)
    {
        var panel = parent.AddChild(name, new Panel { Look = Palette.Panel }).Object;
        panel.Get<Box>().MinHeight = 96f; // enough for a thumb
        panel.Add(new RowLayout { Spacing = 18f, Padding = new Margins(18f, 15f), Alignment = Spot.Left });
        return panel;
    }
}
