/*
 * Has one duellist shoot at a row of targets, changing both pattern and target each turn. The
 * shots begin when the shooter's swing reaches its action point, not when the turn starts. They
 * leave in two waves, each working out its own origin and aim through Fire.
 */
using QV.Bullets;

namespace Velmoor.Game.DevTools.Labs;

/// <summary>Somebody shoots at targets, each time in another pattern.</summary>
public sealed class ShootingRange : Component
{
    private const float SecondsATurn = 2.4f;

    private static readonly BulletLaunchPatternSettings[] Patterns =
    [
        new() { Kind = BulletLaunchPattern.Fan, Count = 5 },
        new() { Kind = BulletLaunchPattern.Single },
        new() { Kind = BulletLaunchPattern.Radial, Count = 12, MinRadius = 0.6f, MaxRadius = 0.6f },
        new() { Kind = BulletLaunchPattern.Scatter, Count = 6, MinRadius = 0.3f, MaxRadius = 1.5f },
    ];

    private int _turn;

    public required Duellist Shooter { get; init; }
    /// <summary>
    /// Must not be empty, as the turn is taken modulo its length.
    /// </summary>
    public required Duellist[] Targets { get; init; }

    protected override void OnStarted() => CallEvery(0.3f, SecondsATurn, TakeTurn);

    private void TakeTurn()
    {
        var pattern = Patterns[_turn % Patterns.Length];
        // Only this second read moves the count on, so both choices belong to one turn. With three
        // targets, turn 5 gives pattern 1 and target 2.
        var target = Targets[_turn++ % Targets.Length];
        Shooter.Attack(target, () =>
        {
            Shooter.Say($"{pattern.Kind}", Color.Hex(0xE7C9FF));
            Start(BulletLaunchSequence.Waves(count: 2, initialDelay: 0f, waveDelay: 0.35f, _ => Fire(pattern, target)));
        });
    }

    private IEnumerator<Wait> Fire(BulletLaunchPatternSettings pattern, Duellist target)
    {
        var from = BulletSpawnPosition.Resolve(BulletSpawnOrigin.Owner, Transform.Position, Shooter.Transform.PointToWorld(new Vector3(0f, 0.8f, 0.4f)), null);
        var aim = BulletAimDirection.Resolve(BulletAimMode.OwnerTarget, from, Transform.Forward, Shooter.Transform.Forward, target.Transform.Position);
        var shots = pattern.Build(from, aim, ignoreRotation: false, static (place, turn) => (place, turn));
        // Scattered shots leave one by one: six at 0.06 seconds span about 0.3, just under the
        // 0.35 between waves. The other patterns fire all at once.
        return BulletLaunchSequence.Shots(shots, shot => Bolt.Shoot(Shooter, shot.place, shot.turn), delay: pattern.Kind == BulletLaunchPattern.Scatter ? 0.06f : 0f);
    }
}
