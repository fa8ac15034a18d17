using Velmoor.Engine.Drawing.Shapes;

namespace Velmoor.Engine.Drawing;

/// <summary>A mesh made for one place: ground, walls, water.</summary>
public sealed class Surface : Renderer
{
    private MeshData? _mesh;

    public MeshData? Mesh
    {
        get => _mesh ??= Make?.Invoke();
        set
        {
            _mesh = value;
            Reach = value?.Radius ?? 0f;
        }
    }

    /// <summary>Makes the mesh when it is first seen. Whoever leaves it to that says how far the mesh will reach.</summary>
    public Func<MeshData>? Make { get; set; }

    /// <summary>Metres from the object to the farthest corner.</summary>
    public float Reach { get; set; }

    public SurfaceKind Kind { get; set; } = SurfaceKind.Ground;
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
