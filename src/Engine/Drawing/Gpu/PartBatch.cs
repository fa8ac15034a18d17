using Raylib_cs;
using Velmoor.Engine.Drawing.Shapes;

namespace Velmoor.Engine.Drawing.Gpu;

/// <summary>A mesh on the graphics card with all its places in this frame: one draw call each pass.</summary>
internal sealed unsafe class PartBatch : IDisposable
{
    private const int BuffersInTurn = 3; // so that an upload never waits for the card to finish the last frame
    private const int VertexBytes = 28;

    private readonly uint _vertices;
    private readonly uint _triangles;
    private readonly (int First, int Count) _seen; // corners
    private readonly (int First, int Count) _shadow;
    private readonly uint[] _buffers = new uint[BuffersInTurn];
    private readonly uint[] _arrays = new uint[BuffersInTurn];
    private readonly int[] _capacities = new int[BuffersInTurn];
    private PartInstance[] _instances;
    private int _turn;

    /// <param name="shadow">A simpler mesh for the sun to see.</param>
    public PartBatch(MeshData mesh, int capacity, MeshData? shadow = null)
    {
        _seen = (0, mesh.Triangles.Length);
        _shadow = shadow is null ? _seen : (_seen.Count, shadow.Triangles.Length);
        mesh = shadow is null ? mesh : mesh.With(shadow);
        _instances = new PartInstance[capacity];
        var indexed = mesh.Positions.Length <= ushort.MaxValue;
        var corners = Interleave(mesh, indexed);
        fixed (byte* data = corners)
            _vertices = Rlgl.LoadVertexBuffer(data, corners.Length, false);
        if (indexed)
        {
            var triangles = Array.ConvertAll(mesh.Triangles, corner => (ushort)corner);
            fixed (ushort* data = triangles)
                _triangles = Rlgl.LoadVertexBufferElement(data, triangles.Length * sizeof(ushort), false);
        }
    }

    public int Count { get; private set; }

    public ref PartInstance Add()
    {
        if (Count == _instances.Length)
            Array.Resize(ref _instances, Count * 2);
        return ref _instances[Count++];
    }

    public void Clear() => Count = 0;

    /// <summary>Sends this frame's places; both passes read them.</summary>
    public void Upload()
    {
        if (Count == 0)
            return;

        _turn = (_turn + 1) % BuffersInTurn;
        if (_capacities[_turn] < _instances.Length)
            Reserve(_turn);
        fixed (PartInstance* data = _instances)
            Rlgl.UpdateVertexBuffer(_buffers[_turn], data, Count * PartInstance.Bytes, 0);
    }

    public void Draw(bool asShadow = false)
    {
        var (first, count) = asShadow ? _shadow : _seen;
        Rlgl.EnableVertexArray(_arrays[_turn]);
        if (_triangles != 0)
            Rlgl.DrawVertexArrayElementsInstanced(first, count, null, Count);
        else
            Rlgl.DrawVertexArrayInstanced(first, count, Count);
    }

    public void Dispose()
    {
        for (var turn = 0; turn < BuffersInTurn; turn++)
            Release(turn);
        Rlgl.UnloadVertexBuffer(_vertices);
        if (_triangles != 0)
            Rlgl.UnloadVertexBuffer(_triangles);
    }

    private void Reserve(int turn)
    {
        Release(turn);
        _capacities[turn] = _instances.Length;
        _buffers[turn] = Rlgl.LoadVertexBuffer(null, _instances.Length * PartInstance.Bytes, true);
        _arrays[turn] = Rlgl.LoadVertexArray();
        Rlgl.EnableVertexArray(_arrays[turn]);

        Rlgl.EnableVertexBuffer(_vertices);
        VertexAttribute.Set(0, 3, Rlgl.FLOAT, VertexBytes, 0);
        VertexAttribute.Set(1, 3, Rlgl.FLOAT, VertexBytes, 12);
        VertexAttribute.Set(2, 4, Rlgl.UNSIGNED_BYTE, VertexBytes, 24);
        if (_triangles != 0)
            Rlgl.EnableVertexBufferElement(_triangles);

        Rlgl.EnableVertexBuffer(_buffers[turn]);
        for (var row = 0; row < 3; row++)
            VertexAttribute.Set(3 + row, 4, Rlgl.FLOAT, PartInstance.Bytes, row * 16, eachInstance: true);
        for (var bytes = 0; bytes < 4; bytes++)
            VertexAttribute.Set(6 + bytes, 4, Rlgl.UNSIGNED_BYTE, PartInstance.Bytes, 48 + bytes * 4, eachInstance: true);

        Rlgl.DisableVertexArray();
        Rlgl.DisableVertexBuffer();
        Rlgl.DisableVertexBufferElement();
    }

    private void Release(int turn)
    {
        if (_capacities[turn] == 0)
            return;
        Rlgl.UnloadVertexArray(_arrays[turn]);
        Rlgl.UnloadVertexBuffer(_buffers[turn]);
    }

    /// <summary>Indices have 16 bits here: a larger mesh is laid out corner by corner instead.</summary>
    private static byte[] Interleave(MeshData mesh, bool indexed)
    {
        var count = indexed ? mesh.Positions.Length : mesh.Triangles.Length;
        var bytes = new byte[count * VertexBytes];
        fixed (byte* start = bytes)
        {
            for (var i = 0; i < count; i++)
            {
                var corner = indexed ? i : mesh.Triangles[i];
                var at = start + i * VertexBytes;
                *(Vector3*)at = mesh.Positions[corner];
                *(Vector3*)(at + 12) = mesh.Normals[corner];
                *(Color*)(at + 24) = mesh.Colours is { } colours ? colours[corner] : Color.White;
            }
        }

        return bytes;
    }
}
