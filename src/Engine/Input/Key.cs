namespace Velmoor.Engine.Input;

/// <summary>A key by its place on an English keyboard. The numbers are those that the window reports.</summary>
public enum Key
{
    Space = 32,
    Apostrophe = 39, Comma = 44, Period = 46, Slash, Semicolon = 59, // on other keyboards they write letters
    Digit0 = 48, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9,
    A = 65, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,

    /// <summary>Also the back key.</summary>
    Escape = 256,
    Enter, Tab, Backspace, Insert, Delete, Right, Left, Down, Up, PageUp, PageDown, Home, End,
    F1 = 290, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    PadEnter = 335,
    LeftShift = 340, LeftControl, LeftAlt, LeftCommand, RightShift, RightControl, RightAlt, RightCommand,
}
