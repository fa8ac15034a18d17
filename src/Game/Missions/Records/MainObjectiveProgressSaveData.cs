using Velmoor.Game.Clock;
using Velmoor.Game.Save;

namespace Velmoor.Game.Missions.Records;

/// <summary>How far the hunt for one wanted foe has come. Its KEY is that of the foe's row.</summary>
[SavedIn("MainObjectiveProgressSaves")]
public sealed class MainObjectiveProgressSaveData : ISaveDataInstance
{
    public int EnemyID;

    /// <summary>It was hit at least once.</summary>
    public bool Encountered;

    public bool Defeated;
    public bool RewardClaimed;

    /// <summary>The player has seen its poster stamped.</summary>
    public bool DefeatPresentationSeen;

    [Moment(MomentUnit.Seconds)] public long DefeatedAtUnix;

    public string KEY { get; set; } = "";
}
