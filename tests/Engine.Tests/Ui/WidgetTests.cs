/*
 * Plays with widgets as a player would and reads back what they did. A test first opens a
 * GameHost, then builds its scene with NewScreen or NewScroll, which put widgets on a fresh
 * canvas. Touches, keys, typed text and wheel turns go in through the static Controls or through
 * the host's Drag, Tap and Press. Widgets take them up when the host steps or runs, so a step
 * belongs between an input and the assertion about it. The view from NewScroll spans 560 to 1360
 * on the screen, and many expected numbers follow from that.
 */
using Velmoor.Engine.Input;
using Velmoor.Engine.Scenes;
using Velmoor.Engine.Ui;

namespace Velmoor.Engine.Tests.Ui;

public class WidgetTests
{
    /// <summary>
    /// Thirty rows of 100 are 3000 high and the view shows 800, so 2200 units can scroll.
    /// VerticalPosition is a share of these: 1 is the top, 0 the bottom.
    /// </summary>
    [Fact]
    public void A_list_follows_the_finger_runs_on_yields_and_comes_back()
    {
        using var game = new GameHost();
        var (scroll, content) = NewScroll();
        content.Object.Add(new ColumnLayout());
        var rows = Enumerable.Range(0, 30).Select(i => content.Object.AddChild("Row" + i, new Image()).Sized(height: 100f)).ToList();
        Assert.Equal(1f, scroll.VerticalPosition);

        game.Drag("Row2", new Vector2(0f, 300f), seconds: 0.1f);
        var left = scroll.VerticalPosition;
        // A drag of 300 should move the list by about 300 / 2200. The bound asks for 280, which
        // leaves 20 units for the way the drag begins.
        Assert.True(left < 1f - 280f / 2200f);
        game.Run(2f);
        Assert.True(scroll.VerticalPosition < left - 0.02f); // it ran on

        // From the lower end there is nothing more to show, so pulling up by 600 opens a gap below
        // the last row.
        scroll.VerticalPosition = 0f;
        game.Press("Row29");
        Controls.Move(Controls.Mouse.Position + new Vector2(0f, 600f));
        game.Step();
        game.Step();
        // A row's position is its centre, so 50 less is its lower edge.
        var beyond = rows[29].Transform.Position.Y - 50f - 560f; // the viewport's lower edge
        // The gap is smaller than the 600 that the finger moved, because the list yields only in
        // part beyond its end.
        Assert.InRange(beyond, 50f, 400f);
        Controls.Lift();
        game.Run(2f);
        // Once the finger is gone, the last row settles on the viewport's edge again, to within
        // one unit.
        Assert.Equal(560f, rows[29].Transform.Position.Y - 50f, 1f);

        scroll.Reveal(rows[0].Box, room: 0f);
        Assert.Equal(1f, scroll.VerticalPosition, 0.001f);
        // One notch down moves the list by UnitsPerNotch out of the 2200 units, after a second for
        // the movement to finish.
        Controls.TurnWheel(new Vector2(0f, -1f));
        game.Run(1f);
        Assert.Equal(1f - ScrollView.UnitsPerNotch / 2200f, scroll.VerticalPosition, 0.001f);
    }

