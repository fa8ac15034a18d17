using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui.Widgets;

/// <summary>The paper that a screen is written on.</summary>
public sealed class Window : Pane
{
    public Window(Panel paper, string title) : base(WithColumn(paper))
    {
        var banner = paper.Object.AddChild("Banner", new Panel { Look = Palette.Banner }).Sized(600f, 117f).At(Spot.Top, 0f, 52f);
        Title = Kit.Label(banner.Object, "Title", title, Letters.Title with { Wrap = false }, Palette.Cream, outline: 4.5f)
            .Filling(new Margins(36f, 8f));

        Close = Kit.Button(paper.Object, "Close", "", Meaning.Danger, icon: "Close").Sized(96f, 99f).At(Spot.TopRight, -9f, 27f);
        Close.Sound = "interface/Close";
    }

    public Label Title { get; }
    public KitButton Close { get; }

    /// <summary>Makes the screen a popup, which moves this window in and out and closes by its button.</summary>
    public T AsPopup<T>(T screen) where T : PopUpView
    {
        screen.AnimatedRoot = Box;
        screen.CloseButtons.Add(Close);
        return Object.Parent!.Add(screen);
    }

    private static SceneObject WithColumn(Panel paper)
    {
        paper.Object.Add(new ColumnLayout { Spacing = 24f, Padding = new Margins(36f, 96f, 36f, 42f), Alignment = Spot.Top });
        return paper.Object;
    }
}
