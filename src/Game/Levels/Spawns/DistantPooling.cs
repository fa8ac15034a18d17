using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Levels.Spawns;

/// <summary>When foes that nobody sees go back to the pool. Distances are metres from the hero.</summary>
/// <param name="ViewportMargin">How far beyond the picture's edge still counts as seen, in widths and heights of the picture.</param>
/// <param name="MaxTransitionsPerScan">How many foes may be parked or brought back in one scan.</param>
public readonly record struct DistantPoolingSettings(
    float ScanInterval, float EnemyMinimumPoolDistance, float SpawnPointPoolDistance, float GraceSeconds,
    float ViewportMargin, int MaxTransitionsPerScan);

/// <summary>What one scan for unseen foes goes by.</summary>
public readonly record struct PoolingScan(Vector3 PlayerPosition, Camera Camera, DistantPoolingSettings Settings)
{
    public bool Sees(Vector3 position) => EnemySpawnDirector.IsPositionInCameraView(Camera, position, Settings.ViewportMargin);
}

/// <summary>The parked foes of one owner: calm ones out of sight wait in the pool, and return unhurt when their place is seen again.</summary>
public sealed class DistantPooling
{
    private readonly Dictionary<Enemy, float> _eligibleSince = [];
    private readonly List<PooledEnemyRecord> _records = [];

    /// <summary>They count as alive.</summary>
    public int ParkedCount => _records.Count;

    /// <summary>Looks at a foe once more, and tells whether it has been unseen for long enough.</summary>
    /// <param name="home">Its owner's place, which must be far from the hero too.</param>
    public bool IsDue(Enemy enemy, Vector3 home, in PoolingScan scan)
    {
        var position = enemy.Transform.Position;
        if (enemy.isAlerted || enemy.IsRetreating // parked on its way, it would never get home
            || scan.Sees(position)
            || Vector3.Distance(scan.PlayerPosition, position) <= scan.Settings.EnemyMinimumPoolDistance
            || Vector3.Distance(scan.PlayerPosition, home) <= scan.Settings.SpawnPointPoolDistance)
        {
            Forget(enemy);
            return false;
        }

        return !_eligibleSince.TryAdd(enemy, Time.UnscaledNow) && Time.UnscaledNow - _eligibleSince[enemy] >= scan.Settings.GraceSeconds;
    }

    /// <summary>The owner has taken its listeners off before.</summary>
    public void Park(Enemy enemy)
    {
        Forget(enemy);
        _records.Add(new PooledEnemyRecord(enemy.CharacterData!.Key, enemy.SpawnOrigin, enemy.Transform.Position));
        enemy.ForceDestroy();
    }

    /// <summary>Hands out a parked foe whose place is in sight, the latest first. The caller spawns it again.</summary>
    public bool TryTakeSeen(in PoolingScan scan, out PooledEnemyRecord record)
    {
        for (var i = _records.Count - 1; i >= 0; i--)
        {
            record = _records[i];
            if (!scan.Sees(record.PooledPosition))
                continue;
            _records.RemoveAt(i);
            return true;
        }

        record = default;
        return false;
    }

    public void Forget(Enemy enemy) => _eligibleSince.Remove(enemy);

    public void Clear()
    {
        _eligibleSince.Clear();
        _records.Clear();
    }
}

/// <summary>What is remembered of a parked foe.</summary>
public readonly record struct PooledEnemyRecord(string EnemyKey, Vector3 SpawnOrigin, Vector3 PooledPosition);
