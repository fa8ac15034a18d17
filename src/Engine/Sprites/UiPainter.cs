using Velmoor.Engine.Drawing.Gpu;
using Velmoor.Engine.Text;

namespace Velmoor.Engine.Sprites;

/// <summary>
/// Draws the interface: pictures, panels and texts, from back to front, all in one go. Places are given in the element's
/// own units, x to the right and y down; <see cref="Transform"/> puts them on the screen.
/// </summary>
/// <example>
/// <code>
/// painter.Begin(screenPixels, pixelsPerUnit);
/// painter.Transform = elementToScreen;
/// painter.Image(panel, new Rect(0f, 0f, 400f, 96f), Shade.Down(top, bottom));
/// painter.Text(TextLayout.Of("Equip", style, 400f, 96f), Vector2.Zero, new TextInk(Color.White, Outline: 4f));
/// painter.End();
/// </code>
/// </example>
public sealed class UiPainter : IDisposable
{
    private const int MostCuts = 16;

    /// <summary>From this size on, in pixels, nobody sees whether a letter stands between two of them.</summary>
    private const float LargeLetter = 40f;

    private readonly SpriteAtlas _atlas;
    private readonly SpriteBatch _batch = new();
    private readonly HarfBuzzShaper _shaper = new();
    private readonly SpriteCutter _cutter;
    private Vector2 _screen;
    private float _pixelsPerUnit = 1f;
    private float _detail = 1f; // pixels made for a unit
    private Matrix3x2 _place = Matrix3x2.Identity; // from those pixels to the screen's
    private bool _isResting;

    /// <summary>From an element's units to the screen's pixels.</summary>
    public Matrix3x2 Transform
    {
        get;
        set
        {
            field = value;
            ChooseDetail(value);
        }
    }

    /// <summary>Fades all that is drawn from now on.</summary>
    public float Alpha { get; set; } = 1f;

    /// <summary>Needs a window. From now on this game's texts join the letters of scripts such as Arabic.</summary>
    public UiPainter(PortraitStudio portraits)
    {
        _atlas = new SpriteAtlas(portraits);
        _cutter = new SpriteCutter(_batch, _atlas);
        TextLayout.Shaper = _shaper;
    }

    public void Dispose()
    {
        if (TextLayout.Shaper == _shaper)
            TextLayout.Shaper = null;
        _shaper.Dispose();
        _batch.Dispose();
        _atlas.Dispose();
    }

    public void Begin(Vector2 screen, float pixelsPerUnit)
    {
        _atlas.Tidy();
        _batch.Clear();
        _cutter.Begin(new Rect(0f, 0f, screen.X, screen.Y));
        _screen = screen;
        _pixelsPerUnit = pixelsPerUnit;
        Alpha = 1f;
        Transform = Matrix3x2.CreateScale(pixelsPerUnit);
    }

    /// <summary>Puts everything on the screen.</summary>
    public void End()
    {
        _atlas.Upload();
        _batch.Send();
        _batch.Draw(_screen);
    }

    /// <summary>Puts on the screen once more what the last <see cref="End"/> did.</summary>
    public void ShowAgain() => _batch.Draw(_screen);

    /// <summary>Until the next <see cref="Pop"/>, nothing shows outside this area. Of a turned one the bounds count.</summary>
    public void PushClip(Rect area) => _cutter.Push(OnScreen(area));

    /// <summary>Until the next <see cref="Pop"/>, all is as solid as this picture is there. A panel's corners keep their shape.</summary>
    public void PushMask(Sprite sprite, Rect area) => _cutter.Push(OnScreen(area), Made(sprite, Snap(area)));

    public void Pop() => _cutter.Pop();

    /// <summary>Stretches a picture over an area, but not the corners of a panel. Its shadow lies outside.</summary>
    public void Image(Sprite sprite, Rect area, Shade shade)
    {
        var box = Snap(area);
        if (sprite is PanelSprite)
        {
            Span<Cut> columns = stackalloc Cut[MostCuts];
            Span<Cut> rows = stackalloc Cut[MostCuts];
            var made = Made(sprite, box);
            Cut.Slice(columns, box.X, box.Right, made.X, made.Width, made);
            Cut.Slice(rows, box.Y, box.Bottom, made.Y, made.Height, made);
            AddGrid(new Picture(made.Page), box, columns, rows, 4, shade);
            return;
        }

        var (picture, spots) = Find(sprite, box);
        AddStretched(picture, box, spots, shade);
    }

    /// <summary>Fills an area but for a round hole, which is clear to a share of its radius and fades in from there.</summary>
    public void Hole(Rect area, float clearShare, Color color)
    {
        var (box, made) = (Snap(area), _atlas.Hole(clearShare));
        AddStretched(new Picture(made.Page), box, made.Spots, color);
    }

