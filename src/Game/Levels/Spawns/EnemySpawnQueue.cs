namespace Velmoor.Game.Levels.Spawns;

/// <summary>The first two are served before the last, and among themselves as they came.</summary>
public enum EnemySpawnPriority
{
    Mission = 0,
    Elite = 1,
    Nearby = 2,
}

/// <summary>Something that spawns its foes one at a time, when the queue gives it a turn.</summary>
public interface IEnemySpawnQueueItem
{
    bool IsSpawnRequestValid { get; }

    /// <returns>False refuses the request.</returns>
    bool TryBeginSpawnRequest();

    /// <returns>True asks for another turn.</returns>
    bool SpawnNextQueuedEnemy();

    void FinishSpawnRequest(bool cancelled);
}

/// <summary>Spreads spawning over frames. Those who wait take turns, one foe each.</summary>
public sealed class EnemySpawnQueue
{
    private readonly Queue<IEnemySpawnQueueItem> _criticalQueue = [];
    private readonly Queue<IEnemySpawnQueueItem> _nearbyQueue = [];
    private readonly HashSet<IEnemySpawnQueueItem> _queuedItems = [];

    public int Count => _queuedItems.Count;

    public bool Enqueue(IEnemySpawnQueueItem item, EnemySpawnPriority priority)
    {
        if (!item.Exists() || _queuedItems.Contains(item) || !item.TryBeginSpawnRequest())
            return false;

        _queuedItems.Add(item);
        (priority == EnemySpawnPriority.Nearby ? _nearbyQueue : _criticalQueue).Enqueue(item);
        return true;
    }

    /// <returns>How many turns were given. A request that is no longer valid costs none.</returns>
    public int Process(int maxEnemies)
    {
        var turns = 0;
        while (turns < maxEnemies && _criticalQueue.Count + _nearbyQueue.Count > 0)
        {
            var queue = _criticalQueue.Count > 0 ? _criticalQueue : _nearbyQueue;
            var item = queue.Dequeue();
            if (!item.Exists() || !item.IsSpawnRequestValid)
            {
                Finish(item, cancelled: true);
                continue;
            }

            turns++;
            GiveTurn(item, queue);
        }

        return turns;
    }

    public void Clear()
    {
        foreach (var item in _queuedItems.ToList())
            Finish(item, cancelled: true);
        _criticalQueue.Clear();
        _nearbyQueue.Clear();
    }

    private void GiveTurn(IEnemySpawnQueueItem item, Queue<IEnemySpawnQueueItem> queue)
    {
        try
        {
            if (item.SpawnNextQueuedEnemy() && item.IsSpawnRequestValid)
                queue.Enqueue(item);
            else
                Finish(item, cancelled: !item.IsSpawnRequestValid);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, item as EngineObject);
            Finish(item, cancelled: true);
        }
    }

    private void Finish(IEnemySpawnQueueItem item, bool cancelled)
    {
        _queuedItems.Remove(item);
        item.OrNull()?.FinishSpawnRequest(cancelled);
    }
}
