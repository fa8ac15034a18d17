namespace Velmoor.Engine.Sprites;

/// <summary>
/// Keeps what is drawn inside the areas that are open at the moment. It cuts the shapes themselves, so clipping and soft
/// masks cost no extra draw call.
/// </summary>
internal sealed class SpriteCutter(SpriteBatch batch, SpriteAtlas atlas)
{
    private const int MostCorners = 12; // a quad gains one with every cut

    private readonly Stack<Window> _outer = new();
    private Window _window;

    public void Begin(Rect screen)
    {
        _outer.Clear();
        _window = new Window(screen, default, default);
    }

    public void Push(Rect area)
    {
        _outer.Push(_window);
        _window = _window with { Area = _window.Area.Overlap(area) };
    }

    /// <summary>The innermost mask counts; of those around it only the edges.</summary>
    public void Push(Rect area, AtlasSprite mask)
    {
        Push(area);
        _window = _window with { Mask = mask, MaskArea = area };
    }

    public void Pop() => _window = _outer.Pop();

    public void Add(ReadOnlySpan<SpriteVertex> corners, Picture picture)
    {
        if (picture == default)
            return; // a camera draws it in the next frame

        var bounds = BoundsOf(corners);
        if (bounds.Overlap(_window.Area) is var seen && (seen.Width <= 0f || seen.Height <= 0f))
            return;

        if (_window.Mask.Page is not null)
            AddMasked(corners, picture, bounds);
        else if (seen == bounds)
            batch.Add(corners, picture.Page, picture.Texture, atlas.FirstPage, AtlasPage.White); // most things: nothing to cut
        else
            AddInside(_window.Area, corners, bounds, picture, atlas.FirstPage, new Rect(AtlasPage.White.X, AtlasPage.White.Y, 0f, 0f), _window.Area);
    }

    /// <summary>A mask is stretched like a panel: up to nine fields, each with its own stretch of the mask.</summary>
    private void AddMasked(ReadOnlySpan<SpriteVertex> corners, Picture picture, Rect bounds)
    {
        var (mask, area) = (_window.Mask, _window.MaskArea);
        Span<Cut> columns = stackalloc Cut[4];
        Span<Cut> rows = stackalloc Cut[4];
        Cut.Slice(columns, area.X, area.Right, mask.X, mask.Width, mask);
        Cut.Slice(rows, area.Y, area.Bottom, mask.Y, mask.Height, mask);
        for (var row = 0; row < 3; row++)
        {
            for (var column = 0; column < 3; column++)
            {
                var field = Rect.Between(columns[column].At, rows[row].At, columns[column + 1].At, rows[row + 1].At);
                var open = field.Overlap(_window.Area);
                if (open.IsEmpty || bounds.Overlap(open).IsEmpty)
                    continue;
                var spots = Rect.Between(columns[column].Spot, rows[row].Spot, columns[column + 1].Spot, rows[row + 1].Spot);
                AddInside(open, corners, bounds, picture, mask.Page!, spots, field);
            }
        }
    }

    private void AddInside(Rect open, ReadOnlySpan<SpriteVertex> corners, Rect bounds, Picture picture, AtlasPage maskPage, Rect maskSpots, Rect maskArea)
    {
        Span<SpriteVertex> shape = stackalloc SpriteVertex[MostCorners];
        corners.CopyTo(shape);
        var count = corners.Length;
        if (bounds.X < open.X)
            count = Trim(shape, count, Vector2.UnitX, open.X);
        if (bounds.Right > open.Right)
            count = Trim(shape, count, -Vector2.UnitX, -open.Right);
        if (bounds.Y < open.Y)
            count = Trim(shape, count, Vector2.UnitY, open.Y);
        if (bounds.Bottom > open.Bottom)
            count = Trim(shape, count, -Vector2.UnitY, -open.Bottom);
        if (count < 3)
            return;

        shape = shape[..count];
        var scale = maskSpots.Size / Vector2.Max(maskArea.Size, new Vector2(1e-3f));
        foreach (ref var corner in shape)
            corner.Mask = maskSpots.Corner + (corner.Place - maskArea.Corner) * scale;
        batch.Add(shape, picture.Page, picture.Texture, maskPage);
    }

    /// <summary>Keeps the side of a line that its normal points to, and gives the number of corners left.</summary>
    private static int Trim(Span<SpriteVertex> shape, int count, Vector2 normal, float distance)
    {
        Span<SpriteVertex> left = stackalloc SpriteVertex[MostCorners];
        var kept = 0;
        for (var i = 0; i < count; i++)
        {
            var (from, to) = (shape[i], shape[(i + 1) % count]);
            var (before, after) = (Vector2.Dot(from.Place, normal) - distance, Vector2.Dot(to.Place, normal) - distance);
            if (before >= 0f)
                left[kept++] = from;
            if (before >= 0f != after >= 0f)
                left[kept++] = Between(from, to, before / (before - after));
        }
        left[..kept].CopyTo(shape);
        return kept;
    }

    private static SpriteVertex Between(in SpriteVertex a, in SpriteVertex b, float share) => new(
        Vector2.Lerp(a.Place, b.Place, share), Vector2.Lerp(a.Spot, b.Spot, share), default, Vector4.Lerp(a.Tint, b.Tint, share));

    private static Rect BoundsOf(ReadOnlySpan<SpriteVertex> corners)
    {
        var (least, most) = (corners[0].Place, corners[0].Place);
        foreach (ref readonly var corner in corners[1..])
        {
            least = Vector2.Min(least, corner.Place);
            most = Vector2.Max(most, corner.Place);
        }
        return new Rect(least.X, least.Y, most.X - least.X, most.Y - least.Y);
    }

    private readonly record struct Window(Rect Area, AtlasSprite Mask, Rect MaskArea);
}

/// <summary>Where the pixels come from: a page of the atlas, or a texture of somebody else.</summary>
internal readonly record struct Picture(AtlasPage? Page, uint Texture = 0);

/// <summary>A line through a picture: where it stands, and which place of the texture is there.</summary>
internal readonly record struct Cut(float At, float Spot)
{
    /// <summary>Four lines that keep the corners of a stretched picture in shape. Its margin lies outside.</summary>
    public static void Slice(Span<Cut> cuts, float from, float to, int spot, int length, in AtlasSprite sprite)
    {
        const float pixel = 1f / AtlasPage.Side;
        (from, to) = (from - sprite.Margin, to + sprite.Margin);
        var corner = MathF.Min(sprite.Corner, (to - from) / 2f);
        cuts[0] = new Cut(from, spot * pixel);
        cuts[1] = new Cut(from + corner, (spot + sprite.Corner) * pixel);
        cuts[2] = new Cut(to - corner, (spot + length - sprite.Corner) * pixel);
        cuts[3] = new Cut(to, (spot + length) * pixel);
    }
}
