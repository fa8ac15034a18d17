using Velmoor.Engine.Drawing;

namespace Velmoor.Game.Attacks.Telegraphs;

/// <summary>A ring to step into: a line on the ground with beads along it, which show when the ring turns.</summary>
public sealed class DynamicCircle : Component
{
    private const float BeadRadius = 0.2f;

    private readonly List<GroundMark> _marks = [];
    private float _lastRadius = -1f;

    public float Radius { get; set => field = MathF.Max(0f, value); }

    /// <summary>Metres from one bead to the next.</summary>
    public float Gap { get; set; } = 1f;

    public Color CurrentColor { get; set; } = Color.White;

    protected override void OnFrameUpdate()
    {
        if (Radius != _lastRadius)
            RefreshNow();
    }

    public void SetRadius(float newRadius) => Radius = newRadius;

    public void SetSpriteColor(Color color)
    {
        CurrentColor = color;
        foreach (var mark in _marks)
            mark.Color = color;
    }

    public void RefreshNow()
    {
        _lastRadius = Radius;
        foreach (var mark in _marks)
            mark.Object.Destroy();
        _marks.Clear();
        if (Radius <= 0f)
            return;

        AddMark("BaseCircle", MarkForm.Ring, Radius);
        var beads = Gap > 0f ? Math.Max(1, (int)(MathF.Tau * Radius / Gap)) : 0;
        for (var i = 0; i < beads; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / beads);
            AddMark("Bead", MarkForm.Spot, BeadRadius).Transform.LocalPosition = new Vector3(cos, 0f, sin) * Radius;
        }
    }

    private GroundMark AddMark(string name, MarkForm form, float radius)
    {
        _marks.Add(Object.AddChild(name, new GroundMark { Form = form, Radius = radius, Color = CurrentColor }));
        return _marks[^1];
    }
}
