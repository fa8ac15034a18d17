namespace Velmoor.Engine.Drawing.Effects;

/// <summary>A ribbon through points of the world that always faces the camera: threads, leashes, streaks.</summary>
public sealed class Line : Renderer
{
    public List<Vector3> Points { get; set; } = [];
    public float StartWidth { get; set; } = 0.1f;
    public float EndWidth { get; set; } = 0.1f;
    public Color StartColor { get; set; } = Color.White;
    public Color EndColor { get; set; } = Color.White;

    /// <summary>0 covers like paint, 1 adds light.</summary>
    public float Adds { get; set; }
}