    /// <summary>Shows a part of a picture, as a bar or a clock does.</summary>
    public void Image(Sprite sprite, Rect area, Shade shade, Fill fill)
    {
        var amount = Math.Clamp(fill.Amount, 0f, 1f);
        if (amount == 0f)
            return;
        if (amount == 1f)
        {
            Image(sprite, area, shade);
            return;
        }

        var box = Snap(area);
        var (picture, spots) = Find(sprite, box);
        Span<Vector2> outline = stackalloc Vector2[8];
        var count = fill.Outline(amount, outline);
        for (var i = 2; i < count; i++) // one by one, since a pie of more than a half has a dent
            _cutter.Add([Corner(outline[0]), Corner(outline[i - 1]), Corner(outline[i])], picture);

        SpriteVertex Corner(Vector2 share) =>
            Vertex(box.Corner + share * box.Size, spots.Corner + share * spots.Size, shade.At(share.X, share.Y));
    }

    /// <summary>
    /// Draws a text with the corner of its box at a place. <paramref name="letters"/>, where given, colours each character
    /// on its own.
    /// </summary>
    public void Text(TextLayout text, Vector2 at, in TextInk ink, ReadOnlySpan<Shade> letters = default, int shown = int.MaxValue)
    {
        var cover = ink.Color.TopLeft.A / 255f;
        if (ink.Outline > 0f) // all borders first, or each would lie on the letter before
        {
            var border = ink.OutlineColor.Faded(cover);
            foreach (ref readonly var glyph in text.Glyphs)
            {
                if (glyph.Face is not null && glyph.Character < shown)
                    AddGlyph(glyph, at, ink.Outline, border);
            }
        }
        foreach (ref readonly var glyph in text.Glyphs)
        {
            if (glyph.Character >= shown)
                continue;

            var shade = (uint)glyph.Character < (uint)letters.Length ? letters[glyph.Character]
                : glyph.Color is { } own ? own.Faded(cover)
                : ink.Color;
            if (glyph.Icon is null)
                AddGlyph(glyph, at, 0f, shade);
            else if (Icons.Find(glyph.Icon) is { } icon)
                Image(icon, new Rect(at.X + glyph.X, at.Y + glyph.Y, glyph.Size, glyph.Size), icon.IsColored ? Color.White.WithAlpha(cover) : shade);
        }
    }

    private void AddGlyph(in TextGlyph glyph, Vector2 at, float outline, in Shade shade)
    {
        var size = glyph.Size * _detail;
        var origin = (at + new Vector2(glyph.X, glyph.Y)) * _detail;
        var quarter = 0;
        if (_isResting)
        {
            var steps = size < LargeLetter ? 4f : 1f;
            var across = MathF.Round((origin.X + _place.M31) * steps) / steps;
            var whole = MathF.Floor(across);
            quarter = (int)((across - whole) * 4f);
            origin = new Vector2(whole - _place.M31, MathF.Round(origin.Y + _place.M32) - _place.M32);
        }

        var made = _atlas.Glyph(glyph.Face!, glyph.Glyph, size, quarter, outline * _detail);
        if (made.Page is null)
            return;

        var box = new Rect(origin.X + made.Left, origin.Y + made.Top, made.Width, made.Height);
        var spots = made.Spots;
        var top = 0.8f + made.Top / size; // as a share of the line
        var bottom = top + made.Height / size;
        _cutter.Add(
            [
                Vertex(box.Corner, spots.Corner, shade.At(0f, top)),
                Vertex(new Vector2(box.Right, box.Y), new Vector2(spots.Right, spots.Y), shade.At(1f, top)),
                Vertex(new Vector2(box.Right, box.Bottom), new Vector2(spots.Right, spots.Bottom), shade.At(1f, bottom)),
                Vertex(new Vector2(box.X, box.Bottom), new Vector2(spots.X, spots.Bottom), shade.At(0f, bottom)),
            ],
            new Picture(made.Page));
    }

    private void AddStretched(Picture picture, Rect box, Rect spots, in Shade shade)
    {
        Span<Cut> columns = stackalloc Cut[MostCuts];
        Span<Cut> rows = stackalloc Cut[MostCuts];
        (columns[0], columns[1]) = (new Cut(box.X, spots.X), new Cut(box.Right, spots.Right));
        (rows[0], rows[1]) = (new Cut(box.Y, spots.Y), new Cut(box.Bottom, spots.Bottom));
        AddGrid(picture, box, columns, rows, 2, shade);
    }

    /// <summary>Draws the fields between lines across and down. A gradient adds lines where its colours turn.</summary>
    private void AddGrid(Picture picture, Rect box, Span<Cut> columns, Span<Cut> rows, int count, in Shade shade)
    {
        var (across, down) = (count, count);
        if (shade.Gradient is { IsAcross: true } sideways)
            across = AddKeys(sideways, columns, count, box.X, box.Width);
        else if (shade.Gradient is { } upright)
            down = AddKeys(upright, rows, count, box.Y, box.Height);

        for (var row = 1; row < down; row++)
        {
            var (top, bottom) = (rows[row - 1], rows[row]);
            if (bottom.At <= top.At)
                continue;
            for (var column = 1; column < across; column++)
            {
                var (left, right) = (columns[column - 1], columns[column]);
                if (right.At <= left.At)
                    continue;
                _cutter.Add(
                    [
                        Corner(left, top, 1f, 1f, shade), Corner(right, top, -1f, 1f, shade),
                        Corner(right, bottom, -1f, -1f, shade), Corner(left, bottom, 1f, -1f, shade),
                    ],
                    picture);
            }
        }

        // the colour is taken a little inside the field, for a hard edge has two
        SpriteVertex Corner(Cut column, Cut row, float inwards, float downwards, in Shade shade) => Vertex(
            new Vector2(column.At, row.At),
            new Vector2(column.Spot, row.Spot),
            shade.At(
                Math.Clamp((column.At + 0.01f * inwards - box.X) / box.Width, 0f, 1f),
                Math.Clamp((row.At + 0.01f * downwards - box.Y) / box.Height, 0f, 1f)));
    }