    /// <summary>
    /// A horizontal strip lies in a vertical list, and both could take a drag that starts on the
    /// strip. The direction of the drag and what is left to show decide between them.
    /// </summary>
    [Fact]
    public void Of_lists_in_lists_the_one_moves_that_has_more_to_show_that_way()
    {
        using var game = new GameHost();
        var (list, content) = NewScroll();
        content.Object.Add(new ColumnLayout());
        var strip = content.Object.AddChild("Strip", new Image()).Sized(height: 200f).Object;
        var offers = strip.AddChild("Offers", new RowLayout()).Sized(height: 200f).At(Spot.Left);
        var strips = strip.Add(new ScrollView { Content = offers.Box, Horizontal = true, Vertical = false });
        // Eight offers of 100 make 800 units, more than the 500 of the list's width, so the strip
        // can scroll sideways.
        for (var i = 0; i < 8; i++)
            offers.Object.AddChild("Offer", new Image()).Sized(100f, 200f);

        game.Drag("Strip", new Vector2(0f, 100f));
        Assert.Equal((1f, 0f), (list.VerticalPosition, strips.Position.X)); // all of the list is in sight
        // Now the content is 200 + 2000 = 2200 high, and 1400 of it lie outside the view.
        content.Object.AddChild("More", new Image()).Sized(height: 2000f);
        game.Drag("Strip", new Vector2(20f, 100f));
        Assert.Equal((true, 0f), (list.VerticalPosition < 1f, strips.Position.X));
        // The list runs on after the drag. Without this pause it could still be moving when its
        // position is set back to the top.
        game.Run(2f);
        list.VerticalPosition = 1f;
        game.Drag("Strip", new Vector2(-100f, 20f));
        Assert.Equal((1f, true), (list.VerticalPosition, strips.Position.X > 0f));
    }

    /// <summary>
    /// Ninety rows are 9000 high, so the flick doesn't bring the list to its end before the first
    /// tap can stop it. Each row counts its clicks in the same variable.
    /// </summary>
    [Fact]
    public void A_finger_that_stops_a_list_taps_nothing_on_it()
    {
        using var game = new GameHost();
        var (list, content) = NewScroll();
        content.Object.Add(new ColumnLayout());
        var taps = 0;
        for (var i = 0; i < 90; i++)
            content.Object.AddChild("Row" + i, new Image()).Sized(height: 100f).Object.Add(new Button()).OnClick.Add(() => taps++);

        game.Drag("Row3", new Vector2(0f, 300f), seconds: 0.1f);
        Tap();
        var stopped = list.VerticalPosition;
        game.Run(1f);
        Assert.Equal((0, stopped), (taps, list.VerticalPosition));
        // The list rests now, so the same tap counts as a click on the row under it.
        Tap();
        Assert.Equal(1, taps);

        // Touch and lift each get a step of their own, so the press shows in one frame and the
        // release in the next.
        void Tap()
        {
            Controls.Touch(new Vector2(540f, 960f));
            game.Step();
            Controls.Lift();
            game.Step();
        }
    }

    /// <summary>
    /// 2000 cards in 5 columns are 400 rows, 40,000 units high. Eight rows, or 40 cards, fill the
    /// view, and the upper bound of 50 leaves two rows to spare.
    /// </summary>
    [Fact]
    public void A_long_grid_keeps_few_cards_and_uses_them_again()
    {
        using var game = new GameHost();
        var (scroll, content) = NewScroll();
        var layout = content.Object.Add(new GridLayout { CellSize = new Vector2(100f), Columns = 5 });
        var grid = content.Object.Add(new VirtualGrid { Grid = layout });
        grid.Fill(2000, () => content.Object.AddChild("Card", new Label()), (card, index) => card.Text = $"{index}");
        Assert.Equal(40_000f, content.Height);
        Assert.InRange(content.Object.Children.Count, 40, 50);

        scroll.VerticalPosition = 1f - (24_000f / (40_000f - 800f)); // row 240 is the first
        game.Step();
        // Row 240 begins with card 1200, so 1202 is the third of five, in the middle at x = 540.
        // Its centre lies 50 below the view's upper edge: 1360 - 50 = 560 + 750.
        var shown = grid.CardAt<Label>(1202)!;
        Assert.Equal(("1202", new Vector3(540f, 560f + 750f, 0f)), (shown.Text, shown.Transform.Position));
        Assert.Null(grid.CardAt<Label>(7));
        grid.Refresh();
        Assert.Same(shown, grid.CardAt<Label>(1202)); // what its button has begun goes on in its place
        Assert.InRange(content.Object.Children.Count(card => card.Active), 40, 60);

        // A second fill replaces the count and the way cards are written. Just three children stay
        // active, though the first fill had needed 40 or more.
        grid.Fill(3, () => content.Object.AddChild("Card", new Label()), (card, index) => card.Text = $"new {index}");
        Assert.Equal("new 2", grid.CardAt<Label>(2)!.Text);
        Assert.Equal(3, content.Object.Children.Count(card => card.Active));
    }

