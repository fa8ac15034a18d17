namespace QV.Attacks;

/// <summary>One attack on many targets, which may end before it has reached all.</summary>
public static class AttackBatch
{
    /// <summary>True when every target was walked, whether it was hit or not.</summary>
    /// <param name="beforeHit">Asked before each target; false ends the walk.</param>
    /// <param name="afterHit">Asked after each target that was hit; false ends the walk.</param>
    /// <param name="lastMessage">What the last hit gave, also when that is null.</param>
    public static bool TryResolve<TTarget, TMessage>(
        IReadOnlyList<TTarget> targets,
        Func<bool>? beforeHit,
        Func<TTarget, bool>? eligible,
        Func<TTarget, TMessage?> hit,
        Func<bool>? afterHit,
        out TMessage? lastMessage) where TMessage : class
    {
        lastMessage = null;
        for (var i = 0; i < targets.Count; i++) // a hit may change the list
        {
            if (beforeHit?.Invoke() == false)
                return false;
            if (eligible?.Invoke(targets[i]) == false)
                continue;
            lastMessage = hit(targets[i]);
            if (afterHit?.Invoke() == false)
                return false;
        }

        return true;
    }
}
