namespace Velmoor.Engine.Collisions;

/// <summary>Moves the loose bodies once a frame, so that they fall as smoothly as the picture changes.</summary>
internal sealed class FreeBodies : EngineSystem
{
    private const float LongestStep = 0.05f; // seconds

    [ThreadStatic] private static FreeBodies? _current;

    private readonly List<FreeBody> _bodies = [];

    public static FreeBodies Current => _current ??= GameHost.Current.Join(new FreeBodies());

    public override FramePhase Phase => FramePhase.Movement;

    public void Add(FreeBody body) => _bodies.Add(body);
    public void Remove(FreeBody body) => _bodies.Remove(body);

    protected internal override void Step()
    {
        for (var left = Timing.Time.Delta; left > 0f; left -= LongestStep)
        {
            for (var i = _bodies.Count - 1; i >= 0; i--) // a hook may take some away
            {
                if (i < _bodies.Count)
                    _bodies[i].Move(MathF.Min(left, LongestStep));
            }
        }
    }
}
