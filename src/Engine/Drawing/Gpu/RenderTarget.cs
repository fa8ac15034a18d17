using Raylib_cs;

namespace Velmoor.Engine.Drawing.Gpu;

/// <summary>A texture that a picture goes to.</summary>
internal sealed class RenderTarget : IDisposable
{
    private readonly RenderTexture2D _texture;

    public RenderTarget(int width, int height)
    {
        (Width, Height) = (width, height);
        _texture = Raylib.LoadRenderTexture(width, height);
        Raylib.SetTextureFilter(_texture.Texture, TextureFilter.Bilinear);
    }

    public int Width { get; }
    public int Height { get; }

    /// <summary>Null colour leaves it see-through.</summary>
    public Color? Background { get; set; }

    public RenderTexture2D Pixels => _texture;
    public Texture2D Texture => _texture.Texture;

    public void Begin()
    {
        Rlgl.EnableFramebuffer(_texture.Id);
        Rlgl.Viewport(0, 0, Width, Height);
        if (Background is { } colour)
            Rlgl.ClearColor(colour.R, colour.G, colour.B, 255);
        else
            Rlgl.ClearColor(0, 0, 0, 0);
    }

    public void End() => Rlgl.DisableFramebuffer();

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

    public void Dispose() => Raylib.UnloadRenderTexture(_texture);
}
