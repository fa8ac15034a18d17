using Velmoor.Game.Actors;

namespace Velmoor.Game.Attacks.Launchers;

/// <summary>
/// Lets the shots of one wave hit nobody twice, and its fields only once a tick between them: near the shooter they run together, and
/// would be one huge blow.
/// </summary>
public sealed class OneHitAWave : Component
{
    private Dictionary<GameActor, float> _victims = [];

    public required BulletLauncher Launcher { get; init; }

    protected override void OnCreated()
    {
        Launcher.LaunchVisuals.Add(() => _victims = []); // those of the last wave may still be in the air
        Launcher.OnBulletLaunched += bullet => bullet.FindInChildren<Attack>()!.WaveVictims = _victims;
    }
}
