/*
 * Turns convex shapes into triangles in one array in main memory and draws them with a shader that
 * multiplies picture, tint and mask cover. A frame runs Clear, any number of Add, Send, then Draw.
 * Add also keeps a list of runs that share textures, and Draw walks it in the order of adding, so
 * later shapes lie on top. Draw reads the vertex buffer that Send filled and changes neither list
 * nor array, so it can be repeated without another Send.
 */
using System.Runtime.InteropServices;
using Raylib_cs;
using Velmoor.Engine.Drawing.Gpu;

namespace Velmoor.Engine.Sprites;

/// <summary>A corner on the screen, in pixels. Tint is premultiplied; Mask is a place whose cover multiplies the picture.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 4)]
internal record struct SpriteVertex(Vector2 Place, Vector2 Spot, Vector2 Mask, Vector4 Tint);

/// <summary>Gathers triangles and sends them to the graphics card, one call for each change of texture.</summary>
internal sealed unsafe class SpriteBatch : IDisposable
{
    /// <summary>
    /// Turns pixels with y down into clip space with y up: on a screen of 800 by 600, (0, 0)
    /// becomes (-1, 1) and (400, 300) becomes (0, 0). The four locations must match the attribute
    /// numbers in Send.
    /// </summary>
    private const string VertexProgram = """
        #version 330
        layout(location = 0) in vec2 place;
        layout(location = 1) in vec2 spot;
        layout(location = 2) in vec2 mask;
        layout(location = 3) in vec4 tint;
        uniform vec2 screen;
        uniform vec2 pictureScale;
        uniform vec2 coverScale;
        out vec2 pictureSpot;
        out vec2 maskSpot;
        out vec4 color;
        void main()
        {
            pictureSpot = spot * pictureScale;
            maskSpot = mask * coverScale;
            color = tint;
            gl_Position = vec4(place.x / screen.x * 2.0 - 1.0, 1.0 - place.y / screen.y * 2.0, 0.0, 1.0);
        }
        """;

    /// <summary>
    /// The cover scales all four channels, not just alpha, because the colours are premultiplied
    /// and are blended that way.
    /// </summary>
    private const string FragmentProgram = """
        #version 330
        in vec2 pictureSpot;
        in vec2 maskSpot;
        in vec4 color;
        uniform sampler2D picture;
        uniform sampler2D cover;
        out vec4 result;
        void main()
        {
            result = texture(picture, pictureSpot) * color * texture(cover, maskSpot).a;
        }
        """;

    private readonly GpuProgram _program = new(VertexProgram, FragmentProgram);
    private readonly uint _array = Rlgl.LoadVertexArray();
    private readonly List<DrawCall> _calls = [];
    /// <summary>
    /// Room for 2048 quads of six vertices. It grows in Add and keeps its size through Clear.
    /// </summary>
    private Packed[] _corners = new Packed[12_288];
    private uint _buffer;
    private int _bufferLength;
    private int _count;

    public void Dispose()
    {
        _program.Dispose();
        Rlgl.UnloadVertexArray(_array);
        Rlgl.UnloadVertexBuffer(_buffer);
    }

    /// <summary>Adds a shape without dents, given by its corners in turn.</summary>
    /// <param name="maskSpot">One place of the mask for all corners; null takes their own.</param>
    public void Add(ReadOnlySpan<SpriteVertex> corners, AtlasPage? page, uint texture, AtlasPage mask, Vector2? maskSpot = null)
    {
        // A run stores only its start; its end is the start of the next run, so runs must stay in
        // the order of adding.
        if (_calls.Count == 0 || _calls[^1] is var last && (last.Page != page || last.Texture != texture || last.Mask != mask))
            _calls.Add(new DrawCall(page, texture, mask, _count));

        // Asks for a little more than needed: a fan of n corners writes 3 * (n - 2) vertices, so a
        // quad writes 6 and asks for 12. One doubling is enough while 3 * n fits the old length.
        if (_count + 3 * corners.Length > _corners.Length)
            Array.Resize(ref _corners, 2 * _corners.Length);
        // Every triangle starts at the first corner, which covers the shape correctly only if it
        // is convex. At least two corners must be given, and two alone add no vertices.
        var first = new Packed(corners[0], maskSpot);
        var before = new Packed(corners[1], maskSpot);
        for (var i = 2; i < corners.Length; i++)
        {
            var next = new Packed(corners[i], maskSpot);
            _corners[_count++] = first;
            _corners[_count++] = before;
            _corners[_count++] = next;
            before = next;
        }
    }

