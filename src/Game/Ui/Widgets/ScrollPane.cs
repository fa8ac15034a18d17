using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui.Widgets;

/// <summary>A hollow in the paper through which one sees a column of any length.</summary>
public sealed class ScrollPane : Pane
{
    private const float Rim = 6f;

    /// <param name="view">One that scrolls in a way of its own.</param>
    public ScrollPane(SceneObject parent, string name, ScrollView? view = null) : base(AddContent(parent, name, view))
    {
        View = Object.FindInParents<ScrollView>(includeInactive: true)!;
        Note = AddNote(View.Viewport!);
    }

    /// <summary>The hollow itself; <see cref="Pane.Object"/> is the column in it.</summary>
    public ScrollView View { get; }

    /// <summary>Says in the middle why there is nothing, or nothing yet.</summary>
    public Label Note { get; }

    /// <summary>A large, faint icon above the note. Its screen shows it while the list is empty.</summary>
    public SceneObject AddNotePicture(string icon)
    {
        var picture = Kit.Icon(View.Object, "NotePicture", icon, 270f).At(Spot.Center, 0f, 225f);
        picture.Color = Palette.FadedInk.WithAlpha(0.45f);
        return picture.Object;
    }

    private static SceneObject AddContent(SceneObject parent, string name, ScrollView? view)
    {
        var content = Hollow(parent, name, view).Object.AddChild("Content", new ColumnLayout { Spacing = 12f, Padding = 18f, Alignment = Spot.Top });
        return Attach(content).Object;
    }

    /// <summary>The window of a new hollow: an area that catches fingers between the things, and hides what lies outside.</summary>
    internal static Image Hollow(SceneObject parent, string name, ScrollView? view = null)
    {
        var hollow = parent.AddChild(name, new Panel { Look = Palette.Hollow }).Flexible(1f, 1f);
        hollow.Box.PreferredHeight = 300f;
        var window = hollow.Object.AddChild("Window", new Image { Color = Color.Clear }).Filling(Rim);
        window.Object.Add(new Mask());
        hollow.Object.Add(view ?? new ScrollView()).Viewport = window.Box;
        return window;
    }

    internal static Label AddNote(Component window) =>
        Kit.Label(window.Object, "Note", "", Letters.Centered, Palette.Ink).Filling(48f);

    /// <summary>Lets something as wide as the hollow, and as high as it likes, be scrolled.</summary>
    internal static T Attach<T>(T content) where T : UiComponent
    {
        content.Between(0f, 1f, 1f, 1f).Box.FitsHeight = true;
        content.Box.Pivot = new Vector2(0.5f, 1f);
        content.Object.FindInParents<ScrollView>(includeInactive: true)!.Content = content.Box;
        return content;
    }
}
