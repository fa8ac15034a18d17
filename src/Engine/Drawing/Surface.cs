using Velmoor.Engine.Drawing.Shapes;

namespace Velmoor.Engine.Drawing;

/// <summary>A mesh made for one place: ground, walls, water.</summary>
public sealed class Surface : Renderer, IPreparesItself
{
    private MadeWhenSeen<MeshData>? _made;
    private MeshData? _mesh;

    public MeshData? Mesh
    {
        get => _mesh ??= _made?.Value;
        set
        {
            _mesh = value;
            Reach = value?.Radius ?? 0f;
        }
    }

    /// <summary>
    /// Makes the mesh when it is first seen, on another thread: it may only use what never changes. Whoever leaves it to
    /// that says how far the mesh will reach.
    /// </summary>
    public Func<MeshData>? Make
    {
        get;
        set
        {
            field = value;
            _made = value is null ? null : new MadeWhenSeen<MeshData>(value);
        }
    }

    /// <summary>Metres from the object to the farthest corner.</summary>
    public float Reach { get; set; }

    public SurfaceKind Kind { get; set; } = SurfaceKind.Ground;

    /// <summary>What ground looks like from near where nothing is painted on it.</summary>
    public Grain Grain { get; set; }

    bool IPreparesItself.IsMade => _made?.IsMade ?? true;

    bool IPreparesItself.Prepare() => _made?.Prepare() ?? true;

    /// <summary>Colours of ground and water carry more in place of a cover: what is painted there and how thickly, or how near the bank is.</summary>
    public static Color Painted(Color colour, Grain grain, float cover) =>
        colour with { A = (byte)((int)grain * 32 + (int)(Math.Clamp(cover, 0f, 1f) * 31f + 0.5f)) };
}

/// <summary>The fine pattern of ground.</summary>
public enum Grain
{
    None,
    Grass,
    Sand,
    Cobbles,
    Planks,
    Rock,
    Snow,
}

public enum SurfaceKind
{
    /// <summary>Under everything; marks lie on it; it throws no shadow.</summary>
    Ground,

    /// <summary>Stands like a wall or a rock.</summary>
    Standing,

    /// <summary>Ground that ripples and glints.</summary>
    Water,
}
