using Velmoor.Game.Levels;
using Velmoor.Game.Missions.Rows;

namespace Velmoor.Game.Missions.Records;

/// <summary>How often one kind of foe has fallen in one tier.</summary>
public sealed class SpecificEnemyDefeatCount
{
    public string EnemyKey = "";
    public int Count;
    public int Tier;
}

/// <summary>Keeps the main record's count of the foes that its current and later missions name.</summary>
internal sealed class StoredKills(MainMissionSaveData save)
{
    private List<MissionData>? _hunts; // from the current mission on
    private int _huntsMissionId;

    private List<SpecificEnemyDefeatCount> Counts => save.SpecificEnemyDefeatCounts;

    /// <returns>False when no mission asks any more for this foe in the tier that is played.</returns>
    public bool TryAdd(string enemyKey)
    {
        var tier = DifficultySystem.CurrentTier;
        if (!IsTarget(enemyKey, tier))
            return false;

        if (Counts.Find(entry => entry.EnemyKey == enemyKey && entry.Tier == tier) is not { } kills)
            Add(enemyKey, 1, tier);
        else if (kills.Count < int.MaxValue)
            kills.Count++;
        return true;
    }

    /// <summary>The kills that count for a hunt.</summary>
    public int Count(MissionData hunt) =>
        (int)Math.Min(Counts.Where(entry => IsFor(hunt, entry) && entry.Count > 0).Sum(entry => (long)entry.Count), int.MaxValue);

    public void Set(MissionData hunt, int count)
    {
        Remove(hunt);
        Add(hunt.DataID, count, hunt.GetTier() ?? DifficultySystem.CurrentTier);
    }

    public void Remove(MissionData hunt) => Counts.RemoveAll(entry => IsFor(hunt, entry));

    private static bool IsFor(MissionData hunt, SpecificEnemyDefeatCount kills) => kills.EnemyKey == hunt.DataID && hunt.CountsIn(kills.Tier);

    private void Add(string enemyKey, int count, int tier) =>
        Counts.Add(new SpecificEnemyDefeatCount { EnemyKey = enemyKey, Count = count, Tier = tier });

    private bool IsTarget(string enemyKey, int tier)
    {
        if (_hunts is null || _huntsMissionId != save.ID)
        {
            _huntsMissionId = save.ID;
            _hunts =
            [
                .. from row in MainMissionSaveData.Rows ?? []
                   where row.ID >= save.ID && MainMissionSequence.IsMainMission(row)
                   where row.GetMissionObjective() == MissionObjective.DefeatSpecificEnemy
                   select row,
            ];
        }

        return _hunts.Exists(hunt => hunt.DataID == enemyKey && hunt.CountsIn(tier));
    }
}
