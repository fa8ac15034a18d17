/*
 * Turns the heights and painted stretches of an area into a square mesh with a colour at each
 * corner, and tells which paint or grain lies at a place. Build samples the terrain, takes slopes
 * from neighbouring heights and asks ColourAt for each corner. Drawing and lookups both weigh a
 * stretch with CoverAt and rank it with LiesOnTop.
 */
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Shapes;

namespace Velmoor.Engine.Areas;

/// <summary>Makes the drawn ground of an area, square by square, when it is first seen.</summary>
internal sealed class GroundPainter(Land land, Terrain terrain, AreaFile area)
{
    /// <summary>
    /// Must stay even, as Weave also joins cells two by two.
    /// </summary>
    private const int Steps = 48;

    private readonly Ground[] _decks = [.. area.Ground.Where(ground => ground.Deck is not null)];
    /// <summary>
    /// The area's paints come after its ground because LiesOnTop favours later stretches. Names
    /// unknown to the land are dropped, since looking them up in land.Paints would throw.
    /// </summary>
    private readonly StretchMap<PaintedStretch> _paints = new(
        [.. area.Ground.Where(ground => ground.Deck is null).Concat(area.Paints).Where(stretch => land.Paints.ContainsKey(stretch.Paint))]);

    /// <summary>Metres along a side of a square.</summary>
    public const float Side = 16f;

    /// <summary>The ground of one square around its middle.</summary>
    public MeshData Build(Vector2 middle)
    {
        const int Row = Steps + 1;
        const float Step = Side / Steps;
        var heights = new float[(Row + 2) * (Row + 2)]; // one more on each side, for the slopes
        for (var i = 0; i < heights.Length; i++)
            heights[i] = terrain.Height(At(i / (Row + 2) - 1, i % (Row + 2) - 1));

        var positions = new Vector3[Row * Row];
        var normals = new Vector3[positions.Length];
        var colours = new Color[positions.Length];
        for (var i = 0; i < positions.Length; i++)
        {
            var (column, row) = (i / Row, i % Row);
            var place = At(column, row);
            var center = (column + 1) * (Row + 2) + row + 1;
            positions[i] = new Vector3(place.X - middle.X, heights[center], place.Y - middle.Y);
            // Columns lie Row + 2 entries apart, rows one. Each difference spans two steps, hence
            // 2f * Step below. Thanks to the extra ring, squares whose middles are Side apart get
            // equal slopes along their shared edge.
            var fallEast = heights[center - Row - 2] - heights[center + Row + 2];
            var fallNorth = heights[center - 1] - heights[center + 1];
            normals[i] = Vector3.Normalize(new Vector3(fallEast, 2f * Step, fallNorth));
            colours[i] = ColourAt(place, normals[i].Y);
        }

        // Coarse reuses these corners and weaves its fewer triangles only when called.
        return new MeshData
        {
            Positions = positions,
            Normals = normals,
            Colours = colours,
            Triangles = Weave(stride: 1),
            Coarse = () => new MeshData { Positions = positions, Normals = normals, Colours = colours, Triangles = Weave(stride: 2) },
        };

        Vector2 At(int column, int row) => middle + new Vector2(column * Step, row * Step) - new Vector2(Side * 0.5f);
    }

    /// <summary>The topmost paint at a place and how much of the ground it covers.</summary>
    public (string? Name, float Cover) PaintAt(Vector2 place)
    {
        var (name, most) = ((string?)null, 0f);
        foreach (var stretch in _paints.Near(place))
        {
            // A later cover of 0.6 replaces an earlier 0.9, because more than half is enough; 0.4
            // would not.
            var cover = CoverAt(stretch, place);
            if (LiesOnTop(cover, most))
                (name, most) = (stretch.Paint, cover);
        }

        return (name, most);
    }

