using Raylib_cs;
using Velmoor.Engine.Input;

namespace Velmoor.Engine.Windows;

/// <summary>Reports what the player does at the window's keyboard, mouse and pad.</summary>
internal sealed class WindowControls
{
    private const float PadDeadZone = 0.15f;

    private static readonly Key[] Keys = Enum.GetValues<Key>();

    private readonly MouseButtons _buttons = new();
    private Vector2 _mouse;
    private bool _hadPad;

    public bool HasFocus { get; private set; } // a window may open behind others, which is no loss
    public bool IsMinimised { get; private set; }

    /// <summary>Whether the player looks at the window.</summary>
    public void ReadAttention(GameHost game)
    {
        bool hasFocus = Raylib.IsWindowFocused();
        bool isMinimised = Raylib.IsWindowMinimized();
        if (hasFocus != HasFocus)
            game.Focus(HasFocus = hasFocus);
        if (isMinimised != IsMinimised)
            game.Pause(IsMinimised = isMinimised);
    }

    public void Read()
    {
        ReadKeys();
        ReadMouse();
        ReadPad();
    }

    private static void ReadKeys()
    {
        foreach (var key in Keys)
        {
            var code = (KeyboardKey)key;
            if (Raylib.IsKeyPressed(code) || Raylib.IsKeyPressedRepeat(code))
                Controls.Press(key);
            if (Raylib.IsKeyReleased(code)) // also right after a repeat, in the same frame
                Controls.Release(key);
        }

        for (var tapped = Raylib.GetKeyPressed(); tapped != 0; tapped = Raylib.GetKeyPressed())
        {
            if ((Key)tapped == Key.F11)
            {
                Raylib.ToggleBorderlessWindowed();
                Screen.IsFull = Raylib.IsWindowState(ConfigFlags.BorderlessWindowMode);
            }

            if (Raylib.IsKeyDown((KeyboardKey)tapped) || !Keys.Contains((Key)tapped))
                continue;
            Controls.Press((Key)tapped); // down and up again since the last frame
            Controls.Release((Key)tapped);
        }

        for (var typed = Raylib.GetCharPressed(); typed != 0; typed = Raylib.GetCharPressed())
            Controls.Type(char.ConvertFromUtf32(typed));
    }

    private void ReadMouse()
    {
        if (_buttons.TryTake(out var change)) // one a frame, so that even the shortest click is seen pressed
        {
            Controls.Move(_mouse = ToPixels(change.Position));
            if (change.IsDown)
                Controls.Touch(_mouse, button: change.Button);
            else
                Controls.Lift(button: change.Button);
        }
        else if (ToPixels(Raylib.GetMousePosition()) is var place && place != _mouse) // at rest it leaves the test player's finger alone
        {
            Controls.Move(_mouse = place);
        }

        var wheel = Raylib.GetMouseWheelMoveV();
        if (wheel != Vector2.Zero)
            Controls.TurnWheel(wheel);
    }

    private static Vector2 ToPixels(Vector2 point)
    {
        var pixel = point * Screen.Size / new Vector2(Raylib.GetScreenWidth(), Raylib.GetScreenHeight());
        return pixel with { Y = Screen.Height - pixel.Y };
    }

    private void ReadPad()
    {
        var (strength, seconds) = Rumble.Pending;
        Rumble.Pending = default;
        bool hasPad = HasFocus && Raylib.IsGamepadAvailable(0); // it is heard behind another game too
        if (_hadPad && !hasPad)
            Controls.ReleaseAll(); // unplugged: the hero would run on
        _hadPad = hasPad;
        if (!hasPad)
            return;
        if (strength > 0f)
            Raylib.SetGamepadVibration(0, strength, strength, seconds);
        var stick = new Vector2(
            Raylib.GetGamepadAxisMovement(0, GamepadAxis.LeftX),
            -Raylib.GetGamepadAxisMovement(0, GamepadAxis.LeftY));
        Controls.MovePadStick(stick.Length() < PadDeadZone ? Vector2.Zero : stick);
        ReadPadButton(GamepadButton.RightFaceDown, Key.Enter); // A
        ReadPadButton(GamepadButton.RightFaceRight, Key.Escape); // B, for a lesson may end in a screen
    }

    private static void ReadPadButton(GamepadButton button, Key key)
    {
        if (Raylib.IsGamepadButtonPressed(0, button))
            Controls.Press(key);
        if (Raylib.IsGamepadButtonReleased(0, button))
            Controls.Release(key);
    }
}
