using Raylib_cs;

namespace Velmoor.Engine.Drawing.Gpu;

/// <summary>Where a picture goes: the window, or a texture that the interface shows.</summary>
internal sealed class RenderTarget : IDisposable
{
    private RenderTexture2D _texture;

    /// <summary>The window itself.</summary>
    public RenderTarget() { }

    public RenderTarget(int width, int height)
    {
        (Width, Height) = (width, height);
        _texture = Raylib.LoadRenderTexture(width, height);
        Raylib.SetTextureFilter(_texture.Texture, TextureFilter.Bilinear);
    }

    public int Width { get; set; }
    public int Height { get; set; }

    /// <summary>Null colour leaves it see-through.</summary>
    public Color? Background { get; set; }

    public RenderTexture2D Pixels => _texture;
    public Texture2D Texture => _texture.Texture;

    public void Begin()
    {
        if (_texture.Id != 0)
            Rlgl.EnableFramebuffer(_texture.Id);
        else
            Rlgl.DisableFramebuffer();
        Rlgl.Viewport(0, 0, Width, Height);
        if (Background is { } colour)
            Rlgl.ClearColor(colour.R, colour.G, colour.B, 255);
        else
            Rlgl.ClearColor(0, 0, 0, 0);
    }

    public void End()
    {
        if (_texture.Id != 0)
            Rlgl.DisableFramebuffer();
    }

    /// <summary>Stretches what was drawn over the whole of the window or the texture that is bound.</summary>
    public void Show(int width, int height, float cover = 1f)
    {
        Rlgl.Viewport(0, 0, width, height);
        var upright = new Rectangle(0f, 0f, Width, -Height); // the card counts its rows from below
        var tint = new Raylib_cs.Color(255, 255, 255, (int)(cover * 255f));
        if (cover >= 1f)
            Rlgl.DisableColorBlend();
        Raylib.DrawTexturePro(Texture, upright, new Rectangle(0f, 0f, width, height), Vector2.Zero, 0f, tint);
        Rlgl.DrawRenderBatchActive();
        Rlgl.EnableColorBlend();
    }

    public void Dispose()
    {
        if (_texture.Id != 0)
            Raylib.UnloadRenderTexture(_texture);
    }
}
