namespace Velmoor.Game.Missions.Records;

/// <summary>How often one kind of foe has fallen.</summary>
public sealed class SpecificEnemyDefeatCount
{
    public string EnemyKey = "";
    public int Count;
}

/// <summary>Keeps the main record's count of the foes that its current and later missions name.</summary>
internal sealed class StoredKills(MainMissionSaveData save)
{
    private HashSet<string>? _targets;
    private int _targetsMissionId;

    private List<SpecificEnemyDefeatCount> Counts => save.SpecificEnemyDefeatCounts;

    /// <returns>False when no mission asks for this foe any more.</returns>
    public bool TryAdd(string enemyKey)
    {
        if (!IsTarget(enemyKey))
            return false;

        if (Counts.Find(entry => entry.EnemyKey == enemyKey) is not { } kills)
            Set(enemyKey, 1);
        else if (kills.Count < int.MaxValue)
            kills.Count++;
        return true;
    }

    public int Count(string enemyKey) =>
        (int)Math.Min(Counts.Where(entry => entry.EnemyKey == enemyKey && entry.Count > 0).Sum(entry => (long)entry.Count), int.MaxValue);

    public void Set(string enemyKey, int count)
    {
        Remove(enemyKey);
        Counts.Add(new SpecificEnemyDefeatCount { EnemyKey = enemyKey, Count = count });
    }

    public void Remove(string enemyKey) => Counts.RemoveAll(entry => entry.EnemyKey == enemyKey);

    private bool IsTarget(string enemyKey)
    {
        if (_targets is null || _targetsMissionId != save.ID)
        {
            _targetsMissionId = save.ID;
            _targets =
            [
                .. from row in MainMissionSaveData.Rows ?? []
                   where row.ID >= save.ID && MainMissionSequence.IsMainMission(row)
                   where row.GetMissionObjective() == MissionObjective.DefeatSpecificEnemy
                   select row.DataID,
            ];
        }

        return _targets.Contains(enemyKey);
    }
}
