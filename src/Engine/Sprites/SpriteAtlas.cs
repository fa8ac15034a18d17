using Raylib_cs;
using SkiaSharp;
using Velmoor.Engine.Assets;
using Velmoor.Engine.Drawing.Gpu;
using Velmoor.Engine.Text;

namespace Velmoor.Engine.Sprites;

/// <summary>
/// All that the interface shows, as pixels in a few shared textures: glyphs, icons, panels. Each is made when it is first
/// drawn at a size, so everything is sharp, and a whole screen is one draw call.
/// </summary>
internal sealed class SpriteAtlas(PortraitStudio portraits) : IDisposable
{
    /// <summary>Beyond that nobody uses most of what is in there.</summary>
    private const int MostPages = 4;

    private const int HoleSteps = 16;

    private readonly List<AtlasPage> _pages = [new()];
    private readonly Dictionary<GlyphKey, AtlasSprite> _glyphs = [];
    private readonly Dictionary<(string, int), AtlasSprite> _icons = [];
    private readonly Dictionary<PanelKey, AtlasSprite> _panels = [];
    private readonly Dictionary<int, AtlasSprite> _holes = [];
    private readonly Dictionary<FileSprite, AtlasSprite> _files = [];
    private readonly Dictionary<FontFace, SKFont> _fonts = [];
    private AtlasSprite? _smallGlow;
    private AtlasSprite? _largeGlow;

    /// <summary>The first page's plain white spot stands for "no mask".</summary>
    public AtlasPage FirstPage => _pages[0];

    public void Dispose()
    {
        Clear();
        _pages[0].Dispose();
        foreach (var font in _fonts.Values)
            font.Dispose();
    }

    /// <summary>Starts afresh when too much has gathered, between two pictures, when nobody holds a place in it.</summary>
    public void Tidy()
    {
        if (_pages.Count > MostPages)
            Clear();
    }

    /// <summary>Sends what is new to the graphics card.</summary>
    public void Upload()
    {
        foreach (var page in _pages)
            page.Upload();
    }

    /// <summary>A letter in white; with a border only that, so that it can have a colour of its own.</summary>
    public AtlasSprite Glyph(FontFace face, ushort glyph, float pixels, int quarter, float border)
    {
        var key = new GlyphKey(face, glyph, (short)MathF.Round(pixels * 4f), (byte)quarter, (byte)MathF.Round(border * 8f));
        if (!_glyphs.TryGetValue(key, out var sprite))
            _glyphs[key] = sprite = DrawGlyph(key);
        return sprite;
    }

    /// <summary>An icon as wide as it shows on the screen.</summary>
    public AtlasSprite Icon(string name, float pixels)
    {
        var key = (name, Math.Clamp((int)MathF.Round(pixels), 1, 1024));
        if (!_icons.TryGetValue(key, out var sprite))
            _icons[key] = sprite = DrawIcon(name, key.Item2);
        return sprite;
    }

    /// <summary>A round rectangle, its rim or its shadow, all sizes in pixels.</summary>
    public AtlasSprite Panel(float radius, float line, float blur)
    {
        var key = new PanelKey((short)MathF.Round(radius * 4f), (short)MathF.Round(line * 8f), (short)MathF.Round(blur * 4f));
        if (!_panels.TryGetValue(key, out var sprite))
            _panels[key] = sprite = DrawPanel(key.Radius / 4f, key.Line / 8f, key.Blur / 4f);
        return sprite;
    }

    /// <summary>White in the middle, fading out. So soft that two sizes do for all.</summary>
    public AtlasSprite Glow(float pixels) => pixels > 64f ? _largeGlow ??= DrawGlow(128) : _smallGlow ??= DrawGlow(32);

    /// <param name="clearShare">The part of the radius in which nothing is seen.</param>
    public AtlasSprite Hole(float clearShare)
    {
        var step = Math.Clamp((int)(clearShare * HoleSteps), 0, HoleSteps - 1);
        if (!_holes.TryGetValue(step, out var hole))
            _holes[step] = hole = DrawHole(256, (float)step / HoleSteps);
        return hole;
    }

