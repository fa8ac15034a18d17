namespace Velmoor.Game.Levels.Records;

/// <summary>What was done in one area. Props change it in place and then call <see cref="LevelSaveData.SaveAtCurrentTier"/>.</summary>
public sealed class AreaSaveData
{
    public string Key = "";
    public bool WaystoneReached;
    public List<int> ReachedWaystoneIndices = [];
    public List<GateSave> gateSaves = [];
    public List<MapPropRawItemTurnInSave> rawItemTurnInSaves = [];
    public List<MapPropSpawnKillRewardSave> spawnKillRewardSaves = [];

    /// <summary>Whether a task of either kind has paid.</summary>
    public bool HasCompleted(string submissionID) =>
        rawItemTurnInSaves.Exists(task => task.Completed && task.SubmissionID == submissionID)
        || spawnKillRewardSaves.Exists(task => task.RewardClaimed && task.SubmissionID == submissionID);

    public void RecordWaystoneIndex(int indexInArea)
    {
        if (indexInArea < 0)
            return;

        WaystoneReached = true;
        if (!ReachedWaystoneIndices.Contains(indexInArea))
            ReachedWaystoneIndices.Add(indexInArea);
    }
}

/// <summary>The progress of one task of an area.</summary>
public abstract class SubmissionSave
{
    public string SubmissionID = "";
}

/// <summary>What was handed in at a point that asks for materials.</summary>
public sealed class MapPropRawItemTurnInSave : SubmissionSave
{
    public int AmountSubmitted;
    public bool Completed;
    public bool FinishEventInvoked;
}

/// <summary>Whether a point that pays for a beaten wave has paid.</summary>
public sealed class MapPropSpawnKillRewardSave : SubmissionSave
{
    public bool RewardClaimed;

    /// <summary>The key of the reward, once the wave is beaten.</summary>
    public string WonReward = "";

    public bool IsWaiting => WonReward.Length > 0 && !RewardClaimed;
}
