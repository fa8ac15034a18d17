using Velmoor.Engine.Timing;

namespace Velmoor.Engine.Drawing.Effects;

/// <summary>A ribbon behind something that moves: a blade, an arrow, a wisp.</summary>
public sealed class Trail : Renderer
{
    private const int MostPoints = 48;
    private const float Step = 0.06f; // metres between two points

    private readonly (Vector3 At, float Since)[] _points = new (Vector3, float)[MostPoints];

    /// <summary>How long it takes to fade behind the object.</summary>
    public float Seconds { get; set; } = 0.25f;

    public float Width { get; set; } = 0.2f;
    public Color Color { get; set; } = Color.White;

    /// <summary>0 covers like paint, 1 adds light.</summary>
    public float Adds { get; set; } = 0.5f;

    /// <summary>Off, the points that are there fade out.</summary>
    public bool IsEmitting { get; set; } = true;

    internal int Count { get; private set; }

    /// <summary>From the oldest to the newest: the place and how fresh it is, 0 to 1.</summary>
    internal (Vector3 At, float Freshness) this[int index] =>
        (_points[index].At, 1f - (Time.Now - _points[index].Since) / MathF.Max(Seconds, 0.001f));

    public void Clear() => Count = 0;

    protected override void OnActivated()
    {
        base.OnActivated();
        Clear();
    }

    protected override void OnLateFrameUpdate()
    {
        var gone = 0;
        while (gone < Count && Time.Now - _points[gone].Since >= Seconds)
            gone++;
        Drop(gone);
        if (!IsEmitting)
            return;

        var at = Transform.Position;
        if (Count > 1 && Vector3.DistanceSquared(_points[Count - 2].At, at) < Step * Step)
        {
            _points[Count - 1] = (at, Time.Now); // the newest point stays on the object
            return;
        }

        if (Count == MostPoints)
            Drop(1);
        _points[Count++] = (at, Time.Now);
    }

    private void Drop(int count)
    {
        if (count == 0)
            return;
        Array.Copy(_points, count, _points, 0, Count - count);
        Count -= count;
    }
}