    /// <summary>Draws all that was added, over what the window or the current target shows.</summary>
    public void Draw(Vector2 screen)
    {
        if (_count == 0)
            return;

        // Flushes what raylib has gathered itself, so that it lands beneath these shapes and is
        // drawn before the state changes.
        Rlgl.DrawRenderBatchActive();
        Rlgl.Viewport(0, 0, (int)screen.X, (int)screen.Y); // a portrait may have been drawn last
        Rlgl.DisableDepthTest();
        Rlgl.DisableBackfaceCulling();
        Rlgl.SetBlendMode(BlendMode.AlphaPremultiply);
        _program.Use();
        _program.Set("screen", screen);
        _program.Set("picture", 0);
        _program.Set("cover", 1);
        Rlgl.EnableVertexArray(_array);
        for (var i = 0; i < _calls.Count; i++)
        {
            var call = _calls[i];
            // With runs starting at 0 and 6 and 15 vertices in all, the first draws 6 and the last
            // 9.
            var end = i + 1 < _calls.Count ? _calls[i + 1].First : _count;
            _program.Set("pictureScale", ScaleOf(call.Page));
            _program.Set("coverScale", ScaleOf(call.Mask));
            Rlgl.ActiveTextureSlot(1);
            Rlgl.EnableTexture(call.Mask.Texture);
            // Slot 0 comes last so that it is the active one when the loop ends, and
            // DisableTexture then acts on it.
            Rlgl.ActiveTextureSlot(0);
            Rlgl.EnableTexture(call.Page?.Texture ?? call.Texture);
            Rlgl.DrawVertexArray(call.First, end - call.First);
        }
        Rlgl.DisableVertexArray();
        Rlgl.DisableTexture();
        Rlgl.DisableShader();
        Rlgl.SetBlendMode(BlendMode.Alpha);
        Rlgl.EnableBackfaceCulling();
    }

    public void Clear()
    {
        _calls.Clear();
        _count = 0;
    }

    /// <summary>Hands the graphics card what was added.</summary>
    public void Send()
    {
        // True on the first call too, as the length starts at 0. A new buffer needs its attributes
        // set again, because the vertex array remembers the buffer each was set with.
        if (_bufferLength < _corners.Length)
        {
            Rlgl.UnloadVertexBuffer(_buffer);
            _bufferLength = _corners.Length;
            Rlgl.EnableVertexArray(_array);
            _buffer = Rlgl.LoadVertexBuffer(null, _bufferLength * sizeof(Packed), true);
            VertexAttribute.Set(0, 2, Rlgl.FLOAT, sizeof(Packed), 0);
            VertexAttribute.Set(1, 2, Rlgl.FLOAT, sizeof(Packed), 8);
            VertexAttribute.Set(2, 2, Rlgl.FLOAT, sizeof(Packed), 16);
            VertexAttribute.Set(3, 4, Rlgl.UNSIGNED_BYTE, sizeof(Packed), 24);
            Rlgl.DisableVertexArray();
        }
        fixed (Packed* corners = _corners)
            Rlgl.UpdateVertexBuffer(_buffer, corners, _count * sizeof(Packed), 0);
    }

    /// <summary>From shares of a page to shares of its texture.</summary>
    private static Vector2 ScaleOf(AtlasPage? page) => new(1f, page is null ? 1f : (float)AtlasPage.Side / page.TextureHeight);

    /// <summary>What shares its textures. A page gets its texture only when it is first sent.</summary>
    private readonly record struct DrawCall(AtlasPage? Page, uint Texture, AtlasPage Mask, int First);

    /// <summary>
    /// 28 bytes: three pairs of floats at 0, 8 and 16, then four colour bytes at 24. Field order
    /// and the offsets in Send must change together.
    /// </summary>
    [StructLayout(LayoutKind.Sequential, Pack = 4)]
    private readonly struct Packed(in SpriteVertex corner, Vector2? maskSpot)
    {
        private readonly Vector2 _place = corner.Place;
        private readonly Vector2 _spot = corner.Spot;
        private readonly Vector2 _mask = maskSpot ?? corner.Mask;
        private readonly byte _red = ToByte(corner.Tint.X);
        private readonly byte _green = ToByte(corner.Tint.Y);
        private readonly byte _blue = ToByte(corner.Tint.Z);
        private readonly byte _alpha = ToByte(corner.Tint.W);

        /// <summary>
        /// Adding a half rounds to the nearest step: 0.5 gives 128, and 1 gives 255. Shares are
        /// expected from 0 to 1.
        /// </summary>
        private static byte ToByte(float share) => (byte)(share * 255f + 0.5f);
    }
}
