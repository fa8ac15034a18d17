using Velmoor.Game.Actors;

namespace Velmoor.Game.Attacks.Launchers;

/// <summary>Lets the shots of one wave hit nobody twice: near the shooter their lanes run together, and would be one huge blow.</summary>
public sealed class OneHitAWave : Component
{
    private HashSet<GameActor> _victims = [];

    public required BulletLauncher Launcher { get; init; }

    protected override void OnCreated()
    {
        Launcher.LaunchVisuals.Add(() => _victims = []); // those of the last wave may still be in the air
        Launcher.OnBulletLaunched += bullet => bullet.FindInChildren<AttackOnOverlapBegin>()!.WaveVictims = _victims;
    }
}