    public AtlasSprite File(FileSprite file)
    {
        if (!_files.TryGetValue(file, out var sprite))
            _files[file] = sprite = DrawFile(file);
        return sprite;
    }

    public AtlasSprite White => new(FirstPage, 1, 1, 1, 1);

    private void Clear()
    {
        _glyphs.Clear();
        _icons.Clear();
        _panels.Clear();
        _holes.Clear();
        _files.Clear();
        (_smallGlow, _largeGlow) = (null, null);
        foreach (var page in _pages.Skip(1))
            page.Dispose();
        _pages.RemoveRange(1, _pages.Count - 1);
        _pages[0].Clear();
    }

    private AtlasSprite Add(int width, int height, Action<SKCanvas> draw)
    {
        if (!_pages[^1].TryAdd(width, height, draw, out var sprite))
        {
            _pages.Add(new AtlasPage());
            if (!_pages[^1].TryAdd(width, height, draw, out sprite))
                throw new ArgumentException($"A picture of {width} x {height} pixels is too large for the interface");
        }
        return sprite;
    }

    private AtlasSprite DrawGlyph(GlyphKey key)
    {
        if (!_fonts.TryGetValue(key.Face, out var font))
        {
            font = new SKFont(SKTypeface.FromFile(key.Face.File, key.Face.Index)) { Hinting = SKFontHinting.None, Subpixel = true };
            _fonts[key.Face] = font;
        }
        font.Size = key.QuarterPixels / 4f;
        using var outline = font.GetGlyphPath(key.Glyph);
        if (outline is null || outline.IsEmpty)
            return default;

        outline.Transform(SKMatrix.CreateTranslation(key.Quarter / 4f, 0f));
        var border = key.Border / 8f;
        var bounds = outline.TightBounds;
        var left = (int)MathF.Floor(bounds.Left - border);
        var top = (int)MathF.Floor(bounds.Top - border);
        var width = (int)MathF.Ceiling(bounds.Right + border) - left;
        var height = (int)MathF.Ceiling(bounds.Bottom + border) - top;
        var sprite = Add(width, height, canvas =>
        {
            canvas.Translate(-left, -top);
            using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White };
            if (border > 0f)
                DrawBorder(canvas, outline, border, paint);
            else
                canvas.DrawPath(outline, paint);
        });
        return sprite with { Left = left, Top = top };
    }

    /// <summary>Reaches one pixel under the letter's edge and no further, so that a fading text does not turn dark inside.</summary>
    private static void DrawBorder(SKCanvas canvas, SKPath outline, float border, SKPaint paint)
    {
        using var cutOut = new SKPaint { BlendMode = SKBlendMode.DstOut };
        using var stroke = paint.Clone();
        stroke.IsStroke = true;
        stroke.StrokeJoin = SKStrokeJoin.Round;
        stroke.StrokeWidth = 2f * border;
        canvas.DrawPath(outline, stroke);
        canvas.SaveLayer(cutOut);
        canvas.DrawPath(outline, paint);
        stroke.StrokeWidth = 2f;
        stroke.BlendMode = SKBlendMode.DstOut;
        canvas.DrawPath(outline, stroke);
        canvas.Restore();
    }

    private AtlasSprite DrawIcon(string name, int pixels)
    {
        if (IconDrawings.Find(name) is not { } drawing)
            return DrawPortrait(name, pixels);

        var box = drawing.CullRect;
        return Add(pixels, (int)MathF.Round(pixels * box.Height / box.Width), canvas =>
        {
            canvas.Scale(pixels / box.Width);
            canvas.Translate(-box.Left, -box.Top);
            canvas.DrawPicture(drawing);
        });
    }

    private AtlasSprite DrawPortrait(string name, int pixels)
    {
        using var portrait = portraits.Take(name, pixels);
        return Add(pixels, pixels, canvas => canvas.DrawImage(portrait, 0f, 0f, SKSamplingOptions.Default));
    }

    private AtlasSprite DrawPanel(float radius, float line, float blur)
    {
        var corner = Math.Max(1, (int)MathF.Ceiling(MathF.Max(radius, line)));
        var margin = (int)MathF.Ceiling(blur * 1.5f);
        var side = 2 * (corner + margin);
        var sprite = Add(side, side, canvas =>
        {
            using var box = new SKRoundRect(new SKRect(margin, margin, side - margin, side - margin), radius);
            using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White };
            if (line > 0f)
            {
                box.Deflate(line / 2f, line / 2f);
                paint.IsStroke = true;
                paint.StrokeWidth = line;
            }
            if (margin > 0)
                paint.MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, blur / 2f);
            canvas.DrawRoundRect(box, paint);
        });
        return sprite with { Margin = margin, Corner = corner + margin };
    }

    private AtlasSprite DrawGlow(int pixels) => Add(pixels, pixels, canvas =>
    {
        var middle = pixels / 2f;
        using var paint = new SKPaint
        {
            Shader = SKShader.CreateRadialGradient(new SKPoint(middle, middle), middle,
                [SKColors.White, SKColors.White.WithAlpha(110), SKColors.White.WithAlpha(0)], [0f, 0.45f, 1f], SKShaderTileMode.Clamp),
        };
        canvas.DrawRect(0f, 0f, pixels, pixels, paint);
    });

    private AtlasSprite DrawFile(FileSprite file)
    {
        using var picture = SKImage.FromEncodedData(Content.Bytes(file.Path) ?? throw new InvalidDataException($"There is no {file.Path}"));
        var area = new SKRect(0f, 0f, file.Width, file.Height);
        return WithoutRim(Add(file.Width, file.Height, canvas => canvas.DrawImage(picture, area, SKSamplingOptions.Default)));
    }

    private AtlasSprite DrawHole(int pixels, float clearShare)
    {
        var whole = Add(pixels + 2, pixels + 2, canvas =>
        {
            var radius = pixels / 2f;
            using var paint = new SKPaint
            {
                Shader = SKShader.CreateRadialGradient(new SKPoint(radius + 1f, radius + 1f), radius,
                    [SKColors.White.WithAlpha(0), SKColors.White.WithAlpha(40), SKColors.White.WithAlpha(215), SKColors.White],
                    [clearShare, float.Lerp(clearShare, 1f, 0.25f), float.Lerp(clearShare, 1f, 0.75f), 1f], SKShaderTileMode.Clamp),
            };
            canvas.DrawRect(0f, 0f, pixels + 2, pixels + 2, paint);
        });
        return WithoutRim(whole);
    }

    /// <summary>A stretched picture would blend its outermost pixels with the empty page around them.</summary>
    private static AtlasSprite WithoutRim(AtlasSprite sprite) =>
        sprite with { X = sprite.X + 1, Y = sprite.Y + 1, Width = sprite.Width - 2, Height = sprite.Height - 2 };

    private readonly record struct PanelKey(short Radius, short Line, short Blur);

    private readonly record struct GlyphKey(FontFace Face, ushort Glyph, short QuarterPixels, byte Quarter, byte Border);
}

/// <summary>
/// Where a picture lies in a page. Left and Top: from a letter's origin to its corner. Margin: what reaches over the edge,
/// such as a shadow. Corner: what keeps its size when the picture is stretched.
/// </summary>
internal readonly record struct AtlasSprite(AtlasPage? Page, int X, int Y, int Width, int Height)
{
    public int Left { get; init; }
    public int Top { get; init; }
    public int Margin { get; init; }
    public int Corner { get; init; }

    /// <summary>As shares of the page.</summary>
    public Rect Spots => new((float)X / AtlasPage.Side, (float)Y / AtlasPage.Side, (float)Width / AtlasPage.Side, (float)Height / AtlasPage.Side);
}
