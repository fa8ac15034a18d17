using System.Globalization;
using Velmoor.Engine.Input;
using Velmoor.Engine.Scenes;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Timing;

namespace Velmoor.Engine.Ui;

/// <summary>
/// One line that the player writes. While it has the keys, they write and do nothing else in the game; Enter, Escape or
/// a touch elsewhere ends it.
/// </summary>
public class TextInput : Touchable
{
    [ThreadStatic] private static TextInput? _writing;

    private string _text = "";
    private int _caret;
    private int _anchor; // where the selection began
    private int _firstFrame;
    private Image? _caretLine;
    private Image? _selectionArea;

    public EventList<string> OnChanged { get; } = new();

    /// <summary>The player is done with it.</summary>
    public EventList<string> OnEndEdit { get; } = new();

    /// <summary>Enter has ended it, and there is no next one.</summary>
    public EventList OnEntered { get; } = new();

    /// <summary>Shows the text. Its parent is the window through which a long one is seen.</summary>
    public required Label Label { get; set; }

    public Color SelectionColor { get; set; } = Color.Hex(0x5FB3F2, 110);

    /// <summary>Seen while there is no text.</summary>
    public Label? Placeholder { get; set; }

    /// <summary>The most characters it takes; 0 for any number.</summary>
    public int MaxLength { get; set; }

    /// <summary>Shows dots, and lets nobody copy what is behind them.</summary>
    public bool IsSecret { get; set; }

    /// <summary>Takes the keys after Tab or Enter.</summary>
    public TextInput? Next { get; set; }

    public string Text
    {
        get => _text;
        set
        {
            value = Fitting(value);
            if (_text == value)
                return;
            _text = value;
            _caret = _anchor = Math.Min(_caret, value.Length);
            Redraw();
            if (IsCreated) // not while it is being written or copied
                OnChanged.Invoke(value);
        }
    }

    /// <summary>Whether what the player types goes here.</summary>
    public bool IsWriting => _writing == this;

    public string SelectedText => _text[Math.Min(_caret, _anchor)..Math.Max(_caret, _anchor)];

    /// <summary>Takes the keys, with all the text selected.</summary>
    public void Activate()
    {
        if (!IsInteractable || IsWriting)
            return;
        _writing?.EndEdit();
        _writing = this;
        _firstFrame = Time.Frame;
        Controls.IsTyping = true;
        SelectAll();
    }

    public void SelectAll() => Select(0, _text.Length);

    public void MoveToEnd() => Select(_text.Length, _text.Length);

    public void Select(int from, int to)
    {
        (_anchor, _caret) = (Math.Clamp(from, 0, _text.Length), Math.Clamp(to, 0, _text.Length));
        Redraw();
    }

    public void EndEdit()
    {
        if (!IsWriting)
            return;
        _writing = null;
        Controls.IsTyping = false;
        _anchor = _caret;
        Redraw();
        OnEndEdit.Invoke(_text);
    }

    protected override void OnActivated()
    {
        base.OnActivated();
        Label.Style = Label.Style with { RichText = false, Wrap = false };
        _selectionArea ??= Label.Object.AddChild("Selection", new Image { Color = SelectionColor, CatchesPointer = false });
        _caretLine ??= Label.Object.AddChild("Caret", new Image { Color = Label.Color, CatchesPointer = false });
        Redraw();
    }

    protected override void OnDeactivated()
    {
        EndEdit();
        base.OnDeactivated();
    }

    protected override void OnPointerDown(PointerEvent pointer)
    {
        base.OnPointerDown(pointer);
        if (pointer.Button != 0 || !IsInteractable)
            return;
        if (IsWriting)
            Select(IndexAt(pointer), IndexAt(pointer));
        else
            Activate();
    }

    protected override void OnDragMove(PointerEvent pointer)
    {
        if (IsWriting)
            Select(_anchor, IndexAt(pointer));
    }

    protected override void OnFrameUpdate()
    {
        if (!IsWriting || Time.Frame == _firstFrame) // the key that led here is not for this one
            return;
        if (IsTyped(Key.Tab) || IsTyped(Key.Enter) || IsTyped(Key.PadEnter))
        {
            GoOn();
            return;
        }

        if (!IsInteractable || Controls.TypingKey(Key.Escape).WasReleased || IsTouchedElsewhere())
        {
            EndEdit();
            return;
        }

        if (Controls.TypedText is { Length: > 0 } typed)
            Write(typed);
        if (Controls.TypingKey(Key.LeftControl).IsHeld || Controls.TypingKey(Key.RightControl).IsHeld || Controls.TypingKey(Key.LeftCommand).IsHeld)
            UseClipboard();
        else
            MoveOrErase();
    }

    private void GoOn()
    {
        EndEdit();
        if (Next is not null)
            Next.Activate();
        else if (!IsTyped(Key.Tab))
            OnEntered.Invoke();
    }

    private static bool IsTyped(Key key) => Controls.TypingKey(key).WasRepeated;

