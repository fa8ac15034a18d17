using Velmoor.Engine.Timing;

namespace Velmoor.Engine.Input;

/// <summary>
/// What the player's hands do in this frame: fingers, keys, the stick, typed text. The lower methods report it
/// between two frames; the window calls them, and so does a test that plays.
/// </summary>
public static class Controls
{
    private const int AllKeys = 512;

    [ThreadStatic] private static InputState? _state;

    /// <summary>Finger 0, the mouse, is always there; others from their first touch on.</summary>
    public static IReadOnlyList<Finger> Fingers => State.Fingers;

    public static Finger Mouse => State.Fingers[0];

    /// <summary>How many fingers touch the screen; the left mouse button counts as one.</summary>
    public static int TouchCount
    {
        get
        {
            var count = 0;
            foreach (var finger in State.Fingers)
                count += finger.IsHeld() ? 1 : 0;
            return count;
        }
    }

    /// <summary>For how long the player has touched nothing, in seconds.</summary>
    internal static float RestingSeconds => TouchCount > 0 || Stick != Vector2.Zero ? 0f : Time.RealNow - State.LastUse;

    /// <summary>Whether the player has turned to another window.</summary>
    public static bool IsPlayerAway { get => State.IsPlayerAway; internal set => State.IsPlayerAway = value; }

    /// <summary>Where arrow keys, WASD or the pad's stick point: x right, y up, at most 1 long.</summary>
    public static Vector2 Stick
    {
        get
        {
            var keys = new Vector2(
                Held(Key.Right, Key.D) - Held(Key.Left, Key.A),
                Held(Key.Up, Key.W) - Held(Key.Down, Key.S));
            var both = keys + State.PadStick;
            return both.LengthSquared() > 1f ? both.Normalized() : both;
        }
    }

    /// <summary>Whether Enter, Space or the pad's A went down in this frame.</summary>
    public static bool WasConfirmPressed => WasPressed(Key.Enter) || WasPressed(Key.PadEnter) || WasPressed(Key.Space);

    public static bool IsConfirmHeld => IsHeld(Key.Enter) || IsHeld(Key.PadEnter) || IsHeld(Key.Space);

    /// <summary>How far the wheel was turned, up and to the right above 0, in notches.</summary>
    public static Vector2 Scroll => State.ScrollFrame == Frame ? State.Scroll : Vector2.Zero;

    /// <summary>The characters that the keys of this frame have written.</summary>
    public static string TypedText => State.TextFrame == Frame ? State.Text : "";

    /// <summary>While a text is written, keys write: for the rest of the game they are not pressed.</summary>
    public static bool IsTyping
    {
        get => State.IsTyping || State.LastTypingFrame == Frame;
        internal set
        {
            State.IsTyping = value;
            State.LastTypingFrame = Frame;
        }
    }

    private static InputState State => _state ??= new InputState();
    private static int Frame => GameHost.Current.Clock.Frame;

    public static bool IsHeld(Key key) => !IsTyping && State.Keys[(int)key].IsHeld;
    public static bool WasPressed(Key key) => !IsTyping && State.Keys[(int)key].WasPressed;
    public static bool WasReleased(Key key) => !IsTyping && State.Keys[(int)key].WasReleased;

    /// <summary>Holds a key down until <see cref="Release(Key)"/>.</summary>
    public static void Press(Key key) => Use().Keys[(int)key].Press();

    public static void Release(Key key) => Use().Keys[(int)key].Release();

    /// <param name="position">In pixels from the lower left corner of the window.</param>
    public static void Touch(Vector2 position, int finger = 0, int button = 0)
    {
        Move(position, finger);
        Use().Find(finger).Press(button);
    }

    public static void Move(Vector2 position, int finger = 0) => Use().Find(finger).Move(position);
    public static void Lift(int finger = 0, int button = 0) => Use().Find(finger).Release(button);

    public static void MovePadStick(Vector2 stick)
    {
        if (stick != State.PadStick) // a pad tells it in each frame
            Use().PadStick = stick;
    }

    public static void TurnWheel(Vector2 notches)
    {
        Use().Scroll = State.ScrollFrame == Frame + 1 ? State.Scroll + notches : notches;
        State.ScrollFrame = Frame + 1;
    }

    public static void Type(string text)
    {
        Use().Text = State.TextFrame == Frame + 1 ? State.Text + text : text;
        State.TextFrame = Frame + 1;
    }

    /// <summary>Lets go of everything, as when the window loses the player's attention.</summary>
    public static void ReleaseAll()
    {
        foreach (ref var key in State.Keys.AsSpan())
            key.Release();
        foreach (var finger in State.Fingers)
        {
            for (var button = 0; button < 3; button++)
                finger.Release(button, isLost: true);
        }

        MovePadStick(Vector2.Zero);
    }

    /// <summary>The player is here, also without having touched anything yet.</summary>
    internal static void NotePresence() => State.LastUse = Time.RealNow;

    /// <summary>A key as a text field sees it: also while <see cref="IsTyping"/> hides it from the game.</summary>
    internal static KeyState TypingKey(Key key) => State.Keys[(int)key];

    /// <summary>The state, for what the player does to it.</summary>
    private static InputState Use()
    {
        NotePresence();
        return State;
    }

    private static int Held(Key one, Key other) => IsHeld(one) || IsHeld(other) ? 1 : 0;

    private sealed class InputState
    {
        public KeyState[] Keys { get; } = new KeyState[AllKeys];
        public List<Finger> Fingers { get; } = [new Finger(0)];
        public float LastUse { get; set; }
        public bool IsPlayerAway { get; set; }
        public Vector2 PadStick { get; set; }
        public Vector2 Scroll { get; set; }
        public int ScrollFrame { get; set; }
        public string Text { get; set; } = "";
        public int TextFrame { get; set; }
        public bool IsTyping { get; set; }
        public int LastTypingFrame { get; set; } = -1;

        public Finger Find(int id)
        {
            foreach (var finger in Fingers)
            {
                if (finger.Id == id)
                    return finger;
            }

            Fingers.Add(new Finger(id));
            return Fingers[^1];
        }
    }
}
