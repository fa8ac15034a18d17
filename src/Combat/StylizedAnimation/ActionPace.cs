namespace QV.StylizedAnimation;

/// <summary>
/// Where an action should be at each moment. Its slow phases begin and end between two frames, so that it takes as long at
/// any frame rate.
/// </summary>
internal sealed class ActionPace
{
    private const float Hair = 0.00001f; // a step that just reaches a point must not stop short of it

    /// <summary>How long the anticipation has lasted, in phase time.</summary>
    public float Anticipation { get; private set; }

    public float FollowThrough { get; private set; }

    /// <summary>How long ago it reached its end point.</summary>
    public float PastEnd { get; private set; }

    public void Reset() => Anticipation = FollowThrough = PastEnd = 0f;

    /// <summary>Lets phase time pass.</summary>
    /// <param name="at">The normalized time at which the animation is.</param>
    /// <param name="rate">How much normalized time passes in a second while it is not slowed.</param>
    /// <returns>The mean speed of the animation meanwhile.</returns>
    public float Pass(StylizedAnimationInfo data, float at, float rate, float seconds)
    {
        var mean = 0f;
        for (var left = seconds; left > 0f;)
        {
            var isAnticipating = at >= data.AnticipationPoint && Anticipation < data.AnticipationDuration;
            var isFollowingThrough = at >= data.FollowThroughPoint && FollowThrough < data.FollowThroughDuration;
            var hasEnded = at >= data.LastPoint;
            var speed = isAnticipating || isFollowingThrough ? data.SlowAmount : 1f;

            var step = MathF.Min(left, Until(data.AnticipationPoint));
            step = MathF.Min(step, Until(data.FollowThroughPoint));
            step = MathF.Min(step, Until(data.LastPoint));
            if (isAnticipating)
                step = MathF.Min(step, data.AnticipationDuration - Anticipation);
            if (isFollowingThrough)
                step = MathF.Min(step, data.FollowThroughDuration - FollowThrough);

            left -= step;
            at += step * speed * rate;
            mean += speed * (step / seconds);
            Anticipation += isAnticipating ? step : 0f;
            FollowThrough += isFollowingThrough ? step : 0f;
            PastEnd += hasEnded ? step : 0f;

            float Until(float point) => at < point && speed * rate > 0f ? (point - at) / (speed * rate) + Hair : float.PositiveInfinity;
        }

        return mean;
    }
}
