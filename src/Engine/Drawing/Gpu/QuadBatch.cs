using System.Runtime.InteropServices;
using Raylib_cs;

namespace Velmoor.Engine.Drawing.Gpu;

/// <summary>How a quad is filled.</summary>
internal readonly record struct QuadLook(QuadForm Form, Color Color, float Adds = 0f, float Fill = 0f, float Edge = 0f, Vector2 Metres = default);

/// <summary>All see-through things of one picture, drawn from far to near in one call. Of two as far away, the later one lies on top.</summary>
internal sealed unsafe class QuadBatch : IDisposable
{
    private const int MostQuads = 8192;

    private readonly uint _buffer;
    private readonly uint _array;
    private readonly Vertex[] _sorted = new Vertex[MostQuads * 6];
    private readonly Quad[] _quads = new Quad[MostQuads];
    private readonly long[] _order = new long[MostQuads]; // the depth, and below it the number of the quad
    private int _count;

    public QuadBatch()
    {
        _buffer = Rlgl.LoadVertexBuffer(null, _sorted.Length * sizeof(Vertex), true);
        _array = Rlgl.LoadVertexArray();
        Rlgl.EnableVertexArray(_array);
        Rlgl.EnableVertexBuffer(_buffer);
        VertexAttribute.Set(0, 3, Rlgl.FLOAT, sizeof(Vertex), 0);
        VertexAttribute.Set(1, 2, Rlgl.FLOAT, sizeof(Vertex), 12);
        VertexAttribute.Set(2, 4, Rlgl.UNSIGNED_BYTE, sizeof(Vertex), 20);
        VertexAttribute.Set(3, 4, Rlgl.UNSIGNED_BYTE, sizeof(Vertex), 24);
        VertexAttribute.Set(4, 2, Rlgl.FLOAT, sizeof(Vertex), 28);
        Rlgl.DisableVertexArray();
        Rlgl.DisableVertexBuffer();
    }

    public bool IsEmpty => _count == 0;

    public void Clear() => _count = 0;

    /// <summary>A parallelogram around its middle; the two arms reach from there to its sides.</summary>
    public void Add(Vector3 middle, Vector3 right, Vector3 up, float depth, in QuadLook look) =>
        Add(middle - right - up, middle + right - up, middle - right + up, middle + right + up, depth, look, look.Color, look.Color);

    /// <summary>A stretch of ribbon between two cross-lines, each with its own colour.</summary>
    public void Add(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float depth, in QuadLook look, Color near, Color far) =>
        Add(a, b, c, d, depth, look, near, far, -Vector2.One, Vector2.One);

    /// <summary>The piece of a larger quad between two of its spots, which run from -1, -1 to 1, 1.</summary>
    public void Add(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float depth, in QuadLook look, Vector2 from, Vector2 to) =>
        Add(a, b, c, d, depth, look, look.Color, look.Color, from, to);

    private void Add(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float depth, in QuadLook look, Color near, Color far, Vector2 from, Vector2 to)
    {
        if (_count == MostQuads)
            return; // beyond that nobody can tell them apart

        var form = new Color((byte)look.Form, Color.ToByte(look.Adds), Color.ToByte(look.Fill), Color.ToByte(look.Edge));
        ref var quad = ref _quads[_count];
        quad.A = new Vertex(a, from, near, form, look.Metres);
        quad.B = new Vertex(b, new Vector2(to.X, from.Y), look.Form == QuadForm.Ribbon ? far : near, form, look.Metres);
        quad.C = new Vertex(c, new Vector2(from.X, to.Y), near, form, look.Metres);
        quad.D = new Vertex(d, to, look.Form == QuadForm.Ribbon ? far : near, form, look.Metres);
        _order[_count] = ((long)Rank(-depth) << 32) | (uint)_count;
        _count++;
    }

    public void Draw(bool isDry)
    {
        Array.Sort(_order, 0, _count);
        for (var i = 0; i < _count; i++)
        {
            ref var quad = ref _quads[(int)_order[i]];
            var at = i * 6;
            _sorted[at] = quad.A;
            _sorted[at + 1] = quad.B;
            _sorted[at + 2] = quad.C;
            _sorted[at + 3] = quad.B;
            _sorted[at + 4] = quad.D;
            _sorted[at + 5] = quad.C;
        }

        fixed (Vertex* data = _sorted)
            Rlgl.UpdateVertexBuffer(_buffer, data, _count * 6 * sizeof(Vertex), 0);
        Rlgl.EnableVertexArray(_array);
        if (!isDry)
            Rlgl.DrawVertexArray(0, _count * 6);
        Rlgl.DisableVertexArray();
    }

    public void Dispose()
    {
        Rlgl.UnloadVertexArray(_array);
        Rlgl.UnloadVertexBuffer(_buffer);
    }

    /// <summary>A whole number that sorts as this one does.</summary>
    private static int Rank(float number)
    {
        var bits = BitConverter.SingleToInt32Bits(number);
        return bits ^ ((bits >> 31) & int.MaxValue);
    }

    [StructLayout(LayoutKind.Sequential, Pack = 4)]
    private readonly record struct Vertex(Vector3 Place, Vector2 Spot, Color Color, Color Form, Vector2 Metres);

    private struct Quad
    {
        public Vertex A, B, C, D;
    }
}
