namespace Velmoor.Game.Levels.Spawns;

/// <summary>The cooldown of a beaten camp. It rests while the game is paused: nobody should look up from a letter into a fresh pack.</summary>
internal sealed class RespawnTimer
{
    private float _endsAt;
    private float _cooldown;

    public bool IsRunning { get; private set; }

    public bool IsOver => IsRunning && Time.Now >= _endsAt;

    public float SecondsLeft => MathF.Max(0f, _endsAt - Time.Now);

    /// <summary>From 0 to 1.</summary>
    public float Progress => IsRunning && _cooldown > 0f ? 1f - RemainingShare : 0f;

    private float RemainingShare => _cooldown > 0f ? Math.Clamp((_endsAt - Time.Now) / _cooldown, 0f, 1f) : 0f;

    /// <summary>Starts it unless it runs. When the cooldown has changed, the same share of the new one remains.</summary>
    public void Run(float cooldown)
    {
        if (IsRunning && cooldown == _cooldown)
            return;

        _endsAt = Time.Now + cooldown * (IsRunning ? RemainingShare : 1f);
        _cooldown = cooldown;
        IsRunning = true;
    }

    public void Reset() => IsRunning = false;
}