    private static int AddKeys(Gradient gradient, Span<Cut> cuts, int count, float start, float length)
    {
        foreach (var (share, _) in gradient.Keys)
        {
            var at = start + share * length;
            if (count == cuts.Length || at <= cuts[0].At || at >= cuts[count - 1].At)
                continue;
            var next = 1;
            while (cuts[next].At < at)
                next++;
            var (before, after) = (cuts[next - 1], cuts[next]);
            cuts[next..count].CopyTo(cuts[(next + 1)..]);
            cuts[next] = new Cut(at, before.Spot + (after.Spot - before.Spot) * (at - before.At) / MathF.Max(after.At - before.At, 1e-3f));
            count++;
        }
        return count;
    }

    private SpriteVertex Vertex(Vector2 place, Vector2 spot, Color color)
    {
        var cover = color.A / 255f * Alpha;
        var tint = new Vector4(new Vector3(color.R, color.G, color.B) / 255f * cover, cover);
        return new SpriteVertex(Vector2.Transform(place, _place), spot, default, tint);
    }

    private (Picture Picture, Rect Spots) Find(Sprite sprite, Rect box)
    {
        if (sprite is CameraSprite { Picture: var seen })
        {
            seen.ShownWidth = box.Width;
            return (new Picture(null, seen.TextureId), new Rect(0f, 1f, 1f, -1f)); // the card counts its rows from below
        }

        var made = Made(sprite, box);
        return (new Picture(made.Page), made.Spots);
    }

    private AtlasSprite Made(Sprite sprite, Rect box) => sprite switch
    {
        IconSprite icon => _atlas.Icon(icon.Name, box.Width),
        PanelSprite panel => _atlas.Panel(
            MathF.Min(panel.Radius * _detail, MathF.Min(box.Width, box.Height) / 2f), panel.Line * _detail, panel.Blur * _detail),
        FileSprite file => _atlas.File(file),
        GlowSprite => _atlas.Glow(box.Width),
        _ => _atlas.White,
    };

    /// <summary>
    /// Things that rest are made for the very pixels they cover. While something grows or shrinks for a moment, what was
    /// made for its resting size is stretched; what stays much larger gets pixels of its own, in a few steps.
    /// </summary>
    private void ChooseDetail(in Matrix3x2 transform)
    {
        var scale = MathF.Sqrt(MathF.Abs(transform.GetDeterminant())) / _pixelsPerUnit;
        var step = scale switch { < 0.5f => 0.5f, < 1.2f => 1f, < 1.7f => 1.5f, < 2.4f => 2f, _ => 4f };
        _detail = step * _pixelsPerUnit;
        var isUpright = transform is { M11: > 0f, M22: > 0f } && MathF.Abs(transform.M12) + MathF.Abs(transform.M21) < 1e-4f;
        _isResting = isUpright && MathF.Abs(scale - step) < 1e-3f * step;
        _place = _isResting ? Matrix3x2.CreateTranslation(transform.Translation) : Matrix3x2.CreateScale(1f / _detail) * transform;
    }

    /// <summary>To whole pixels, so that edges are sharp. What is thin keeps one.</summary>
    private Rect Snap(Rect area)
    {
        var box = new Rect(area.X * _detail, area.Y * _detail, area.Width * _detail, area.Height * _detail);
        if (!_isResting)
            return box;

        var (left, top) = (MathF.Round(box.X + _place.M31), MathF.Round(box.Y + _place.M32));
        var width = MathF.Max(MathF.Round(box.Right + _place.M31) - left, MathF.Min(box.Width, 1f));
        var height = MathF.Max(MathF.Round(box.Bottom + _place.M32) - top, MathF.Min(box.Height, 1f));
        return new Rect(left - _place.M31, top - _place.M32, width, height);
    }

    private Rect OnScreen(Rect area)
    {
        var box = Snap(area);
        var (a, b) = (Vector2.Transform(box.Corner, _place), Vector2.Transform(box.Corner + box.Size, _place));
        var (c, d) = (Vector2.Transform(new Vector2(box.Right, box.Y), _place), Vector2.Transform(new Vector2(box.X, box.Bottom), _place));
        var least = Vector2.Min(Vector2.Min(a, b), Vector2.Min(c, d));
        var most = Vector2.Max(Vector2.Max(a, b), Vector2.Max(c, d));
        return new Rect(least.X, least.Y, most.X - least.X, most.Y - least.Y);
    }
}
