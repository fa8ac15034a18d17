namespace QV.Bullets;

/// <summary>Routines that fire over game time.</summary>
public static class BulletLaunchSequence
{
    /// <summary>Fires wave after wave, at least one. A wave that has a routine of its own is waited for.</summary>
    public static IEnumerator<Wait> Waves(
        int count, float initialDelay, float waveDelay, Func<int, IEnumerator<Wait>?> launchWave, Action? completed = null)
    {
        if (initialDelay > 0f)
            yield return Wait.Seconds(initialDelay);
        for (var wave = 0; wave < Math.Max(count, 1); wave++)
        {
            if (launchWave(wave) is { } shots)
                yield return Wait.For(shots);
            if (wave + 1 < count && waveDelay > 0f)
                yield return Wait.Seconds(waveDelay);
        }

        completed?.Invoke();
    }

    /// <summary>Fires shot after shot. The list may change meanwhile.</summary>
    public static IEnumerator<Wait> Shots<T>(IReadOnlyList<T> shots, Action<T> spawn, float delay)
    {
        for (var i = 0; i < shots.Count; i++)
        {
            spawn(shots[i]);
            if (i + 1 < shots.Count && delay > 0f)
                yield return Wait.Seconds(delay);
        }
    }

    public static void FireAll<T>(IReadOnlyList<T> shots, Action<T> spawn)
    {
        for (var i = 0; i < shots.Count; i++)
            spawn(shots[i]);
    }
}
