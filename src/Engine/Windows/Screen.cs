namespace Velmoor.Engine.Windows;

/// <summary>The size of the picture in pixels. A game without a window has the size that a phone would have.</summary>
public static class Screen
{
    [ThreadStatic] private static (int Width, int Height) _size;

    public static int Width => _size.Width == 0 ? 1080 : _size.Width;
    public static int Height => _size.Height == 0 ? 1920 : _size.Height;
    public static Vector2 Size => new(Width, Height);
    public static float Aspect => (float)Width / Height;

    public static void Resize(int width, int height)
    {
        _size = (width, height);
        Ui.Changes.MarkLayout();
    }
}