    private static bool IsLetterTyped(char letter) => IsTyped(KeyLetters.Find(letter));

    private bool IsTouchedElsewhere() => Controls.Mouse.WasPressed() && !Box.Contains(Controls.Mouse.Position);

    private void UseClipboard()
    {
        if (IsLetterTyped('A'))
            SelectAll();
        if (IsLetterTyped('V') && Clipboard.Text is { Length: > 0 } copied)
            Write(copied);
        if (IsSecret || SelectedText.Length == 0 || !(IsLetterTyped('C') || IsLetterTyped('X')))
            return;
        Clipboard.Text = SelectedText;
        if (IsLetterTyped('X'))
            Write("");
    }

    private void MoveOrErase()
    {
        var isSelecting = Controls.TypingKey(Key.LeftShift).IsHeld || Controls.TypingKey(Key.RightShift).IsHeld;
        var hasSelection = _caret != _anchor;
        if (IsTyped(Key.Left))
            MoveTo(hasSelection && !isSelecting ? Math.Min(_caret, _anchor) : Before(_caret));
        if (IsTyped(Key.Right))
            MoveTo(hasSelection && !isSelecting ? Math.Max(_caret, _anchor) : After(_caret));
        if (IsTyped(Key.Home) || IsTyped(Key.Up))
            MoveTo(0);
        if (IsTyped(Key.End) || IsTyped(Key.Down))
            MoveTo(_text.Length);
        if (IsTyped(Key.Backspace))
            Erase(Before(_caret));
        if (IsTyped(Key.Delete))
            Erase(After(_caret));

        void MoveTo(int index) => Select(isSelecting ? _anchor : index, index);

        void Erase(int other)
        {
            if (!hasSelection)
                _anchor = other;
            Write("");
        }
    }

    /// <summary>Puts a text in the place of the selection.</summary>
    private void Write(string typed)
    {
        var (from, to) = (Math.Min(_caret, _anchor), Math.Max(_caret, _anchor));
        var rest = _text.Length - (to - from);
        typed = string.Concat(typed.Where(character => !char.IsControl(character)));
        if (MaxLength > 0 && typed.Length > MaxLength - rest)
            typed = Cut(typed, Math.Max(0, MaxLength - rest));
        var text = _text[..from] + typed + _text[to..];
        _caret = _anchor = from + typed.Length;
        var isChanged = text != _text;
        _text = text;
        Redraw(); // also for the same text: its selection is gone
        if (isChanged)
            OnChanged.Invoke(text);
    }

    private string Fitting(string text) => MaxLength > 0 && text.Length > MaxLength ? Cut(text, MaxLength) : text;

    /// <summary>Never in the middle of what the player sees as one character.</summary>
    private static string Cut(string text, int length)
    {
        var end = 0;
        while (end < text.Length && end + StringInfo.GetNextTextElementLength(text, end) is var next && next <= length)
            end = next;
        return text[..end];
    }

    private int After(int index) => index < _text.Length ? index + StringInfo.GetNextTextElementLength(_text, index) : index;

    private int Before(int index)
    {
        var at = 0;
        while (After(at) < index)
            at = After(at);
        return index == 0 ? 0 : at;
    }

    private int IndexAt(PointerEvent pointer)
    {
        var rect = Label.Box.Rect;
        return Label.Layout.IndexAt(new Vector2(Label.Box.FromWindow(pointer.Position).X - rect.X, 0f));
    }

    /// <summary>Shows text, caret and selection, moved so far that the caret is in sight.</summary>
    private void Redraw()
    {
        Label.Text = IsSecret ? new string('•', _text.Length) : _text;
        Placeholder?.Object.Active = _text.Length == 0;
        _caretLine?.Object.Active = IsWriting;
        _selectionArea?.Object.Active = IsWriting && _caret != _anchor;
        if (!IsWriting)
        {
            Shift(0f);
            return;
        }

        var (caret, anchor) = (Label.Layout.CaretAt(_caret), Label.Layout.CaretAt(_anchor));
        var window = Label.Box.Above!.Width;
        var shift = Label.Box.AnchoredPosition.X;
        Shift(caret.X + shift > window ? window - caret.X - 2f : caret.X + shift < 0f ? -caret.X : shift);
        Put(_caretLine!.Box, MathF.Max(caret.X - 1.5f, -Label.Box.AnchoredPosition.X), 3f); // half of it would be cut off before the first letter
        Put(_selectionArea!.Box, MathF.Min(caret.X, anchor.X), MathF.Abs(caret.X - anchor.X));

        void Shift(float x) => Label.Box.AnchoredPosition = new Vector2(x, 0f);

        void Put(Box box, float x, float width)
        {
            (box.AnchorMin, box.AnchorMax, box.Pivot) = (Vector2.Zero, Vector2.UnitY, Vector2.Zero);
            box.SizeDelta = new Vector2(width, 0f);
            box.AnchoredPosition = new Vector2(x, 0f);
        }
    }
}
