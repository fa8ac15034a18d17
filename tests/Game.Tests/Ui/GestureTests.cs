/*
 * Plays presses and key strokes to the game and compares the calls that reach a controllable hero.
 * Start sets up camera, interface and hero, then registers the hero with InputManager. The hero
 * notes most calls as short words, and Heard joins them into one string, so a test checks choice
 * and order at once. Holding, MouseStill and MouseFree leave no word and are therefore missing
 * from the expected strings.
 */
using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui.Steering;

namespace Velmoor.Game.Tests.Ui;

public class GestureTests
{
    [Theory]
    [InlineData(0.15f, "down tap up")]
    [InlineData(0.25f, "down up")]
    [InlineData(0.4f, "down hold up")]
    public void A_press_is_a_tap_or_a_hold_by_its_length(float seconds, string expected)
    {
        using var game = Start(out var hero);
        game.Press("PlayArea");
        game.Run(seconds);
        Controls.Lift();
        game.Step();
        Assert.Equal(expected, hero.Heard);
    }

    [Fact]
    public void Thumb_and_keys_steer_alike()
    {
        using var game = Start(out var hero);
        game.Press("PlayArea");
        // Moving 300 to the right must arrive as <1, 0, 0>, just as W arrives as <0, 0, 1> below:
        // the hero gets a direction, not a distance.
        Controls.Move(Controls.Mouse.Position + new Vector2(300f, 0f));
        game.Run(0.6f);
        Controls.Lift();
        game.Run(0.5f);
        Assert.Equal("down start drag<1, 0, 0> end up", hero.Heard);

        hero.Calls.Clear();
        Controls.Press(Key.W);
        game.Run(0.6f);
        Controls.Release(Key.W);
        game.Run(0.5f);
        Assert.Equal("down start drag<0, 0, 1> end up", hero.Heard);
    }

    [Fact]
    public void Who_becomes_ready_during_a_press_hears_of_it_late_and_loses_it_with_the_window()
    {
        using var game = Start(out var hero);
        var manager = InputManager.Instance!;
        manager.SetControlReady(false);
        game.Press("PlayArea");
        game.Run(0.1f);
        Assert.Equal("", hero.Heard);
        manager.SetControlReady(true);
        game.Step();
        game.Run(0.2f);
        // Nothing lifts the press here. Losing the focus has to end it, so that the hero still
        // hears "up".
        game.Focus(false);
        Assert.Equal("down up", hero.Heard);
    }

    private static GameHost Start(out Hero hero)
    {
        var game = new GameHost();
        new SceneObject("Camera").Add<Camera>();
        game.Instantiate("GameUi");
        hero = new SceneObject("Hero").Add<Hero>();
        var manager = InputManager.Instance!;
        manager.SetIControllable(hero.Object);
        manager.SetControlReady(true);
        return game;
    }

    private sealed class Hero : Component, IControllable
    {
        public List<string> Calls { get; } = [];
        public string Heard => string.Join(' ', Calls);

        public void MouseDown(float time) => Calls.Add("down");
        public void HoldStart() => Calls.Add("hold");
        public void Holding() { }
        public void MouseStill() { }
        public void MouseUp() => Calls.Add("up");
        public void MouseFree() { }
        public void Tap() => Calls.Add("tap");
        public void DragStart(Vector3 direction) => Calls.Add("start");
        public void DragEnd(Vector3 direction) => Calls.Add("end");
        public void Swipe(Vector3 way) => Calls.Add("swipe");

        /// <summary>
        /// Equal directions in a row are noted once, so the length of a run does not change Heard.
        /// Calls[^1] throws on an empty list, so a drag that comes before any noted call fails the
        /// test.
        /// </summary>
        public void Dragging(Vector3 direction)
        {
            var call = "drag" + direction;
            if (Calls[^1] != call)
                Calls.Add(call);
        }
    }
}
