using Raylib_cs;
using SkiaSharp;
using Velmoor.Engine.Drawing;

namespace Velmoor.Engine.Sprites;

/// <summary>One texture of the atlas, filled from above: each picture goes where it ends highest.</summary>
internal sealed unsafe class AtlasPage : IDisposable
{
    public const int Side = 2048;

    /// <summary>A spot that is plain white, as a share of the page.</summary>
    public static readonly Vector2 White = new(1.5f / Side);

    private const int Gap = 2; // neighbours must not shine through at the edges
    private const int Column = 8;
    private const int LeastTextureHeight = 256;

    private readonly SKBitmap _pixels = new(new SKImageInfo(Side, Side, SKColorType.Rgba8888, SKAlphaType.Premul), SKBitmapAllocFlags.ZeroPixels);
    private readonly SKCanvas _canvas;
    private readonly int[] _filled = new int[Side / Column]; // lines of each column
    private int _firstNew;
    private int _endOfNew;

    /// <summary>0 until the first upload.</summary>
    public uint Texture { get; private set; }

    /// <summary>Only the upper lines of the page, doubled as they fill: without a graphics card a whole one takes 0.1 s to make.</summary>
    public int TextureHeight { get; private set; }

    public AtlasPage()
    {
        _canvas = new SKCanvas(_pixels);
        Clear();
    }

    public void Dispose()
    {
        _canvas.Dispose();
        _pixels.Dispose();
        if (Texture != 0)
            Rlgl.UnloadTexture(Texture);
    }

    public void Clear()
    {
        _pixels.Erase(SKColors.Transparent, new SKRectI(0, 0, Side, _filled.Max())); // lines that were never touched take no memory and no time
        Array.Clear(_filled);
        TryAdd(3, 3, static canvas => canvas.Clear(SKColors.White), out _); // the plain white spot
    }

    public bool TryAdd(int width, int height, Action<SKCanvas> draw, out AtlasSprite sprite)
    {
        sprite = default;
        var columns = (width + Gap + Column - 1) / Column;
        var (column, top) = FindPlace(columns);
        if (top > Side - height)
            return false;

        _filled.AsSpan(column, columns).Fill(top + height + Gap);
        var left = column * Column;
        _canvas.Save();
        _canvas.ClipRect(new SKRect(left, top, left + width, top + height));
        _canvas.Translate(left, top);
        draw(_canvas);
        _canvas.Restore();
        _firstNew = Math.Min(_firstNew, top);
        _endOfNew = Math.Max(_endOfNew, Math.Min(top + height + Gap, Side));
        sprite = new AtlasSprite(this, left, top, width, height);
        return true;
    }

    /// <summary>Sends whole lines of pixels, which lie in one piece.</summary>
    public void Upload()
    {
        var pixels = (byte*)_pixels.GetPixels();
        if (_endOfNew > TextureHeight || (WorldCover.IsGroundInTheMaking && TextureHeight < Side))
            GrowTexture();
        if (_endOfNew > _firstNew)
        {
            var lines = pixels + _firstNew * _pixels.RowBytes;
            Rlgl.UpdateTexture(Texture, 0, _firstNew, Side, _endOfNew - _firstNew, PixelFormat.UncompressedR8G8B8A8, lines);
        }

        (_firstNew, _endOfNew) = (Side, 0);
    }

    private void GrowTexture()
    {
        if (Texture != 0)
            Rlgl.UnloadTexture(Texture);
        TextureHeight = WorldCover.IsGroundInTheMaking // the player waits anyway
            ? Side
            : Math.Max(LeastTextureHeight, (int)BitOperations.RoundUpToPowerOf2((uint)_endOfNew));
        Texture = Rlgl.LoadTexture(null, Side, TextureHeight, PixelFormat.UncompressedR8G8B8A8, 1);
        Rlgl.TextureParameters(Texture, Rlgl.TEXTURE_MIN_FILTER, Rlgl.TEXTURE_FILTER_LINEAR);
        Rlgl.TextureParameters(Texture, Rlgl.TEXTURE_MAG_FILTER, Rlgl.TEXTURE_FILTER_LINEAR);
        (_firstNew, _endOfNew) = (0, Math.Min(_filled.Max(), Side));
    }

    /// <summary>Where so many columns side by side are free from the highest line on.</summary>
    private (int First, int Top) FindPlace(int columns)
    {
        var best = (First: 0, Top: int.MaxValue);
        for (var first = 0; first + columns <= _filled.Length; first++)
        {
            var top = 0;
            foreach (var lines in _filled.AsSpan(first, columns))
                top = Math.Max(top, lines);
            if (top < best.Top)
                best = (first, top);
        }

        return best;
    }
}
