namespace Velmoor.Engine.Input;

/// <summary>A finger on the screen. Finger 0 is the mouse, which has a place also while it presses nothing.</summary>
public sealed class Finger
{
    private readonly KeyState[] _buttons = new KeyState[3];

    internal Finger(int id) => Id = id;

    public int Id { get; }

    /// <summary>In pixels from the lower left corner of the window.</summary>
    public Vector2 Position { get; private set; }

    /// <summary>Whether it can lie over something: the mouse always once it has moved, a finger while it touches.</summary>
    internal bool IsThere => Id == 0 ? Position != default : IsHeld();

    /// <param name="button">0 left, 1 right, 2 middle; a real finger has only button 0.</param>
    public bool IsHeld(int button = 0) => _buttons[button].IsHeld;

    public bool WasPressed(int button = 0) => _buttons[button].WasPressed;
    public bool WasReleased(int button = 0) => _buttons[button].WasReleased;

    /// <summary>Let go because the game lost the player's attention: nothing was meant by it.</summary>
    internal bool WasLost { get; private set; }

    internal void Move(Vector2 position) => Position = position;

    internal void Press(int button) => _buttons[button].Press();

    internal void Release(int button, bool isLost = false)
    {
        WasLost = isLost;
        _buttons[button].Release();
    }
}
