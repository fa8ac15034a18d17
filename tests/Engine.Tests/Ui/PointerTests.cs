using Velmoor.Engine.Input;
using Velmoor.Engine.Scenes;
using Velmoor.Engine.Ui;

namespace Velmoor.Engine.Tests.Ui;

public class PointerTests
{
    private readonly List<string> _heard = [];

    [Fact]
    public void A_tap_bubbles_to_its_button_unless_something_lies_above()
    {
        using var game = new GameHost();
        var screen = NewScreen(0);
        var button = AddButton(screen, "Wish");
        game.Tap("Wish/Icon");
        game.Tap("Screen/Wish");
        Assert.Equal(["Wish", "Wish"], _heard);

        var shade = NewScreen(1).AddChild("Shade", new Image());
        var failure = Assert.Throws<InvalidOperationException>(() => game.Tap("Wish"));
        Assert.Contains("Screen/Shade lies over Screen/Wish", failure.Message);

        shade.Object.Add(new CanvasGroup { BlocksPointer = false });
        game.Tap("Wish");
        screen.Add(new CanvasGroup { Interactable = false });
        game.Tap("Wish"); // it is met, but does not react
        Assert.Equal(3, _heard.Count);
        Assert.Equal(TouchState.Disabled, button.State);
    }

    [Fact]
    public void A_press_that_leaves_or_becomes_the_drag_of_a_list_is_no_click()
    {
        using var game = new GameHost();
        var list = NewScreen(0).AddChild("List", new Image()).Object.Add(new Listener(_heard));
        var button = AddButton(list.Object, "Card");
        game.Press("Card");
        Assert.Equal(TouchState.Pressed, button.State);
        Controls.Move(new Vector2(545f, 965f)); // a thumb is never still
        game.Step();
        Controls.Lift();
        game.Step();
        Assert.Equal(["Card"], _heard);

        game.Press("Card");
        game.Focus(false); // the player looks elsewhere, and means nothing by letting go
        game.Step();
        Assert.Equal(["Card"], _heard);

        _heard.Clear();
        game.Drag("Card", new Vector2(0f, 40f), seconds: 0.05f);
        Assert.Equal(["begin", "move", "move", "end"], _heard);
        Assert.NotEqual(TouchState.Pressed, button.State);
    }

    [Fact]
    public void A_card_may_vanish_in_its_own_click()
    {
        using var game = new GameHost();
        var screen = NewScreen(0);
        var card = AddButton(screen, "Card");
        card.OnClick.Add(screen.DestroyChildren);
        card.OnClick.Add(() => AddButton(screen, "Next"));
        game.Tap("Card");
        game.Tap("Next");
        Assert.Equal(["Card", "Next"], _heard);
    }

    [Theory]
    [InlineData(0.1f, 0f, 1)]
    [InlineData(0.6f, 0f, 2)] // time enough to read
    [InlineData(0.35f, 0f, 1)]
    [InlineData(0.35f, 80f, 2)] // aimed at something else
    public void The_second_half_of_a_double_click_is_not_for_the_window_that_the_first_has_opened(float seconds, float aside, int clicks)
    {
        using var game = new GameHost();
        AddButton(NewScreen(0), "Buy").OnClick.Add(() => AddButton(NewScreen(1), "Sure"));
        game.Tap("Buy");
        game.Run(seconds);
        Controls.Touch(Controls.Mouse.Position + new Vector2(aside, 0f));
        game.Step();
        Controls.Lift();
        game.Step();
        Assert.Equal(clicks, _heard.Count);
    }

    [Theory]
    [InlineData(-0.1f, 0)]
    [InlineData(0f, 0)]
    [InlineData(0.2f, 0)]
    [InlineData(0.4f, 1)]
    public void A_press_is_not_for_the_button_that_comes_up_by_itself_just_then(float secondsAfter, int clicks)
    {
        using var game = new GameHost();
        var place = new Vector2(540f, 960f);
        var screen = NewScreen(0);
        game.Run(1f);
        if (secondsAfter < 0f)
            Press();
        AddButton(screen, "Pay");
        game.Run(MathF.Abs(secondsAfter));
        if (secondsAfter >= 0f)
            Press();
        Controls.Lift();
        game.Step();
        Assert.Equal(clicks, _heard.Count);

        void Press()
        {
            Controls.Touch(place);
            game.Step();
        }
    }

    [Fact]
    public void Fast_clicks_on_one_button_all_count_unless_it_takes_no_double_clicks()
    {
        using var game = new GameHost();
        var button = AddButton(NewScreen(0), "Upgrade");
        game.Run(1f);
        game.DoubleTap("Upgrade");
        Assert.Equal(2, _heard.Count);

        button.TakesDoubleClicks = false;
        game.DoubleTap("Upgrade");
        Assert.Equal(3, _heard.Count);
    }

    [Fact]
    public void Whoever_slips_on_a_card_and_drags_its_list_may_tap_again_at_once()
    {
        using var game = new GameHost();
        var list = NewScreen(0).AddChild("List", new Image()).Object.Add(new Listener([]));
        AddButton(list.Object, "Card").TakesDoubleClicks = false;
        game.Run(1f);

        game.Drag("Card", new Vector2(0f, 20f), seconds: 0.05f);
        Controls.Touch(Controls.Mouse.Position);
        game.Step();
        Controls.Lift();
        game.Step();

        Assert.Equal(["Card"], _heard);
    }

    private static SceneObject NewScreen(int order) => new SceneObject("Screen").Add(new Canvas { Order = order }).Object;

    private Button AddButton(SceneObject parent, string name)
    {
        var button = parent.AddChild(name, new Image()).Sized(200f, 100f).Object.Add(new Button());
        button.Object.AddChild("Icon", new Image()).Sized(40f, 40f);
        button.OnClick.Add(() => _heard.Add(name));
        return button;
    }

    private sealed class Listener(List<string> heard) : Component
    {
        protected override void OnDragBegin(PointerEvent pointer) => heard.Add("begin");
        protected override void OnDragMove(PointerEvent pointer) => heard.Add("move");
        protected override void OnDragEnd(PointerEvent pointer) => heard.Add("end");
    }
}