    [Fact]
    public void What_is_typed_goes_into_the_field_and_steers_nothing()
    {
        using var game = new GameHost();
        var screen = NewScreen();
        var field = screen.AddChild("Name", new Image()).Sized(300f, 80f);
        field.Object.Add(new Mask());
        var input = field.Object.Add(new TextInput { Label = field.Object.AddChild("Text", new Label()), MaxLength = 12, Text = "Aldren" });
        var ended = new List<string>();
        input.OnEndEdit.Add(ended.Add);

        // The tap also selects the old text, so "Wyla" replaces "Aldren" instead of joining it. W
        // is held meanwhile and must not move the stick.
        game.Tap("Name");
        Controls.Press(Key.W);
        Controls.Type("Wyla");
        game.Step();
        Assert.Equal(("Wyla", Vector2.Zero), (input.Text, Controls.Stick));
        Controls.Release(Key.W);

        input.SelectAll();
        Controls.Type("Wyla");
        game.Step();
        Assert.False(field.Object.FindByName("Selection")!.Active);

        // The caret goes between "Wyl" and "a". With the eight characters the text has exactly the
        // 12 allowed, and one backspace has to take them out together.
        Strike(Key.Left);
        Controls.Type("👨‍👩‍👧"); // eight characters that the player sees as one
        game.Step();
        Strike(Key.Backspace);
        Assert.Equal("Wyla", input.Text);

        // Shift and Home select "Wyl", and X cuts it, leaving "a". Three pastes make 10
        // characters, the fourth has room for "Wy" alone, and the fifth adds nothing.
        Controls.Press(Key.LeftShift);
        Strike(Key.Home);
        Controls.Release(Key.LeftShift);
        Controls.Press(Key.LeftControl);
        Strike(Key.X);
        Strike(Key.V);
        Strike(Key.V);
        Strike(Key.V);
        Strike(Key.V);
        Strike(Key.V);
        Controls.Release(Key.LeftControl);
        Assert.Equal("WylWylWylWya", input.Text); // no longer than 12

        KeyLetters.Connect(() => "AZERTYUIOPQSDFGHJKLMÙWXCVBN;:!"); // a French keyboard
        Clipboard.Connect(() => null, _ => { }); // with a picture, or nothing
        // On this keyboard the key at Q writes A, so with Control it selects the whole text.
        // Pasting null then leaves both text and selection as they were.
        Controls.Press(Key.LeftControl);
        Strike(Key.Q);
        Strike(Key.V);
        Controls.Release(Key.LeftControl);
        Assert.Equal(("ZQSD", "WylWylWylWya"), (KeyLetters.On("WASD"), input.SelectedText));

        Controls.Press(Key.Escape);
        game.Step();
        Controls.Release(Key.Escape);
        game.Step();
        Assert.Equal(["WylWylWylWya"], ended);
        Assert.False(Controls.WasReleased(Key.Escape)); // or it would close the screen, too
        game.Step();
        Assert.False(Controls.IsTyping);

        // The step falls between press and release, so the field sees the key go down. A modifier
        // pressed before the call stays held throughout.
        void Strike(Key key)
        {
            Controls.Press(key);
            game.Step();
            Controls.Release(key);
        }
    }

