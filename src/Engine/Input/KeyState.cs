namespace Velmoor.Engine.Input;

/// <summary>A key or button. It is pressed and released between frames, for the whole next frame to see.</summary>
internal struct KeyState
{
    private int _pressFrame;
    private int _repeatFrame;
    private int _releaseFrame;

    public bool IsHeld { get; private set; }
    public readonly bool WasPressed => _pressFrame == GameHost.Current.Clock.Frame;
    public readonly bool WasRepeated => _repeatFrame == GameHost.Current.Clock.Frame;
    public readonly bool WasReleased => _releaseFrame == GameHost.Current.Clock.Frame;

    private static int NextFrame => GameHost.Current.Clock.Frame + 1;

    /// <summary>Pressing what is held already is the repeat of a held key.</summary>
    public void Press()
    {
        _repeatFrame = NextFrame;
        if (!IsHeld)
            _pressFrame = NextFrame;
        IsHeld = true;
    }

    public void Release()
    {
        if (IsHeld)
            _releaseFrame = NextFrame;
        IsHeld = false;
    }
}
