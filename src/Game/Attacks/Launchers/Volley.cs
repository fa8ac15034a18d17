using Velmoor.Game.Actors;

namespace Velmoor.Game.Attacks.Launchers;

/// <summary>The pauses of a volley in game seconds. Null is no pause at all; 0 lasts until time has moved on.</summary>
internal readonly record struct VolleyPace(float? BetweenShots, float? AfterLastShot, float? BetweenWaves)
{
    public static VolleyPace AfterEveryShot(float seconds, float? betweenWaves = null) => new(seconds, seconds, betweenWaves);
}

/// <summary>One launch on its way: waves of shots with their pauses. A launcher reuses its volleys, where routines would be garbage.</summary>
internal abstract class Volley
{
    private readonly List<FirePointSetting> _shots = [];
    private readonly Action _continue;
    private VolleyPace _pace;
    private int _waveCount;
    private int _nextWave;
    private int _nextShot;
    private bool _isWavePauseDue;
    private bool _isCancelled;
    private bool _isFiring;
    private bool _isPausing;

    public BulletLauncher Launcher { get; set; } = null!; // set by the launcher that makes it
    public bool IsIdle => !_isFiring && !_isPausing;

    /// <summary>What falls on the target has left the shooter's hand.</summary>
    private CharacterActor? HeldShooter =>
        Launcher.Owner.FindShooter().Shooter is CharacterActor { IsHeld: true } held && !Launcher.IsFirePointTarget() ? held : null;

    protected Volley() => _continue = Continue;

    public void Cancel()
    {
        Launcher.CancelCall(_continue);
        (_isCancelled, _isPausing) = (true, false);
    }

    /// <summary>Fires at once, up to the first pause.</summary>
    protected void Fire(int waveCount, VolleyPace pace)
    {
        _shots.Clear();
        (_waveCount, _pace) = (waveCount, pace);
        (_nextWave, _nextShot, _isWavePauseDue, _isCancelled) = (0, 0, false, false);
        Continue();
    }

    /// <summary>Adds the shots of a wave that begins now.</summary>
    protected abstract void LayOutWave(int wave, List<FirePointSetting> shots);

    protected virtual void Spawn(FirePointSetting shot) => Launcher.SpawnBullet(shot);

    private void Continue()
    {
        if (_isPausing && HeldShooter is { } shooter)
        {
            if (shooter.IsFrozen)
                Launcher.CallAfter(0f, _continue); // what is left of it waits for the ice to melt
            else
                Cancel();
            return;
        }

        (_isFiring, _isPausing) = (true, false);
        try
        {
            float? pause = null;
            while (pause is null && !_isCancelled && (_nextShot < _shots.Count || _nextWave < _waveCount))
                pause = Step();

            _isPausing = pause is not null && !_isCancelled;
            if (_isPausing)
                Launcher.CallAfter(pause!.Value, _continue);
        }
        finally
        {
            _isFiring = false;
        }
    }

    /// <returns>The pause that follows.</returns>
    private float? Step()
    {
        if (_nextShot < _shots.Count)
        {
            Spawn(_shots[_nextShot++]);
            return _nextShot < _shots.Count ? _pace.BetweenShots : _pace.AfterLastShot;
        }

        if (_isWavePauseDue)
        {
            _isWavePauseDue = false;
            return _pace.BetweenWaves;
        }

        _shots.Clear();
        (_nextShot, _isWavePauseDue) = (0, true);
        LayOutWave(_nextWave++, _shots);
        return null;
    }
}
