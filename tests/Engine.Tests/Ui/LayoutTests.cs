using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Scenes;
using Velmoor.Engine.Ui;
using Velmoor.Engine.Windows;

namespace Velmoor.Engine.Tests.Ui;

public class LayoutTests
{
    [Fact]
    public void Anchors_stretch_and_place_at_once_whatever_changes_above()
    {
        using var game = new GameHost();
        var panel = NewScreen().AddChild("Panel", new Image()).Sized(400f, 300f).At(Spot.BottomLeft, 100f, 50f);
        var title = panel.Object.AddChild("Title", new Label()).Between(0f, 1f, 1f, 1f, new Margins(20f, 0f, 20f, -60f));
        Assert.Equal(new Vector2(360f, 60f), title.Box.Size);
        Assert.Equal(new Vector3(300f, 320f, 0f), title.Transform.Position); // the middle, in pixels of the window

        var corner = panel.Object.AddChild("Extras").AddChild("Corner", new Image()).Sized(10f, 10f).At(Spot.TopRight); // what lies between has no box
        Assert.Equal(new Vector3(500f, 350f, 0f), corner.Transform.Position);

        panel.Box.Resize(width: 600f);
        Assert.Equal(560f, title.Box.Width);
        panel.Transform.LocalScale = new Vector3(2f);
        Assert.Equal(100f + 2f * 300f, title.Transform.Position.X);
        Assert.True(title.Box.Contains(new Vector2(150f, 620f)));
    }

    [Theory]
    [InlineData(1080, 1920, 1080f, 1920f)]
    [InlineData(540, 1200, 1080f, 2400f)] // a long phone has more room below
    [InlineData(900, 960, 1440f, 1920f)] // a broad one keeps a column of 3:4
    [InlineData(1050, 720, 2100f, 1440f)] // a wide one has larger letters
    [InlineData(1280, 720, 2100f, 1440f)]
    public void The_interface_keeps_its_reference_in_every_window(int width, int height, float across, float down)
    {
        using var game = new GameHost();
        var screen = NewScreen();
        var shade = screen.AddChild("Shade", new Image());
        shade.Box.CoversWindow = true;
        Screen.Resize(width, height);

        Assert.Equal(new Vector2(across, down), screen.Get<Canvas>().Box.Size);
        Span<Vector3> corners = stackalloc Vector3[4];
        shade.Box.GetWorldCorners(corners);
        Assert.Equal((Vector3.Zero, new Vector3(width, height, 0f)), (corners[0], corners[2]), Nearly);
    }

    [Fact]
    public void An_animated_place_and_an_anchored_one_are_the_same_thing()
    {
        using var game = new GameHost();
        var icon = NewScreen().AddChild("Icon", new Image()).Sized(100f, 100f).At(Spot.TopRight, -20f, -20f);
        var rest = icon.Transform.LocalPosition;
        icon.Transform.LocalPosition += new Vector3(0f, -80f, 5f);
        Assert.Equal(new Vector2(-20f, -100f), icon.Box.AnchoredPosition);

        icon.Box.AnchoredPosition = new Vector2(-20f, -20f);
        Assert.Equal(rest + new Vector3(0f, 0f, 5f), icon.Transform.LocalPosition);
    }

    [Fact]
    public void A_label_stands_over_a_thing_of_the_world()
    {
        using var game = new GameHost();
        var camera = new SceneObject("Camera").Add(new Camera());
        camera.Transform.LocalPosition = new Vector3(0f, 2f, -10f);
        var label = NewScreen().AddChild("Name", new Label()).Sized(100f, 40f).At(Spot.Center);
        label.Transform.Position = camera.WorldToScreen(new Vector3(0f, 2f, 5f));
        Assert.Equal(Vector2.Zero, label.Box.AnchoredPosition);
        Assert.True(label.Box.Contains(new Vector2(545f, 965f)));
    }

    [Fact]
    public void A_window_too_high_for_its_screen_grows_broader_and_its_columns_stand_side_by_side()
    {
        using var game = new GameHost();
        var window = NewScreen().AddChild("Window", new ColumnLayout { RowFrom = 1500f }).Between(0f, 0.5f, 1f, 0.5f);
        (window.Box.FitsHeight, window.Box.MaxWidth, window.Box.MaxWidthWhenHigh) = (true, 900f, 1800f);
        var (first, second) = (AddHalf(), AddHalf());
        Assert.Equal(new Vector2(900f, 1400f), window.Box.Size);
        Assert.Equal((350f, -350f), (first.Transform.LocalPosition.Y, second.Transform.LocalPosition.Y));

        Screen.Resize(1280, 720);
        Assert.Equal(new Vector2(1800f, 700f), window.Box.Size);
        Assert.Equal((-450f, 450f), (first.Transform.LocalPosition.X, second.Transform.LocalPosition.X));

        first.Object.Active = false; // one alone is not too high
        Assert.Equal(new Vector2(900f, 700f), window.Box.Size);

        Image AddHalf() => window.Object.AddChild("Half", new Image()).Sized(height: 700f).Flexible(width: 1f);
    }

