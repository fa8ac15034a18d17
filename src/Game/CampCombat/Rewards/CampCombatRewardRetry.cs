namespace Velmoor.Game.CampCombat.Rewards;

/// <summary>Runs one delivery of rewards at a time, and says when to try again: ever more rarely, until one completes.</summary>
public sealed class CampCombatRewardRetry
{
    private const float FirstDelaySeconds = 30f;
    private const float LongestDelaySeconds = 300f;

    private Task _running = Task.CompletedTask;
    private float _delaySeconds = FirstDelaySeconds;

    /// <summary>In real seconds since the start; never, while nothing is pending.</summary>
    public float NextAttemptAt { get; private set; } = float.PositiveInfinity;

    public bool Pending => float.IsFinite(NextAttemptAt);

    public bool IsDue(float now) => _running.IsCompleted && now >= NextAttemptAt;

    public void RetryOnResume(float now)
    {
        if (Pending)
            NextAttemptAt = now;
    }

    /// <param name="attempt">Says whether all is delivered.</param>
    public Task RunAsync(Func<Task<bool>> attempt) => _running.IsCompleted ? _running = RunCoreAsync(attempt) : _running;

    private async Task RunCoreAsync(Func<Task<bool>> attempt)
    {
        var isComplete = false;
        try
        {
            isComplete = await attempt();
        }
        catch (Exception failure)
        {
            Log.Warning("[CampCombat] Season reward check will retry in the background: " + failure.Message);
        }

        NextAttemptAt = isComplete ? float.PositiveInfinity : Time.RealNow + _delaySeconds;
        _delaySeconds = isComplete ? FirstDelaySeconds : MathF.Min(LongestDelaySeconds, _delaySeconds * 2f);
    }
}
