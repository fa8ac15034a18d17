using Raylib_cs;
using Velmoor.Engine.Drawing.Shapes;

namespace Velmoor.Engine.Drawing.Gpu;

/// <summary>Random numbers for the card, which has none of its own. They repeat every 256 cells.</summary>
internal sealed unsafe class ChanceMap : IDisposable
{
    private const int Size = 256;

    private readonly uint _texture;

    public ChanceMap()
    {
        var numbers = new byte[Size * Size * 4];
        for (var i = 0; i < numbers.Length; i++)
            numbers[i] = (byte)(Noise.Hash(i % (Size * 4), i / (Size * 4), 5) * 255.99f);
        fixed (byte* data = numbers)
            _texture = Rlgl.LoadTexture(data, Size, Size, PixelFormat.UncompressedR8G8B8A8, 1);
        Rlgl.TextureParameters(_texture, Rlgl.TEXTURE_WRAP_S, Rlgl.TEXTURE_WRAP_REPEAT);
        Rlgl.TextureParameters(_texture, Rlgl.TEXTURE_WRAP_T, Rlgl.TEXTURE_WRAP_REPEAT);
        Rlgl.TextureParameters(_texture, Rlgl.TEXTURE_MAG_FILTER, Rlgl.TEXTURE_FILTER_LINEAR);
        Rlgl.TextureParameters(_texture, Rlgl.TEXTURE_MIN_FILTER, Rlgl.TEXTURE_FILTER_LINEAR);
    }

    public void Bind(GpuProgram program)
    {
        const int Slot = 11; // beside the shadow map
        Rlgl.ActiveTextureSlot(Slot);
        Rlgl.EnableTexture(_texture);
        program.Set("chance", Slot);
        Rlgl.ActiveTextureSlot(0);
    }

    public void Dispose() => Rlgl.UnloadTexture(_texture);
}