    [Fact]
    public void Enter_goes_from_field_to_field_and_nobody_reads_the_secret()
    {
        using var game = new GameHost();
        var screen = NewScreen();
        // The password field is created first, so Enter can reach it from the name only through
        // Next, not through the order of creation.
        var password = NewField("Password");
        var name = NewField("Name");
        (name.Next, password.IsSecret) = (password, true);
        var entered = 0;
        password.OnEntered.Add(() => entered++);

        name.Activate();
        Write("Mira", Key.Enter);
        // This field has no Next, so Enter raises OnEntered. Its label shows a dot for each letter
        // while Text keeps the word.
        Write("blue", Key.Enter);
        Assert.Equal(("Mira", "blue", "••••", 1), (name.Text, password.Text, password.Label.Text, entered));

        // AddChild runs before the argument of Add is evaluated, so FindChild already finds the
        // new field.
        TextInput NewField(string field) => screen.AddChild(field, new Image()).Object
            .Add(new TextInput { Label = screen.FindChild(field)!.AddChild("Text", new Label()) });

        // The first step lets the focus arrive from the field before; text typed earlier could go
        // to the wrong one.
        void Write(string text, Key key)
        {
            game.Step();
            Controls.Type(text);
            game.Step();
            Controls.Press(key);
            game.Step();
            Controls.Release(key);
        }
    }

    [Fact]
    public void Thumb_and_keys_move_the_same_stick()
    {
        using var game = new GameHost();
        var heard = new List<string>();
        var stick = NewScreen().AddChild("Play", new Image { Color = Color.Clear }).Object.Add(new ScreenStick { Reach = 100f });
        stick.Object.Add(new Presses(heard));

        game.Press("Play");
        // 50 units to the right of the press are half of Reach, hence 0.5.
        Controls.Move(new Vector2(540f + 50f, 960f));
        game.Step();
        Assert.Equal(new Vector2(0.5f, 0f), stick.Value);
        Controls.Lift();
        game.Step();
        Assert.Equal(Vector2.Zero, stick.Value);

        Controls.Press(Key.Up);
        game.Step();
        Assert.Equal((Vector2.UnitY, true), (stick.Value, stick.IsHeld));
        var window = NewScreen().AddChild("Backdrop", new Backdrop()).Object;
        game.Step();
        Assert.False(stick.IsHeld);
        // Up is still held, so the stick is pressed anew as soon as nothing covers it.
        window.DestroyNow();
        game.Step();
        Controls.Release(Key.Up);
        game.Step();
        // The pairs come from the finger, from the key until the window covers the stick, and from
        // the same key after the window has gone.
        Assert.Equal(["down", "up", "down", "up", "down", "up"], heard);
    }

    [Fact]
    public void A_slider_and_a_toggle_tell_what_the_player_chose()
    {
        using var game = new GameHost();
        var screen = NewScreen();
        var slider = screen.AddChild("Volume", new Image()).Sized(400f, 40f).Object.Add(new Slider());
        var toggle = screen.AddChild("Music", new Image()).Sized(100f, 100f).At(Spot.Top).Object.Add(new Toggle());
        var heard = new List<object>();
        slider.OnChanged.Add(value => heard.Add(value));
        toggle.OnChanged.Add(isOn => heard.Add(isOn));

        // The press in the middle gives 0.5, and 100 of 400 units further gives 0.75. The drag is
        // short enough to report no value in between.
        game.Drag("Volume", new Vector2(100f, 0f), seconds: 0.01f);
        // A value set this way is not announced, so 0.2 is missing from what was heard.
        slider.SetQuietly(0.2f);
        game.Tap("Music");
        Assert.Equal([0.5f, 0.75f, true], heard);
    }

    private static SceneObject NewScreen() => new SceneObject("Screen").Add(new Canvas()).Object;

    /// <summary>800 units high in the middle of the screen.</summary>
    private static (ScrollView Scroll, Box Content) NewScroll()
    {
        var view = NewScreen().AddChild("List", new Image()).Sized(500f, 800f).Object;
        view.Add(new Mask());
        // The content gets no height here; the layout that a test adds makes it as high as its
        // children need.
        var content = view.AddChild("Content", new Box()).Sized(width: 500f).At(Spot.Top);
        return (view.Add(new ScrollView { Content = content }), content);
    }

    private sealed class Presses(List<string> heard) : Component
    {
        protected override void OnPointerDown(PointerEvent pointer) => heard.Add("down");
        protected override void OnPointerUp(PointerEvent pointer) => heard.Add("up");
    }
}
