namespace Velmoor.Engine.Windows;

/// <summary>The size of the picture in pixels. A game without a window has the size that a phone would have.</summary>
public static class Screen
{
    [ThreadStatic] private static (int Width, int Height) _size;
    [ThreadStatic] private static float _renderScale;

    public static int Width => _size.Width == 0 ? 1080 : _size.Width;
    public static int Height => _size.Height == 0 ? 1920 : _size.Height;
    public static Vector2 Size => new(Width, Height);
    public static float Aspect => (float)Width / Height;

    /// <summary>Whether the game has the whole display.</summary>
    [field: ThreadStatic]
    public static bool IsFull { get; internal set; }

    /// <summary>
    /// How finely the world behind the interface is drawn, 0.5 to 1.5: below 1 with fewer pixels than the window has, for
    /// speed, above 1 with more, for smooth edges.
    /// </summary>
    public static float RenderScale
    {
        get => _renderScale == 0f ? 1f : _renderScale;
        set => _renderScale = Math.Clamp(value, 0.5f, 1.5f);
    }

    public static void Resize(int width, int height)
    {
        _size = (width, height);
        Ui.Changes.MarkLayout();
    }
}
