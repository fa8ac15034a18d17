using Velmoor.Engine.Drawing.Shapes;

namespace Velmoor.Engine.Drawing;

/// <summary>A mesh made for one place: ground, walls, water.</summary>
public sealed class Surface : Renderer
{
    private MeshData? _mesh;

    public MeshData? Mesh
    {
        get => _mesh;
        set
        {
            _mesh = value;
            Radius = value?.Radius ?? 0f;
        }
    }

    public SurfaceKind Kind { get; set; } = SurfaceKind.Ground;

    internal float Radius { get; private set; }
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
