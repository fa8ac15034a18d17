using System.Runtime.InteropServices;

namespace Velmoor.Engine.Drawing.Gpu;

/// <summary>One drawn part as the graphics card reads it: 64 bytes. The rows are the columns of its world matrix.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 4)]
internal struct PartInstance
{
    public const int Bytes = 64;

    public Vector4 RowX;
    public Vector4 RowY;
    public Vector4 RowZ;

    /// <summary>Its paint; the fourth byte is how much it shines by itself.</summary>
    public Color Paint;

    /// <summary>A colour laid over it, as strong as its cover: statuses and warnings.</summary>
    public Color Overlay;

    /// <summary>Light added to it; the fourth byte is how far it has faded.</summary>
    public Color Light;

    public byte Rim;
    public byte Sway;
    public byte Gloss;
    public byte Outline;

    public void Place(in Matrix4x4 world)
    {
        RowX = new Vector4(world.M11, world.M21, world.M31, world.M41);
        RowY = new Vector4(world.M12, world.M22, world.M32, world.M42);
        RowZ = new Vector4(world.M13, world.M23, world.M33, world.M43);
    }
}
