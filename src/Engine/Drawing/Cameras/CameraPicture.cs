using Velmoor.Engine.Ui;

namespace Velmoor.Engine.Drawing.Cameras;

/// <summary>
/// What a camera draws for the interface to show. Where nothing stands it is see-through. Its size gives its proportions: it is
/// drawn as finely as it shows.
/// </summary>
public sealed class CameraPicture(int width, int height)
{
    public int Width => width;
    public int Height => height;

    /// <summary>How many pixels of the screen it was last seen on; 0 before that, and so long it isn't drawn.</summary>
    internal float ShownWidth { get; set; }

    /// <summary>The texture on the graphics card, 0 before it was first drawn and after its camera has gone.</summary>
    internal uint TextureId
    {
        get;
        set
        {
            field = value;
            Changes.MarkLook();
        }
    }
}
