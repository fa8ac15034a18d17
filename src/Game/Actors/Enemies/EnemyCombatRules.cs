namespace Velmoor.Game.Actors.Enemies;

/// <summary>When a foe joins a fight and when it gives up, as its script says. Metres; 0 sets no limit.</summary>
public sealed record EnemyCombatRules(float SpawnLeash, float TargetLeash, float AlertRange, float GroupAlertRange)
{
    public EnemyCombatRules(float spawnLeash, float targetLeash, float alertRange) : this(spawnLeash, targetLeash, alertRange, alertRange)
    {
    }

    /// <summary>Seen from above.</summary>
    public static bool Outside(Vector3 a, Vector3 b, float limit) => OutsideSpawnRange(a.Flat(), b.Flat(), limit);

    public static bool OutsideSpawnRange(Vector3 a, Vector3 b, float limit) => limit > 0f && Vector3.DistanceSquared(a, b) >= limit * limit;
}