    /// <summary>What somebody walks on there: planks, the strongest paint, or bare ground.</summary>
    public Grain GrainAt(Vector2 place)
    {
        foreach (var deck in _decks)
        {
            if (deck.DistanceTo(place, out _) < 0f)
                return Grain.Planks;
        }

        // At a cover of half or less, the land's own grain still counts.
        return PaintAt(place) is (Name: { } name, Cover: > 0.5f) ? land.Paints[name].Grain : land.Grain;
    }

    /// <summary>Two triangles for each cell of the grid, or for each block of cells.</summary>
    private static int[] Weave(int stride)
    {
        var (cells, right) = (Steps / stride, (Steps + 1) * stride);
        var triangles = new int[cells * cells * 6];
        for (var i = 0; i < cells * cells; i++)
        {
            // With stride 2, cells is 24 and right is 98, so block 25 starts at 98 + 2 = 100:
            // column 2, row 2 of the 49 by 49 corners.
            var corner = i / cells * right + i % cells * stride;
            ReadOnlySpan<int> square = [corner, corner + stride, corner + right, corner + stride, corner + right + stride, corner + right];
            square.CopyTo(triangles.AsSpan(i * 6));
        }

        return triangles;
    }

    private Color ColourAt(Vector2 place, float upright)
    {
        var patch = Noise.Patches(place.X * 1.5f, place.Y * 1.5f);
        var colour = Color.Lerp(land.Ground[0], land.Ground[1], (patch - 0.4f) * 4f);
        colour = Color.Lerp(colour, land.Ground[2], (0.42f - patch) * 6f);
        colour = Color.Lerp(colour, land.Beyond, Curves.SmoothStep(terrain.Beyond(place) / 2.5f) * 0.8f + (1f - upright) * 1.5f);
        // Starting below 0 lets the first stretch set the grain even with cover 0. Over another
        // grain with cover 0.9, a later 0.3 cuts the strength to 0.4, 0.5 leaves none, and 0.75
        // takes over with 0.5.
        var (grain, most, strength) = (Grain.None, -1f, 0f);
        foreach (var stretch in _paints.Near(place))
        {
            var paint = land.Paints[stretch.Paint];
            var cover = CoverAt(stretch, place);
            colour = Color.Lerp(colour, Color.Lerp(paint.Colours[0], paint.Colours[^1], Noise.Patches(place.X * 6f, place.Y * 6f)), cover);

            // One pattern fades out before another fades in: only one has room in a colour.
            if (paint.Grain == grain)
                strength = MathF.Max(strength, cover);
            else if (LiesOnTop(cover, most))
                (grain, strength) = (paint.Grain, most < 0.5f ? cover : 2f * cover - 1f);
            else
                strength = MathF.Min(strength, 1f - 2f * cover);
            most = MathF.Max(most, cover);
        }

        // The shore comes last, so it tints paint too: nine tenths at the water's edge, gone after
        // about 1.1 metres.
        return Surface.Painted(Color.Lerp(land.Water.Shore, colour, terrain.ToWater(place) / 1.2f + 0.1f), grain, strength);
    }

    /// <summary>Later paints lie on earlier ones.</summary>
    private static bool LiesOnTop(float cover, float below) => cover > MathF.Min(below, 0.5f);

    private float CoverAt(PaintedStretch stretch, Vector2 place)
    {
        var paint = land.Paints[stretch.Paint];
        var distance = stretch.DistanceTo(place, out _);
        // Distance is negative inside. With Width 6 and Widest 2, a place 3 metres in has 1 metre
        // left to the paint's edge. An infinite Widest leaves only Inset to count.
        var inside = MathF.Min(-distance - paint.Inset, (paint.Widest - stretch.Width) * 0.5f - distance);
        if (inside < -paint.Ragged)
            return 0f;
        inside += (Noise.Patches(place.X * 1.6f + 40f, place.Y * 1.6f) - 0.5f) * paint.Ragged;
        // Half the cover is reached right at the edge; with Blur 0.45 it runs from 0.225 metres
        // outside to as far inside.
        return Curves.SmoothStep(inside / paint.Blur + 0.5f) * paint.Cover;
    }
}