    [Fact]
    public void A_column_stretches_shares_shrinks_and_follows_every_change()
    {
        using var game = new GameHost();
        var column = NewScreen().AddChild("List", new ColumnLayout { Spacing = 10f, Padding = 20f }).Sized(400f, 500f);
        var (head, body, foot) = (Row("Head"), Row("Body"), Row("Foot"));
        body.Box.FlexibleHeight = 1f;
        Assert.Equal(new Vector2(360f, 240f), body.Box.Size); // 500 - 40 - 2 * 10 - 2 * 100
        Assert.Equal(new Vector3(0f, 180f, 0f), head.Transform.LocalPosition);

        foot.Object.Active = false;
        Assert.Equal(350f, body.Box.Height);
        head.Object.Destroy(); // gone from the layout at once
        Assert.Equal(460f, body.Box.Height);
        foot.Object.Active = true;
        foot.Object.SiblingIndex = 0;
        Assert.Equal(new Vector3(0f, 180f, 0f), foot.Transform.LocalPosition);

        column.Box.Resize(height: 140f);
        Assert.Equal(45f, foot.Box.Height); // both give half of what is missing

        Image Row(string name)
        {
            var row = column.Object.AddChild(name, new Image());
            row.Box.PreferredHeight = 100f;
            return row;
        }
    }

    [Fact]
    public void What_is_flexible_is_equally_long_unless_it_needs_more()
    {
        using var game = new GameHost();
        var row = NewScreen().AddChild("Buttons", new RowLayout { Spacing = 10f }).Sized(620f, 100f);
        var widths = new[] { 100f, 250f, 50f, 120f }.Select((width, i) =>
        {
            var button = row.Object.AddChild("Button", new Image()).Flexible(width: i < 3 ? 1f : 0f);
            button.Box.PreferredWidth = width;
            return button.Box;
        }).ToList();
        Assert.Equal([110f, 250f, 110f, 120f], widths.Select(box => box.Width));
    }

    [Fact]
    public void A_box_fits_what_is_in_it_and_all_around_hear_of_it()
    {
        using var game = new GameHost();
        var panel = NewScreen().AddChild("Panel", new ColumnLayout { Padding = 10f }).Sized(width: 300f).At(Spot.Top);
        var text = panel.Object.AddChild("Text", new Label { Text = "Short" });
        var below = panel.Object.AddChild("Row", new RowLayout { Alignment = Spot.Right });
        below.Object.AddChild("Icon", new Image()).Sized(50f, 40f);
        var oneLine = text.Box.Height;
        Assert.Equal(20f + oneLine + 40f, panel.Box.Height);

        text.Text = "A text that is much too long for a single line of this narrow panel";
        Assert.True(text.Box.Height >= 3f * oneLine);
        Assert.Equal(20f + text.Box.Height + 40f, panel.Box.Height);
        Assert.Equal(-panel.Box.Height + 30f, below.Transform.LocalPosition.Y);
    }

    [Fact]
    public void A_grid_fills_row_by_row_and_grows_with_its_cards()
    {
        using var game = new GameHost();
        var grid = NewScreen().AddChild("Cards", new GridLayout { CellSize = new Vector2(100f), Spacing = new Vector2(10f), Alignment = Spot.Top }).Sized(width: 350f).At(Spot.Top);
        for (var i = 0; i < 7; i++)
        {
            var card = grid.Object.AddChild("Card", new Image());
            Assert.Equal(100f * (i / 3 + 1) + 10f * (i / 3), grid.Box.Height);
            Assert.Equal(-50f - i / 3 * 110f, card.Transform.LocalPosition.Y);
        }
    }

    [Fact]
    public void Cells_without_a_size_share_the_width_and_are_as_high_as_the_highest()
    {
        using var game = new GameHost();
        var grid = NewScreen().AddChild("Offers", new GridLayout { CellSize = Vector2.Zero, Spacing = new Vector2(10f), Columns = 3 }).Sized(width: 620f).At(Spot.Top);
        var offers = new[] { 40f, 70f, 50f, 60f }.Select(height =>
        {
            var offer = grid.Object.AddChild("Offer", new ColumnLayout { Alignment = Spot.Top });
            offer.Object.AddChild("Icon", new Image()).Sized(30f, height);
            return offer.Box;
        }).ToList();
        Assert.Equal((new Vector2(200f, 70f), 150f), (offers[3].Size, grid.Box.Height));
        Assert.Equal(new Vector2(30f, 60f), offers[3].Object.GetInChildren<Image>().Box.Size); // nobody stretches what has a size

        offers[1].Object.Destroy();
        Assert.Equal(60f, offers[3].Height);
    }

    [Fact]
    public void A_copy_stands_like_its_original()
    {
        using var game = new GameHost();
        var screen = NewScreen();
        var original = screen.AddChild("Card", new Image()).Sized(120f, 80f).At(Spot.BottomRight, -10f, 10f);
        original.Object.AddChild("Text", new Label { Text = "Lv 3" });
        var copy = original.Object.Clone(screen).Get<Image>();
        Assert.Equal((original.Transform.Position, original.Box.Size), (copy.Transform.Position, copy.Box.Size));
        Assert.Equal(new Vector2(120f, 80f), copy.Object.GetInChildren<Label>().Box.Size);
    }

    private static SceneObject NewScreen() => new SceneObject("Screen").Add(new Canvas()).Object;

    private static bool Nearly((Vector3, Vector3) a, (Vector3, Vector3) b) =>
        Vector3.Distance(a.Item1, b.Item1) < 0.01f && Vector3.Distance(a.Item2, b.Item2) < 0.01f;
}
