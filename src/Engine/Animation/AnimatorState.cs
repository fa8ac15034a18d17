namespace Velmoor.Engine.Animation;

/// <summary>Something that can be done on a layer: one clip, or several that are mixed by the parameters "x" and "y".</summary>
internal sealed class AnimatorState
{
    private readonly string _path;
    private readonly Vector2[] _ways; // from each clip to each other: a step as long as the way counts 1 along it

    public AnimatorState(string layer, string name, AnimatorMove[] moves)
    {
        _path = $"{layer}.{name}";
        Name = name;
        Moves = moves;
        Loops = moves is [var first, ..] && first.Clip.Loops;
        CallsMethods = moves.Any(move => move.Clip.Calls.Length > 0);
        _ways = [.. from move in moves from other in moves let way = other.At - move.At select way == Vector2.Zero ? way : way / way.LengthSquared()];
    }

    public string Name { get; }
    public AnimatorMove[] Moves { get; }
    public bool Loops { get; }
    public bool CallsMethods { get; }
    public float? Seconds { get; init; }

    /// <summary>The parameter that multiplies its speed, or -1.</summary>
    public int SpeedParameter { get; init; } = -1;

    public AnimatorState? Next { get; set; }
    public float NextFade { get; init; }

    /// <summary>Moves nothing and lets the layers below show.</summary>
    public bool IsEmpty => Moves.Length == 0;

    public bool IsNamed(string name) => Name == name || _path == name;

    /// <summary>Shares the weight among the clips by how near they are to a place, in proportion along the way between two.</summary>
    public void Weigh(Vector2 place, Span<float> weights)
    {
        var sum = 0f;
        for (var i = 0; i < weights.Length; i++)
        {
            var step = place - Moves[i].At;
            var weight = 1f;
            foreach (var way in _ways.AsSpan(i * weights.Length, weights.Length))
                weight = MathF.Min(weight, 1f - Vector2.Dot(step, way));
            weights[i] = MathF.Max(weight, 0f);
            sum += weights[i];
        }

        foreach (ref var weight in weights)
            weight /= sum;
    }
}

/// <summary>One clip of a state, where it counts most on the plane of "x" and "y".</summary>
internal sealed record AnimatorMove(Clip Clip, Vector2 At)
{
    /// <summary>Its place in <see cref="AnimatorController.Moves"/>.</summary>
    public int Index { get; set; }
}
