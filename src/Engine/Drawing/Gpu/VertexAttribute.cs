using Raylib_cs;

namespace Velmoor.Engine.Drawing.Gpu;

/// <summary>Tells the graphics card where an input of a shader lies in the buffer that is bound.</summary>
internal static class VertexAttribute
{
    /// <param name="type">Floats, or bytes, which arrive as 0 to 1.</param>
    public static void Set(int index, int size, int type, int stride, int offset, bool eachInstance = false)
    {
        Rlgl.SetVertexAttribute((uint)index, size, type, type == Rlgl.UNSIGNED_BYTE, stride, offset);
        Rlgl.EnableVertexAttribute((uint)index);
        if (eachInstance)
            Rlgl.SetVertexAttributeDivisor((uint)index, 1);
    }
}
