using Velmoor.Engine.Input;

namespace Velmoor.Engine.Tests.Input;

public class ControlsTests
{
    [Fact]
    public void A_press_is_seen_for_one_whole_frame_even_when_it_ends_before()
    {
        using var game = new GameHost();
        Controls.Press(Key.Escape);
        Controls.Release(Key.Escape);
        Controls.Type("a");
        Controls.Type("b");
        game.Step();
        Assert.True(Controls.WasPressed(Key.Escape) && Controls.WasReleased(Key.Escape));
        Assert.Equal("ab", Controls.TypedText);

        game.Step();
        Assert.False(Controls.WasPressed(Key.Escape) || Controls.WasReleased(Key.Escape) || Controls.IsHeld(Key.Escape));
        Assert.Equal("", Controls.TypedText);
    }

    [Fact]
    public void Keys_and_pad_move_one_stick_and_lost_attention_lets_go()
    {
        using var game = new GameHost();
        Controls.Press(Key.W);
        Controls.Press(Key.Right);
        Assert.Equal(new Vector2(0.7071f, 0.7071f), Controls.Stick, (expected, actual) => Vector2.Distance(expected, actual) < 0.001f);

        Controls.Press(Key.S);
        Controls.Press(Key.Left);
        Controls.MovePadStick(new Vector2(0f, 0.5f));
        Assert.Equal(new Vector2(0f, 0.5f), Controls.Stick);

        Controls.Touch(new Vector2(10f, 20f));
        Assert.Equal(1, Controls.TouchCount);
        game.Focus(false);
        game.Step();
        Assert.Equal((Vector2.Zero, 0, true), (Controls.Stick, Controls.TouchCount, Controls.Mouse.WasReleased()));
    }
}
