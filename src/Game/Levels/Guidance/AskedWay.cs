using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Rows;

namespace Velmoor.Game.Levels.Guidance;

/// <summary>The way to what the player has asked for.</summary>
internal sealed record AskedWay(Transform Place, Func<bool> IsDone)
{
    private readonly MissionData? _mission = CurrentMission;

    /// <summary>The hero has left the area, has done already what he wanted there, or has begun the next mission.</summary>
    public bool IsOver => !Place.Object.ActiveInHierarchy || IsDone() || _mission != CurrentMission;

    private static MissionData? CurrentMission => MainMissionSaveData.GetSave()?.GetMissionData();
}
